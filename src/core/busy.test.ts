import { expect, test, vi } from 'vitest'
import { useBusy } from './busy'

test('ignores further calls until the first one has finished, even if it fails', async () => {
  const send = vi.fn(async (text: string) => {
    if (text === 'bad') throw new Error('refused')
    return text
  })
  const [run, isBusy] = useBusy(send)
  const first = run('bad')
  expect(isBusy.value).toBe(true)
  expect(await run('good')).toBeUndefined()
  await expect(first).rejects.toThrow('refused')
  expect(isBusy.value).toBe(false)
  expect(await run('good')).toBe('good')
  expect(send).toHaveBeenCalledTimes(2)
})
