import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import QmScrollRefresh from '@/components/list/QmScrollRefresh.vue'
import { mount, touch } from '../../../test/mountComponent'

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

function openList(props = {}) {
  const onRefresh = vi.fn()
  const onIsMoving = vi.fn()
  const screen = mount(QmScrollRefresh, { onRefresh, onIsMoving, ...props }, { default: () => 'rows' })
  const content = screen.find('.content')
  let y = 0
  return {
    ...screen,
    content,
    onRefresh,
    onIsMoving,
    start(at = 0) {
      y = at
      touch(content, 'touchstart', [0, y])
    },
    /** Moves the finger by these steps, one event each. */
    async move(...steps: number[]) {
      for (const step of steps) touch(content, 'touchmove', [0, (y += step)])
      await nextTick()
    },
    async release() {
      touch(content, 'touchend')
      await nextTick()
    },
    state: () => [Number(/translateY\((\d+)px\)/.exec(content.style.transform)?.[1] ?? 0), screen.find('.tip').textContent!.trim()],
  }
}

const times = (count: number, step: number) => Array<number>(count).fill(step)

test.each([
  ['moves at half the speed of the finger', times(45, 2), 45, '下拉刷新'],
  ['is not ready to refresh exactly at the offset', times(90, 2), 90, '下拉刷新'],
  ['is ready to refresh just beyond the offset', times(91, 2), 90, '松手刷新'],
  ['ignores small steps beyond the offset', times(120, 2), 90, '松手刷新'],
  ['follows larger steps slowly beyond the offset', [180, ...times(5, 10)], 95, '松手刷新'],
  ['rounds half pixels up', times(10, 1), 10, '下拉刷新'],
  ['can pass the offset in one step', [176, 10], 93, '下拉刷新'],
  ['moves back with the finger', [100, -40], 30, '下拉刷新'],
  ['never moves above its original position', [180, 200, -370], 0, '松手刷新'],
  ['hides its text when the finger is above the start', [60, -70], 30, ''],
])('the pulled list %s', async (_, steps, shift, text) => {
  const list = openList()
  list.start(100)
  await list.move(...steps)
  expect(list.state()).toEqual([shift, text])
})

test('refreshes once when released beyond the offset, and closes when released before it', async () => {
  const list = openList()
  list.start()
  await list.move(178)
  await list.release()
  expect(list.state()).toEqual([0, ''])
  expect(list.onIsMoving.mock.calls).toEqual([[true], [false]])
  expect(list.onRefresh).not.toHaveBeenCalled()

  list.start()
  await list.move(200)
  await list.release()
  expect(list.state()).toEqual([90, '刷新中...'])
  list.start()
  await list.move(200)
  await list.release()
  expect(list.state()).toEqual([90, '刷新中...'])
  expect(list.onRefresh).toHaveBeenCalledOnce()
})

test.each([
  ['refreshComplete', '刷新完成'],
  ['refreshFail', '刷新失败'],
])('%s shows its result for half a second', async (operation, text) => {
  const list = openList()
  list.start()
  await list.move(200)
  await list.release()
  list.exposed()[operation]!()
  await nextTick()
  expect(list.state()).toEqual([90, text])
  await vi.advanceTimersByTimeAsync(499)
  expect(list.state()).toEqual([90, text])
  await vi.advanceTimersByTimeAsync(1)
  expect(list.state()).toEqual([0, ''])
})

test('a new refresh stays open when the message of an earlier one times out', async () => {
  const list = openList()
  list.exposed().refreshComplete!()
  list.start()
  await list.move(200)
  await list.release()
  await vi.advanceTimersByTimeAsync(600)
  expect(list.state()).toEqual([90, '刷新中...'])
})

test('only a downward pull from the top moves the list', async () => {
  const list = openList({ canRefresh: false })
  list.start()
  await list.move(100)
  expect(list.state()[0]).toBe(0)

  await list.set({ canRefresh: true })
  list.element.scrollTop = 40
  list.start()
  await list.move(100)
  expect(list.state()[0]).toBe(0)

  list.element.scrollTop = 0
  touch(list.content, 'touchstart', [0, 0])
  const swipe = touch(list.content, 'touchmove', [60, 20])
  touch(list.content, 'touchmove', [60, 90])
  await nextTick()
  expect(list.state()[0]).toBe(0)
  expect(swipe.defaultPrevented).toBe(false)
})
