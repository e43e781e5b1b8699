import { expect, test } from 'vitest'
import { useLoaded, useRetriedLoad } from './loaded'

test('a late reply does not replace a newer one', async () => {
  const answers: ((text: string) => void)[] = []
  const { data, state, load } = useLoaded(() => new Promise<string>((resolve) => answers.push(resolve)))
  const again = load()
  answers[1]!('paid')
  await again
  answers[0]!('to be paid')
  await new Promise((resolve) => setTimeout(resolve))
  expect([data.value, state.value]).toEqual(['paid', 'shown'])
})

test('shows no "点击重试" when an older request fails after a newer one has succeeded', async () => {
  const answers: ((hasSucceeded: boolean) => void)[] = []
  const { state, load } = useRetriedLoad(() => new Promise((resolve) => answers.push(resolve)))
  // The first request gets no reply in a tunnel. The user leaves the page and comes back, which sends the second.
  const loads = [load(), load()]
  answers[1]!(true)
  answers[0]!(false)
  await Promise.all(loads)
  expect(state.value).toBe('shown')
})
