import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { scenario, type Phone } from './scenario'

const goods = (id: number) => `/pages/commodity/index?ids=${id}`

/** Returns to the app through a share link, which opens its page on top of the others. */
async function followShareLink({ page, address }: Phone, id: number) {
  const payload = { shareType: 1, shareDataUrl: '/pages/commodity/index', shareData: id }
  await page.evaluate(
    (link) => {
      let text = link
      Object.assign(window, { orvaneShell: { launchArguments: () => text, clearLaunchArguments: () => (text = '') } })
      document.dispatchEvent(new Event('visibilitychange'))
    },
    `orvane://share?${encodeURI(JSON.stringify(payload))}`,
  )
  await waitForAddress({ page, address }, goods(id))
}

async function waitForAddress({ page, address }: Pick<Phone, 'page' | 'address'>, url: string) {
  await page.waitForURL((now) => now.pathname + now.search === url).catch(() => assert.equal(address(), url))
  // Waits until a closed page has slid out.
  await page.waitForFunction(() => document.querySelectorAll('.page-layer.is-top').length === 1)
}

const scroller = ({ page }: Phone) => page.locator('.page-layer.is-top .page-scroller')
const scrollTo = (phone: Phone, top: number) => scroller(phone).evaluate((element, to) => void (element.scrollTop = to), top)
const scrolled = (phone: Phone) => scroller(phone).evaluate((element) => element.scrollTop)

scenario('a page can be open five times at once', async (phone) => {
  const { page } = phone
  await phone.open('/pages/index/index')
  await page.addStyleTag({ content: '.page-scroller > * { min-height: 3000px }' })
  for (let id = 1; id <= 5; id += 1) {
    await followShareLink(phone, id)
    await phone.waitUntilIdle()
    assert.equal(await scrolled(phone), 0)
    await scrollTo(phone, id * 100)
  }
  for (let id = 4; id >= 1; id -= 1) {
    await page.goBack()
    await waitForAddress(phone, goods(id))
    assert.equal(await scrolled(phone), id * 100, `scroll of page ${id}`)
  }
  await page.goForward()
  await waitForAddress(phone, goods(2))
  await page.goBack()
  await page.goBack()
  await waitForAddress(phone, '/pages/index/index')
})

scenario('a reload keeps the page and the ones below it', async (phone) => {
  await phone.open('/pages/mine/index')
  await followShareLink(phone, 7)
  await followShareLink(phone, 8)
  await phone.page.reload()
  await phone.waitUntilIdle()
  assert.equal(phone.address(), goods(8))
  await phone.page.goBack()
  await waitForAddress(phone, goods(7))
  await phone.page.goBack()
  await waitForAddress(phone, '/pages/mine/index')
})

scenario('a typed URL opens its page with the query', async (phone) => {
  await phone.open('/pagesA/orderList/index?state=1')
  assert.equal(phone.address(), '/pagesA/orderList/index?state=1')
  assert.equal(await phone.page.locator('.page-layer.is-top').getAttribute('data-route'), 'pagesA/orderList/index')
})

scenario(
  'a typed URL that needs a login opens the login page',
  async (phone) => {
    await phone.page.goto('/pagesA/orderList/index')
    await phone.see('请先登录')
    await waitForAddress(phone, '/pages/login/index')
  },
  { as: null },
)

scenario('an unknown URL opens the home tab', async (phone) => {
  await phone.open('/pages/nowhere/index?x=1')
  await waitForAddress(phone, '/pages/index/index')
  await phone.see('主页')
})

scenario('the back key closes a popup, and then leaves the app', async (phone) => {
  const { page } = phone
  await page.goto('about:blank')
  await phone.open('/pages/shoppingCart/index')
  const popup = page.getByRole('dialog').filter({ visible: true })
  await phone.tap('米白 36')
  await popup.waitFor()
  await page.goBack()
  await popup.waitFor({ state: 'hidden' })
  await phone.tap('管理')
  assert.equal(phone.address(), '/pages/shoppingCart/index')
  await page.goBack()
  await page.waitForURL('about:blank')
})

scenario('a share link opens what was shared', async ({ page, address, open, tap }) => {
  const payload = { shareType: 1, shareDataUrl: '/pages/commodity/index', shareData: 5 }
  await open(`/share/?${encodeURI(JSON.stringify(payload))}`)
  await tap('打开Orvane查看')
  await waitForAddress({ page, address }, goods(5))
})

const files = '**/assets/**'

