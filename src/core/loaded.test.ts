import { expect, test } from 'vitest'
import { useLoaded, useRetriedLoad } from './loaded'

test('a late answer does not take the place of a newer one', async () => {
  const answers: ((text: string) => void)[] = []
  const { data, state, load } = useLoaded(() => new Promise<string>((resolve) => answers.push(resolve)))
  const again = load()
  answers[1]!('paid')
  await again
  answers[0]!('to be paid')
  await new Promise((resolve) => setTimeout(resolve))
  expect([data.value, state.value]).toEqual(['paid', 'shown'])
})

test('a request that fails after a newer one has come leaves no "点击重试"', async () => {
  const answers: ((hasCome: boolean) => void)[] = []
  const { state, load } = useRetriedLoad(() => new Promise((resolve) => answers.push(resolve)))
  // In a tunnel the first gets no answer; the person leaves the page and comes back.
  const loads = [load(), load()]
  answers[1]!(true)
  answers[0]!(false)
  await Promise.all(loads)
  expect(state.value).toBe('shown')
})
