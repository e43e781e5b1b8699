import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isValidCutoffDate } from './settlement'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 2, 5, 0, 30) }))
afterEach(() => void vi.useRealTimers())

test.each([
  ['2024-03-05', true],
  ['2024-03-06', false],
  ['2024/2/29', true],
  ['2023-02-29', false],
  ['2023-04-31', false],
  ['2023-00-10', false],
  ['2023-13-01', false],
  ['2023-03', false],
  ['2023-03-xx', false],
  ['', false],
])('income up to %s can be settled: %s', (text, isValid) => {
  expect(isValidCutoffDate(text)).toBe(isValid)
})
