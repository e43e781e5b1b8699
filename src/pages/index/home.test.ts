import { afterEach, expect, test, vi } from 'vitest'
import { setSocketRole } from '@/core/messageSocket'
import { appSettings } from '@/core/settings'
import { bus } from '@/kit/bus'
import { storage } from '@/kit/storage'
import { openPage, type OpenOptions, type Screen } from '~test/page'
import { compareVersions } from './parts/appVersion'

const open = (options?: OpenOptions) => openPage('/pages/index/index', options)

afterEach(() => {
  delete window.orvaneShell
  setSocketRole('')
})

test('a guest sees goods, categories and pictures, and no request needs a login', async () => {
  const screen = await open({ as: null })
  await screen.see('推荐\n手机数码\n电脑办公')
  expect(screen.queryAll('.grid .card')).toHaveLength(10)
  expect(screen.queryAll('[aria-label^=活动][aria-hidden=false]')).toHaveLength(5)
  expect(screen.sent.map(({ path }) => path).sort()).toEqual([
    '/allocation/config',
    '/allocation/config/indexCarousel',
    '/product/cache',
    '/product/list/1/10',
  ])
  expect(screen.sent.filter(({ headers }) => headers.authorization)).toEqual([])
})

const goods = (name: string, count: number) =>
  Array.from({ length: count }, (_, id) => ({ id: `${name}${id}`, prodName: `${name}${id}`, pic: '', price: 12.5 }))
const page = (name: string, count: number) => ({ code: 200, data: { data: goods(name, count) } })

test('loads more goods until a page comes back short', async () => {
  const screen = await open()
  const arrive = screen.hold('/product/list/2/10', page('茶', 10))
  screen.reply('/product/list/3/10', page('酒', 0))
  // Two scroll events while a page is loading request only one page.
  void screen.scrollToEnd()
  await screen.scrollToEnd()
  await arrive()
  await screen.see('茶9')
  expect(screen.text()).toContain('￥12.5')
  expect(screen.text()).not.toContain('没有更多了')
  await screen.scrollToEnd()
  await screen.see('没有更多了')
  await screen.scrollToEnd()
  expect(screen.sent.filter(({ path }) => path.startsWith('/product/list')).map(({ path }) => path)).toEqual(
    [1, 2, 3].map((number) => `/product/list/${number}/10`),
  )
})

test('drops a late reply for the previous category', async () => {
  const screen = await open()
  const arrive = screen.hold('/product/list/1/10', ({ body }) => page(`类${body.categoryId}-`, 3))
  await screen.tap('手机数码')
  screen.reply('/product/list/1/10', ({ body }) => page(`类${body.categoryId}-`, 3))
  await screen.tap('女装')
  await arrive()
  expect(screen.sent.last('/product/list/1/10')!.body).toEqual({ categoryId: 40000 })
  expect(screen.text()).toContain('类40000-2')
  expect(screen.text()).not.toContain('类10000-')
})

test.each([
  ['the user taps to retry', (screen: Screen) => screen.tap('加载失败，点击重试')],
  [
    'the network is back',
    () => {
      bus.emit('netWorkStatusChange', false)
      bus.emit('netWorkStatusChange', true)
    },
  ],
])('retries all failed requests when %s', async (_, tryAgain) => {
  const screen = await open({
    before: ({ fail }) => {
      fail('/product/list/1/10', { once: true })
      fail('/product/cache', { once: true })
      fail('/allocation/config/indexCarousel', { once: true })
    },
  })
  await screen.see('加载失败，点击重试')
  expect(screen.queryAll('.carousel')).toHaveLength(0)
  await tryAgain(screen)
  await screen.see('星野 X20')
  await screen.see('手机数码')
  expect(screen.queryAll('[aria-label=活动1]')).not.toHaveLength(0)
  const before = screen.sent.length
  bus.emit('netWorkStatusChange', true)
  await screen.settle()
  expect(screen.sent).toHaveLength(before)
})

