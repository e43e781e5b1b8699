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

test('a burst of calls runs the last action, after the pause', () => {
  const run = vi.fn()
  for (const text of ['a', 'ab', 'abc']) {
    debounce(() => run(text), 500)
    vi.advanceTimersByTime(400)
  }
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(100)
  expect(run.mock.calls).toEqual([['abc']])
})

test('callers with names of their own do not drop each other', () => {
  const save = vi.fn()
  debounce(() => save('row 1'), 500, 1)
  debounce(() => save('row 2'), 500, 2)
  vi.runAllTimers()
  expect(save.mock.calls).toEqual([['row 1'], ['row 2']])
})

test('one window stops the repeated taps of the whole app', () => {
  const open = vi.fn()
  throttle(() => open('first'), 200)
  vi.advanceTimersByTime(100)
  throttle(() => open('another page'), 200)
  vi.advanceTimersByTime(150)
  throttle(() => open('later'), 200)
  expect(open.mock.calls).toEqual([['first'], ['later']])
})

test('without the leading switch the action runs when the window ends', () => {
  const run = vi.fn()
  throttle(run, 200, false)
  vi.advanceTimersByTime(199)
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(run).toHaveBeenCalledOnce()
})
