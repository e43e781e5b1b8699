import { expect, test, vi } from 'vitest'
import { touch } from '~test/mountComponent'
import { openPage } from '~test/page'

test('the home tab’s "视频" leads back to 推荐', async () => {
  const screen = await openPage('/pages/live/index')
  await screen.tap('关注')
  expect(screen.sent.last('/live/video/list')?.body).toMatchObject({ followVideo: 1, pageNum: 1, pageSize: 10 })
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
  await screen.tap('视频')
  expect(screen.query('.is-top header [aria-current]')?.textContent).toBe('推荐')
})

test('the home tab’s "直播" leads to the live rooms, which no tab names', async () => {
  const screen = await openPage('/pages/index/index')
  await screen.tap('直播')
  await screen.see('本场点赞')
  expect(screen.query('.is-top header [aria-current]')).toBeNull()
  expect(screen.sent.to('/live/video/list')).toEqual([])
  await screen.tap('搜索')
  expect(screen.route()).toMatchObject({ path: '/pages/searchPage/index', query: { target: 'living' } })
  await screen.back()
  await screen.tap('推荐')
  await screen.gone('本场点赞')
})

test('under the page’s own bar no key and no screen reader finds the app’s; the other tabs keep theirs', async () => {
  const screen = await openPage('/pages/live/index')
  const appBar = () => document.querySelector<HTMLElement>('.is-top .tab-bar')!
  expect(appBar().inert).toBe(true)
  await screen.tap('商城')
  expect([screen.route().path, appBar().inert]).toEqual(['/pages/index/index', false])
})

test('an own video is deleted from the viewer’s side without a question, and leaves the list there', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pages/live/index')
  await screen.tap('关于我')
  const tiles = () => screen.queryAll('.tile')
  const press = async () => {
    touch(tiles()[0]!, 'touchstart', [0, 0])
    await screen.wait(500)
    touch(tiles()[0]!, 'touchend')
  }
  expect(tiles()).toHaveLength(3)
  await press()
  await screen.tap('设为私密')
  expect(screen.toasts()).toEqual(['视频可见范围修改为：仅自己可见'])
  await press()
  await screen.see('设为公开')
  await screen.tap('删除')
  await screen.settle()
  expect(tiles()).toHaveLength(2)
})

test('the viewer’s own videos go on behind a page from which some are missing', async () => {
  const pages = [[{ id: 1 }], [{ id: 2 }]]
  const screen = await openPage('/pages/live/index', {
    before: ({ reply }) => reply('/live/video/list/user', ({ body }) => ({ code: 200, total: 2, rows: pages[body.pageNum - 1] ?? [] })),
  })
  await screen.tap('关于我')
  await screen.scrollToEnd()
  expect(screen.queryAll('.tile')).toHaveLength(2)
})

test('whom the viewer stops following in the list is not counted any more in the open panel', async () => {
  const screen = await openPage('/pages/live/index')
  await screen.tap('关于我')
  await screen.tap(screen.queryAll('.names button')[0]!)
  await screen.tap('已关注')
  await screen.see('关注 5')
  await screen.back()
  expect(screen.text()).toMatch(/5\s*关注/)
})

test('who does not know the mode for minors is asked until they answer', async () => {
  const screen = await openPage('/pages/live/index', { as: 'new' })
  await screen.see('未成年人保护模式')
  await screen.tap('进入青少年模式')
  expect(screen.sent.last('/user/teen/*')?.path).toBe('/user/teen/0')
  expect(screen.route().path).toBe('/pagesA/mine/minorMode/index')
  await screen.back()
  expect(screen.text()).not.toContain('未成年人保护模式')
})