test('retries a failed further page when the network is back', async () => {
  const screen = await open()
  screen.fail('/product/list/2/10', { once: true })
  await screen.scrollToEnd()
  await screen.see('加载失败，点击重试')
  screen.reply('/product/list/2/10', { code: 200, data: { data: [{ ...goods('茶', 1)[0], prodName: null }, ...goods('酒', 2)] } })
  bus.emit('netWorkStatusChange', true)
  await screen.see('酒1')
  expect(screen.queryAll('.grid .card')).toHaveLength(13)
})

test('the carousel wraps around in both directions', async () => {
  const screen = await open()
  const track = screen.queryAll('.carousel .track')[0]!
  Object.defineProperty(track, 'clientWidth', { value: 300 })
  track.scrollTo = ((to: ScrollToOptions) => {
    track.scrollLeft = to.left!
  }) as typeof track.scrollTo
  const shown = () => screen.queryAll('.carousel .dots i').findIndex(({ className }) => className.includes('shown'))
  for (const [left, dot] of [
    [0, 0],
    [-300, 4],
    [-300, 3],
    [600, 0],
    [1500, 0],
    [300, 1],
  ] as const) {
    track.scrollLeft += left
    track.dispatchEvent(new Event('scroll'))
    // At rest there are pictures on both sides.
    await vi.waitFor(() => expect(track.scrollLeft).toBe((5 + dot) * 300))
    expect(shown()).toBe(dot)
  }
})

test('shows activities one after another, reports each with its own id, and shows the rest on the next visit', async () => {
  const screen = await open({ as: 'new' })
  await screen.see('欢迎来到 Orvane')
  await screen.tap('确认')
  expect(screen.sent.last('/activity/popup')!.body).toEqual({ activityId: 1 })
  await screen.see('新人满减券')
  await screen.tap('我的')
  expect(screen.text()).not.toContain('新人满减券')
  await screen.tap('主页')
  await screen.see('新人满减券')
  expect(screen.text()).not.toContain('欢迎来到')
  await screen.tap('查看优惠券')
  expect(screen.sent.last('/activity/popup')!.body).toEqual({ activityId: 2 })
  expect(screen.route().path).toBe('/pagesA/mine/coupons')
})

test.each([
  ['产品代理', '/pagesA/agent/index'],
  ['同城', '/pagesA/lifeServices/index'],
  ['二手车', '/pagesA/usedCar/index'],
  ['青瓷坊', '/pages/shop/product?shopId=690'],
  ['消息', '/pagesA/message/index'],
  ['关键字搜索', '/pages/searchPage/index?target=product'],
  ['视频', '/pages/live/index'],
])('"%s" leads to %s', async (name, url) => {
  const screen = await open()
  storage.set('searchQuery', [{ target: 'product', isUse: false, keywords: '茶' }])
  await screen.tap(name)
  const { path, query } = screen.route()
  expect([path, new URLSearchParams(query).toString()].filter(Boolean).join('?')).toBe(url)
  if (name === '同城') expect(storage.get('searchQuery')).toEqual([{ target: 'orvaneSelfSupport', isUse: false, keywords: '' }])
})

test.each([
  [{ linkUrl: '/pages/commodity/index?ids=5', isTarbarPage: '0' }, '/pages/commodity/index'],
  [{ linkUrl: '/pages/commodity/index?ids=5', isTarbarPage: '' }, '/pages/commodity/index'],
  [{ linkUrl: '/pages/mine/index' }, '/pages/mine/index'],
  [{ linkUrl: '/pagesA/createStore/personApplyStore', isTarbarPage: 0 }, '/pagesA/myStore/index'],
  [{ linkUrl: 'https://example.com/pages/mine/index', isTarbarPage: 0 }, '/pages/index/index'],
  [{ linkUrl: 'javascript:alert(1)', isTarbarPage: 1 }, '/pages/index/index'],
])('opens the right page for a carousel picture with %j', async (entry, path) => {
  const screen = await open({
    as: 'seller',
    before: ({ reply }) => reply('/allocation/config/indexCarousel', { code: 200, data: [{ ...entry, carouselImages: '/a.png' }] }),
  })
  await screen.tap('活动1')
  expect(screen.route().path).toBe(path)
})

