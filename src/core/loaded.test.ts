import { expect, test } from 'vitest'
import { useLoaded } from './loaded'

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
