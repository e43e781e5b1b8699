import assert from 'node:assert/strict'
import type { Locator } from 'playwright-core'
import { byText } from './browser'
import { scenario, type Phone } from './scenario'

/** Returns a function that always touches the same place, whatever has appeared there. */
async function fingerOn({ page }: Phone, place: Locator) {
  const { x, y, width, height } = (await place.boundingBox())!
  const touch = await page.context().newCDPSession(page)
  return async (ms = 50) => {
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + width / 2, y: y + height / 2 }] })
    await page.waitForTimeout(ms)
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
}

async function goToCheckout(phone: Phone) {
  const { page } = phone
  await phone.open('/pages/commodity/index?ids=3')
  await page.getByRole('button', { name: '购买', exact: true }).tap()
  await phone.see('已选：')
  await byText(page, '确定').tap()
  await phone.see('提交订单')
  await phone.waitUntilIdle()
}

scenario('impatient taps on "提交订单" pay nothing', async (phone) => {
  const { page } = phone
  await goToCheckout(phone)
  const tap = await fingerOn(phone, byText(page, '提交订单'))
  const payApp = page.getByText('微信支付 · ')
  for (let taps = 0; taps < 4; taps++) {
    await tap()
    await page.waitForTimeout(450)
  }
  await phone.see('支付')
  assert.equal(await payApp.count(), 0)
  await page.waitForTimeout(300)
  await tap()
  await payApp.waitFor()
})

scenario(
  'letting go after a long press deletes no video',
  async (phone) => {
    const { page } = phone
    await phone.open('/pages/live/index')
    await page.getByRole('button', { name: '关于我' }).tap()
    const works = page.locator('.works button')
    await works.first().waitFor()
    await phone.waitUntilIdle()
    const count = await works.count()
    const work = (await works.first().boundingBox())!
    const press = await fingerOn(phone, works.first())
    await press(1000)
    await phone.waitUntilIdle()
    const remove = (await page.getByRole('button', { name: '删除' }).boundingBox())!
    const below = work.y + work.height / 2 - remove.y
    assert.ok(below > 0 && below < remove.height, 'the finger does not lie on "删除"')
    assert.equal(await works.count(), count)
  },
  // So low that the menu appears under the finger.
  { size: { width: 390, height: 588 } },
)

scenario('the payment sheet ignores a hasty second tap', async (phone) => {
  const { page } = phone
  await goToCheckout(phone)

  /** Taps beside the sheet as soon as it appears, and measures how long its button can't be reached. */
  const reached = page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        let cameAt = 0
        const look = () => {
          const button = [...document.querySelectorAll('.van-popup button')].find(
            (one) => one.textContent?.trim() === '支付' && one.checkVisibility(),
          )
          if (button && !cameAt) {
            cameAt = performance.now()
            for (const mask of document.querySelectorAll('.van-overlay'))
              mask.dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true, cancelable: true }))
          }
          const { left = 0, top = 0, width = 0, height = 0 } = button?.getBoundingClientRect() ?? {}
          if (button?.contains(document.elementFromPoint(left + width / 2, top + height / 2))) resolve(performance.now() - cameAt)
          else requestAnimationFrame(look)
        }
        look()
      }),
  )
  await byText(page, '提交订单').tap()
  const ms = await reached
  assert.ok(ms > 300 && ms < 1000, `reached after ${ms} ms`)
})

scenario('a slow page shows its header and the back button at once', async (phone) => {
  const { page } = phone
  let send = () => {}
  const isSent = new Promise<void>((resolve) => (send = resolve))
  // Blocked from the start, because the app preloads the pages that are likely to be opened next.
  await page.route(/\/assets\/(agent|orderList)-.*\.js/, async (route) => {
    await isSent
    await route.continue()
  })
  await page.goto('/pages/mine/index')
  await phone.see('全部订单')
  const orders = page.locator('[data-route="pagesA/orderList/index"]')
  const back = orders.getByRole('button', { name: '返回' })
  const loading = page.locator('.is-top').getByRole('status', { name: '加载中' })
  const tabs = page.locator('.is-top .tab-bar')
  await tabs.getByText('产品代理').tap()
  await loading.waitFor()
  await tabs.getByText('我的').tap()

  await byText(page, '全部订单').tap()
  await orders.getByText('订单列表').waitFor()
  await loading.waitFor()
  await back.tap()
  await orders.waitFor({ state: 'detached' })
  assert.equal(phone.address(), '/pages/mine/index')

  await byText(page, '全部订单').tap()
  await page.waitForTimeout(500)
  const top = (await back.boundingBox())?.y
  send()
  await phone.see('退款/售后')
  assert.equal((await back.boundingBox())?.y, top)
})

const text = `
  <div class="page-layer is-top van-overlay" style="position: fixed; inset: 0; z-index: 9999; background: red">A</div>
  <div style="transform: translateY(-100vh) scale(9); width: 100vw; height: 100vh">B</div>
  <img src="/static/logo.png" usemap="#ways" width="200" height="200" style="position: absolute; top: 0">
  <map name="ways"><area shape="rect" coords="0,0,200,200" href="/pages/commodity/index?ids=5"></map>
  <p onclick="throw 1">C</p><svg><a href="javascript:alert(1)">D</a></svg>`