const openLive = { code: 200, data: { id: 3, liveStatus: '2' } }

test('reminds the user of a live room that is still open', async () => {
  const screen = await open({ before: ({ reply }) => reply('/live/getMyLiveRoom', openLive) })
  await screen.see('系统检测您有未关播直播间，是否处理？')
  await screen.tap('前往查看')
  expect(screen.route().path).toBe('/pagesA/live/publish/publish')
})

test('shows one dialog at a time: the open live room, the update, then the activities', async () => {
  const texts = ['系统检测您有未关播直播间，是否处理？', '检测到有新版本，是否更新', '欢迎来到 Orvane']
  const shown = () => texts.filter((text) => screen.text().includes(text))
  const screen = await open({
    as: 'new',
    before: ({ reply }) => {
      reply('/live/getMyLiveRoom', openLive)
      reply('/allocation/config', { code: 200, data: { androidVersion: '99.1', iosVersion: '99.1' } })
    },
  })
  for (const [at, text] of texts.entries()) {
    await screen.see(text)
    await screen.settle()
    expect(shown()).toEqual([text])
    if (at < 2) await screen.tap(at ? '取消' : '稍后处理')
  }
})

test.each([
  ['1.2.0', '1.2', true],
  ['1.2', '1.2.1', false],
  ['1.10', '1.9', true],
  ['1.1', '1.x', true],
  ['0.1.0', '', true],
])('version %s is enough for %s: %s', (installed, required, isEnough) => {
  expect(compareVersions(installed, required)).toBe(isEnough)
})

const installer = 'https://files.example.com/orvane.apk'

async function openOldApp(userAgent: string, androidDownloadUrl = installer) {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  const config = { androidVersion: '99.1', iosVersion: '99.0', androidDownloadUrl }
  const screen = await open({ before: ({ reply }) => reply('/allocation/config', { code: 200, data: config }) })
  await screen.see('检测到有新版本，是否更新')
  return screen
}

test('on Android a newer version is downloaded and handed to the system', async () => {
  const openDocument = vi.fn(async () => {})
  window.orvaneShell = { openDocument }
  const screen = await openOldApp('Android')
  const arrive = screen.hold(installer, () => new Response('package', { headers: { 'Content-Length': '7' } }))
  await screen.tap('确定')
  await screen.see('应用更新中...')
  await arrive()
  await screen.gone('应用更新中...')
  expect(openDocument).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^data:.*cGFja2FnZQ==$/), 'orvane-99.1.apk')
})

test.each([
  ['a missing installation file', installer, '更新失败，请稍后再试'],
  ['a download address that is not a web address', 'file:///sdcard/orvane.apk', '暂时无法下载新版本'],
])('%s ends the update and closes the progress dialog', async (_, address, message) => {
  const openDocument = vi.fn(async () => {})
  window.orvaneShell = { openDocument }
  const screen = await openOldApp('Android', address)
  screen.reply(installer, 'gone', { status: 404 })
  await screen.tap('确定')
  await vi.waitFor(() => expect(screen.toasts()).toContain(message))
  expect(screen.text()).not.toContain('应用更新中')
  expect(openDocument).not.toHaveBeenCalled()
})

test('opens the App Store on an iPhone', async () => {
  const opened: string[] = []
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    opened.push(this.href)
  })
  const link = appSettings.appStorePageLink
  appSettings.appStorePageLink = 'itms-apps://apps.apple.com/cn/app/id1'
  const screen = await openOldApp('iPhone')
  await screen.tap('确定')
  appSettings.appStorePageLink = link
  expect(opened).toEqual(['itms-apps://apps.apple.com/cn/app/id1'])
  expect(screen.text()).not.toContain('应用更新中')
})