scenario('one press of the back key leaves an app reopened on an iPhone', async ({ page, open, tap, see, waitUntilIdle }) => {
  await page.addInitScript("Object.defineProperty(Navigator.prototype, 'userAgent', { get: () => 'iPhone' })")
  await open('/share/')
  await tap('打开Orvane查看')
  await see('主页')
  await tap('主页')
  await page.goBack()
  await page.waitForURL('**/share/')
  for (let time = 0; time < 2; time += 1) {
    await page.goForward()
    await waitUntilIdle()
  }
  await see('主页')
  await page.goBack()
  await page.waitForURL('**/share/')
})

scenario('the home tab requests its goods early, and only once', async ({ page, open, see }) => {
  const asked: string[] = []
  page.on('request', (request) => request.url().includes('/product/list/1/') && asked.push(request.url()))
  const firstRequest = page.waitForRequest('**/product/list/1/*')
  await page.route(files, async (route) => {
    await firstRequest
    await route.continue()
  })
  await open('/')
  await see('星野 X20')
  assert.equal(asked.length, 1)
  await open('/pagesA/orderList/index')
  assert.equal(asked.length, 1)
})

scenario('the logo is shown until the app has loaded', async ({ page, see }) => {
  const logo = page.locator('#logo')
  const isShown = logo.waitFor()
  await page.route('**/assets/*.js', async (route) => {
    await isShown
    await route.continue()
  })
  await page.goto('/')
  await see('星野 X20')
  assert.equal(await logo.count(), 0)
})

scenario('an app that fails to load can be retried', async ({ page, see, tap }) => {
  await page.route(files, (route) => route.abort())
  await page.goto('/pages/mine/index')
  await see('页面加载失败')
  await page.unroute(files)
  await tap('点击重试')
  await see('全部订单')
})

scenario('a page that fails to load can be retried', async ({ page, open, see, tap }) => {
  await open('/pagesA/mine/editorAddress')
  const field = page.getByPlaceholder('请填写详细地址')
  await field.fill('文三路90号')
  // One missing file is enough. It also fails on the first retry, which must not be mistaken for an update of the app.
  let missingFile = ''
  let failures = 0
  await page.route(files, (route) => {
    missingFile ||= route.request().url()
    return route.request().url() === missingFile && failures++ < 2 ? route.abort() : route.continue()
  })
  // Many browsers never request a module again once it has failed, so nothing may be imported yet.
  const imported: string[] = []
  page.on('request', (request) => request.resourceType() === 'script' && imported.push(request.url()))
  await tap('地图')
  await see('页面加载失败')
  assert.deepEqual(imported, [])
  await tap('点击重试')
  await see('使用此地址')
  await page.goBack()
  assert.equal(await field.inputValue(), '文三路90号')
})

scenario('asks before restarting after an update', async ({ page, open, see, tap }) => {
  await open('/pagesA/mine/editorAddress')
  const field = page.getByPlaceholder('请填写详细地址')
  await field.fill('文三路90号')
  // An update may remove no more than a stylesheet, and the host may return its start page instead.
  await page.route('**/assets/*.css', (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }))
  await tap('地图')
  await see('页面加载失败')
  await tap('点击重试')
  await see('应用已更新')
  await tap('暂不')
  await tap('返回')
  assert.equal(await field.inputValue(), '文三路90号')
})

scenario('the bottom bar does not cover the field above the keyboard', async ({ page, open }) => {
  await open('/pagesA/mine/editorAddress')
  const field = page.getByPlaceholder('请填写详细地址')
  await field.focus()
  await page.setViewportSize({ width: 390, height: 360 })
  await page.keyboard.type('文三路')
  const isFree = await field.evaluate((element) => {
    const { left, top } = element.getBoundingClientRect()
    return document.elementFromPoint(left + 10, top + 24) === element
  })
  assert.ok(isFree)
})

scenario(
  'the price filter stays visible while typing in landscape',
  async ({ page, open, tap }) => {
    await open('/pages/productList/index')
    await tap('筛选')
    const field = page.getByPlaceholder('最低价')
    await field.tap()
    await page.setViewportSize({ width: 844, height: 190 })
    await field.tap({ trial: true })
  },
  { size: { width: 844, height: 390 } },
)

/**
 * `viewport` is the part of the page that the keyboard leaves free. Chrome on phones scrolls to the field by itself, which closes
 * some searches.
 */
async function typeAbove(page: Page, placeholder: string, viewport: { width: number; height: number }) {
  const field = page.getByPlaceholder(placeholder)
  await field.tap()
  await page.setViewportSize(viewport)
  await field.evaluate((element) => (element as unknown as { scrollIntoViewIfNeeded(): void }).scrollIntoViewIfNeeded())
  await page.waitForTimeout(300)
  assert.ok(await field.evaluate((element) => element === document.activeElement))
  await field.tap({ trial: true })
}

