import { expect, test, vi } from 'vitest'
import { randomIntBetween } from './random'

test('includes both ends and nothing beyond them', () => {
  const drawn = [0, 0.124, 0.126, 0.999_999].map((share) => {
    vi.spyOn(Math, 'random').mockReturnValueOnce(share)
    return randomIntBetween(1, 8)
  })
  expect(drawn).toEqual([1, 1, 2, 8])
})