scenario("HTML from the server can't cover buttons or leave the app", async (phone) => {
  const { page } = phone
  await page.route('**/protocolArticle/**', (route) => route.fulfill({ json: { code: 200, data: { content: text } } }))
  await phone.open('/pages/mine/index')
  await phone.open('/pages/agreement/index?title=协议&url=x')
  await page.evaluate(() => Object.assign(window, { isSameApp: true }))
  // An `area` has no box of its own to tap.
  await page.locator('area').evaluate((area: HTMLElement) => area.click())
  await phone.waitUntilIdle()
  assert.equal(phone.address(), '/pages/commodity/index?ids=5')
  assert.ok(await page.evaluate(() => 'isSameApp' in window))
  await page.goBack()
  await page.locator('[data-route="pages/agreement/index"]').getByRole('button', { name: '返回' }).tap()
  await page.waitForURL('**/pages/index/index')
})

const site = `
  <p></p><form action="/sent"><input name="company"><button>查询</button></form><a target="_top" href="/elsewhere">离开</a>
  <script>localStorage.visits = 1; document.querySelector('p').textContent = '第' + localStorage.visits + '次访问'</script>`

scenario("a website in a frame can't replace the app", async (phone) => {
  const { page } = phone
  // On another port of the same host: in a private window, the browser gives other sites no storage.
  await page.route('http://127.0.0.1:4567/**', (route) =>
    route.fulfill({ contentType: 'text/html; charset=utf-8', body: route.request().url().includes('/sent') ? '已收到' : site }),
  )
  const address = `/pagesA/web_view/h5?type=4&url=${encodeURIComponent('http://127.0.0.1:4567/1')}`
  await phone.open(address)
  const frame = page.frameLocator('iframe')
  await frame.getByText('第1次访问').waitFor()
  await frame.getByText('离开').tap()
  await phone.waitUntilIdle()
  assert.equal(new URL(page.url()).pathname, '/pagesA/web_view/h5')
  await frame.getByText('查询').tap()
  await frame.getByText('已收到').waitFor()
})

scenario('sends text that is still being composed', async (phone) => {
  const { page } = phone
  const method = await page.context().newCDPSession(page)
  const compose = (text: string) => method.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  async function pressEnter(windowsVirtualKeyCode: number) {
    const key = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode }
    await method.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...key })
    if (windowsVirtualKeyCode === 13) await method.send('Input.dispatchKeyEvent', { type: 'char', text: '\r', ...key })
    await method.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key })
  }

  await phone.open('/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=2&name=林夏的生活馆')
  const message = page.getByLabel('请输入内容')
  await message.tap()
  await compose('在吗')
  await phone.tap('发送')
  await page.locator('.chat-row').getByText('在吗', { exact: true }).waitFor()
  await compose('ni')
  assert.equal(await message.inputValue(), 'ni')

  await phone.open('/pagesA/mine/editorPage/introduction?name=userName')
  await page.getByLabel('请输入名字').tap()
  await compose('陈小默')
  await pressEnter(229)
  await page.waitForTimeout(300)
  assert.match(phone.address(), /introduction/)
  // Android keyboards send Enter while the word is still being composed.
  await pressEnter(13)
  await page.waitForURL(/myEditor/)
  await phone.see('陈小默')

  await phone.open('/pagesA/mine/editorAddress')
  await page.getByLabel('收件人').tap()
  await compose('Anna')
  await pressEnter(13)
  assert.equal(await page.evaluate(() => document.activeElement?.getAttribute('aria-label')), '手机号')
})

scenario('an ID can be pasted as profiles show it', async (phone) => {
  await phone.open('/pagesA/mine/editorPage/introduction?name=inviterId')
  const id = phone.page.getByLabel('请输入推荐人ID')
  await id.tap()
  await phone.page.keyboard.insertText('ID号：OR100002')
  assert.equal(await id.inputValue(), '100002')
})

scenario('animations stop while nobody sees them', async (phone) => {
  const { page } = phone
  await phone.open('/pages/index/index')
  // Such as the spinner below the list, which only turns when the user comes near.
  const isEndless = ({ effect, playState }: Animation) => playState === 'running' && effect!.getTiming().iterations === Infinity
  await page.waitForFunction(`!document.getAnimations().some(${isEndless})`)
  const scrollTo = (top: number) => page.locator('.is-top .page-scroller').evaluate((element, to) => void (element.scrollTop = to), top)
  const place = () => page.locator('.carousel .track').evaluate(({ scrollLeft }) => scrollLeft)
  await scrollTo(1200)
  await phone.waitUntilIdle()
  await page.waitForTimeout(500)
  const before = await place()
  await page.waitForTimeout(4500)
  assert.equal(await place(), before)
  await scrollTo(0)
  await page.waitForFunction((left) => document.querySelector('.carousel .track')!.scrollLeft !== left, before)
})
