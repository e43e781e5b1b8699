import { expect, test, vi } from 'vitest'
import { touch } from '~test/mountComponent'
import { openPage } from '~test/page'

test('the home tab’s "视频" opens 推荐, whichever tab was chosen before', async () => {
  const screen = await openPage('/pages/live/index')
  await screen.tap('关注')
  expect(screen.sent.last('/live/video/list')?.body).toMatchObject({ followVideo: 1, pageNum: 1, pageSize: 10 })
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
  await screen.tap('视频')
  expect(screen.query('.is-top header [aria-current]')?.textContent).toBe('推荐')
})

test('the home tab’s "直播" opens the live rooms, and no tab is marked', async () => {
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

test('makes the app’s tab bar inert below the page’s own bar, but not on other tabs', async () => {
  const screen = await openPage('/pages/live/index')
  const appBar = () => document.querySelector<HTMLElement>('.is-top .tab-bar')!
  expect(appBar().inert).toBe(true)
  await screen.tap('商城')
  expect([screen.route().path, appBar().inert]).toEqual(['/pages/index/index', false])
})

test('deletes the viewer’s own video from the side panel without asking, and removes it from the list', async () => {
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

test('a video of one’s own disappears when it turns out to be deleted already', async () => {
  const screen = await openPage('/pages/live/index')
  await screen.tap('关于我')
  screen.query('.tile')!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }))
  await screen.settle()
  screen.loseReply('DELETE /live/video/*')
  await screen.tap('删除')
  await screen.tap('删除')
  expect([screen.toasts().at(-1), screen.queryAll('.tile').length]).toEqual(['视频不存在', 2])
})

test('loads more of the viewer’s own videos after an incomplete page', async () => {
  const pages = [[{ id: 1 }], [{ id: 2 }]]
  const screen = await openPage('/pages/live/index', {
    before: ({ reply }) => reply('/live/video/list/user', ({ body }) => ({ code: 200, total: 2, rows: pages[body.pageNum - 1] ?? [] })),
  })
  await screen.tap('关于我')
  await screen.scrollToEnd()
  expect(screen.queryAll('.tile')).toHaveLength(2)
})

test('updates the count in the open panel after the viewer has unfollowed somebody', async () => {
  const screen = await openPage('/pages/live/index')
  await screen.tap('关于我')
  await screen.tap(screen.queryAll('.names button')[0]!)
  await screen.tap('已关注')
  await screen.see('关注 5')
  await screen.back()
  expect(screen.text()).toMatch(/5\s*关注/)
})

test('shows the prompt about the mode for minors until the user answers', async () => {
  const screen = await openPage('/pages/live/index', { as: 'new' })
  await screen.see('未成年人保护模式')
  await screen.tap('进入青少年模式')
  expect(screen.sent.last('/user/teen/*')?.path).toBe('/user/teen/0')
  expect(screen.route().path).toBe('/pagesA/mine/minorMode/index')
  await screen.back()
  expect(screen.text()).not.toContain('未成年人保护模式')
})

test('the mode for minors does not open over a page that the user has opened since', async () => {
  const screen = await openPage('/pages/live/index', { as: 'new' })
  const arrive = screen.hold('/user/teen/*')
  await screen.tap('进入青少年模式')
  await screen.tap('搜索')
  await arrive()
  expect(screen.route().path).toBe('/pages/searchPage/index')
})
