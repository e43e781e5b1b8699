import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { bus, useBus } from './bus'

test('calls a handler once for each event, until it is removed', () => {
  const handler = vi.fn()
  const first = vi.fn()
  bus.on('netWorkStatusChange', handler)
  bus.on('netWorkStatusChange', handler)
  bus.once('netWorkStatusChange', first)
  bus.emit('netWorkStatusChange', true)
  bus.emit('netWorkStatusChange', false)
  expect(handler.mock.calls).toEqual([[true], [false]])
  expect(first.mock.calls).toEqual([[true]])
  bus.off('netWorkStatusChange', handler)
  bus.emit('netWorkStatusChange', true)
  expect(handler).toHaveBeenCalledTimes(2)
})

test('components that share a handler stop listening independently of each other', () => {
  const handler = vi.fn()
  const [one, two] = [effectScope(), effectScope()]
  one.run(() => useBus('reLocate', handler))
  two.run(() => useBus('reLocate', handler))
  one.stop()
  bus.emit('reLocate')
  expect(handler).toHaveBeenCalledTimes(1)
  two.stop()
  bus.emit('reLocate')
  expect(handler).toHaveBeenCalledTimes(1)
})
