import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { bus, useBus } from './bus'

test('a handler hears each event once, until it leaves', () => {
  const heard = vi.fn()
  const first = vi.fn()
  bus.on('news', heard)
  bus.on('news', heard)
  bus.once('news', first)
  bus.emit('news', 1)
  bus.emit('news', 2)
  expect(heard.mock.calls).toEqual([[1], [2]])
  expect(first.mock.calls).toEqual([[1]])
  bus.off('news', heard)
  bus.emit('news', 3)
  expect(heard).toHaveBeenCalledTimes(2)
})

test('components that share a handler leave one by one', () => {
  const heard = vi.fn()
  const [one, two] = [effectScope(), effectScope()]
  one.run(() => useBus('news', heard))
  two.run(() => useBus('news', heard))
  one.stop()
  bus.emit('news')
  expect(heard).toHaveBeenCalledTimes(1)
  two.stop()
  bus.emit('news')
  expect(heard).toHaveBeenCalledTimes(1)
})