scenario('a search on a scrolled page keeps its keyboard', async ({ page, open }) => {
  await open('/pagesA/agent/index')
  await page.locator('.page-layer.is-top > .page-scroller').evaluate((element) => element.scrollTo(0, 600))
  await typeAbove(page, '关键字搜索', { width: 390, height: 510 })
})

scenario(
  'the keyboard covers no field in landscape',
  async ({ page, open, tap }) => {
    for (const [url, placeholder] of [
      ['/pagesA/agent/index', '关键字搜索'],
      ['/pagesA/createStore/personApplyStore', '请输入店铺名称'],
    ] as const) {
      await open(url)
      await typeAbove(page, placeholder, { width: 844, height: 190 })
      await page.setViewportSize({ width: 844, height: 390 })
    }
    await open('/pagesA/house/mine/business/company/buildingManage/buildingInfo')
    await tap('添加房源')
    await typeAbove(page, '例如:101', { width: 844, height: 120 })
  },
  { as: 'seller', size: { width: 844, height: 390 } },
)

/** Pages with a button below content that arrives late. */
const lateReplies: [url: string, late: string, button: string][] = [
  ['/pagesA/lifeServices/index', '**/city/product/category/0', '销量'],
  ['/pagesA/takeout/index', '**/takeout/product/category/0', '销量'],
  ['/pagesA/mine/shopwindow/commodity/detail?ids=2', '**/showcase/business/detail/2', '销量'],
  ['/pagesA/orderComment/listReviews?prodId=5', '**/comm/num/5', '中评'],
]

scenario('late content moves no button', async ({ page, waitUntilIdle }) => {
  for (const [url, late, button] of lateReplies) {
    let answer = () => {}
    const mayReply = new Promise<void>((resolve) => (answer = resolve))
    await page.route(late, async (route) => {
      await mayReply
      await route.continue()
    })
    const asked = page.waitForRequest(late)
    await page.goto(url)
    await asked
    const target = page
      .getByRole('button', { name: button })
      .or(page.getByRole('tab', { name: button }))
      .first()
    await target.waitFor()
    const before = await target.boundingBox()
    answer()
    await waitUntilIdle()
    const after = await target.boundingBox()
    assert.ok(Math.abs(after!.y - before!.y) < 3, `${url}: from ${before!.y} to ${after!.y}`)
  }
})

scenario('a long word does not widen a form', async (phone) => {
  await phone.open('/pagesA/mine/editorAddress')
  await phone.page.getByRole('textbox', { name: '详细地址' }).fill('W'.repeat(150))
  const beyond = await scroller(phone).evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)
  assert.equal(beyond, 0)
})

/** Controls at the edges of the screen, on pages with their own header or footer. */
const atTheEdges: [url: string, control: string][] = [
  ['/pages/mine/index', '主页'],
  ['/pages/productList/index?categoryId=7', '返回'],
  ['/pages/classify/index', '汽车用品'],
  ['/pagesA/takeout/index', '消息'],
  ['/pagesA/takeout/KingKongPage/index?categoryId=1&name=小吃', '返回'],
]

scenario('the notch and the home bar cover no button', async ({ page, open }) => {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setSafeAreaInsetsOverride', { insets: { top: 59, bottom: 34 } })
  for (const [url, name] of atTheEdges) {
    await open(url)
    const control = page
      .getByRole('button', { name })
      .or(page.getByText(name, { exact: true }))
      .first()
    await control.tap({ trial: true })
    const { y, height } = (await control.boundingBox())!
    assert.ok(y >= 59 && y + height <= 844 - 34, `${url}: from ${y} to ${y + height}`)
  }
})

scenario(
  'the fields of a SKU appear right below its tab',
  async ({ page, open, tap }) => {
    await open('/pagesA/takeoutSeller/myStore/addProp')
    for (const choice of ['份量', '标准份', '大份', '辣度', '不辣', '微辣', '中辣']) await tap(choice)
    const name = '标准份&中辣'
    const tab = page.getByRole('tab', { name })
    await tab.tap()
    await page.waitForTimeout(1000)
    const [bar, unit] = [await tab.boundingBox(), await page.getByRole('heading', { name }).boundingBox()]
    const gap = unit!.y - bar!.y - bar!.height
    assert.ok(gap > 0 && gap < 20, `${gap} pixels lie between them`)
  },
  { as: 'seller' },
)
