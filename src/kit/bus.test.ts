import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { bus, useBus } from './bus'

test('a handler hears each event once, until it leaves', () => {
  const heard = vi.fn()
  const first = vi.fn()
  bus.on('netWorkStatusChange', heard)
  bus.on('netWorkStatusChange', heard)
  bus.once('netWorkStatusChange', first)
  bus.emit('netWorkStatusChange', true)
  bus.emit('netWorkStatusChange', false)
  expect(heard.mock.calls).toEqual([[true], [false]])
  expect(first.mock.calls).toEqual([[true]])
  bus.off('netWorkStatusChange', heard)
  bus.emit('netWorkStatusChange', true)
  expect(heard).toHaveBeenCalledTimes(2)
})

test('components that share a handler leave one by one', () => {
  const heard = vi.fn()
  const [one, two] = [effectScope(), effectScope()]
  one.run(() => useBus('reLocate', heard))
  two.run(() => useBus('reLocate', heard))
  one.stop()
  bus.emit('reLocate')
  expect(heard).toHaveBeenCalledTimes(1)
  two.stop()
  bus.emit('reLocate')
  expect(heard).toHaveBeenCalledTimes(1)
})
