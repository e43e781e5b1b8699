import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { debounce, endThrottleWindow, throttle } from './timing'

beforeEach(() => {
  vi.useFakeTimers()
  endThrottleWindow()
})
afterEach(() => {
  vi.runAllTimers()
  vi.useRealTimers()
})

test('debounces each function on its own, with the values of its last call', () => {
  const run = vi.fn()
  const [search, save] = [debounce(run, 500), debounce(run, 500)]
  save('row 1')
  for (const text of ['a', 'ab', 'abc']) {
    search(text)
    vi.advanceTimersByTime(400)
  }
  expect(run.mock.calls).toEqual([['row 1']])
  vi.advanceTimersByTime(100)
  expect(run.mock.calls).toEqual([['row 1'], ['abc']])
})

test('throttles calls across the whole app', () => {
  const open = vi.fn()
  throttle(() => open('first'), 200)
  vi.advanceTimersByTime(100)
  throttle(() => open('another page'), 200)
  vi.advanceTimersByTime(150)
  throttle(() => open('later'), 200)
  expect(open.mock.calls).toEqual([['first'], ['later']])
})

test('runs the action at the end of the window if `leading` is off', () => {
  const run = vi.fn()
  throttle(run, 200, false)
  vi.advanceTimersByTime(199)
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(run).toHaveBeenCalledOnce()
})
