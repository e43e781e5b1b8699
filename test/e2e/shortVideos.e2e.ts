import assert from 'node:assert/strict'
import type { CDPSession, Page } from 'playwright-core'
import { scenario, type Phone } from './scenario'

const top = '.page-layer.is-top'

/** Swipes up or down and lets go at once. The timestamps are one frame apart, however busy the machine is. */
async function swipe(touch: CDPSession, step: 1 | -1 = 1, length = 180) {
  let timestamp = Date.now() / 1000
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...offsets: number[]) =>
    touch.send('Input.dispatchTouchEvent', {
      type,
      timestamp: (timestamp += 0.016),
      touchPoints: offsets.map((offset) => ({ x: 150, y: 420 - step * offset })),
    })
  await send('touchStart', 0)
  for (const part of [0.2, 0.5, 1]) await send('touchMove', length * part)
  await send('touchEnd')
}

const playing = (page: Page) =>
  page.evaluate(() => [...document.querySelectorAll('video')].filter((video) => !video.paused).map((video) => !!video.closest('[inert]')))
/** Waits until the shown video plays, and checks that it is the only one. */
async function expectOnlyShownPlaying(page: Page) {
  await page.waitForFunction(() => document.querySelector<HTMLVideoElement>('.is-top [data-video]:not([inert]) video')?.paused === false)
  assert.deepEqual(await playing(page), [false])
}
const shownVideo = (page: Page) => page.locator(`${top} [data-video]:not([inert])`).getAttribute('data-video')

async function openFeed({ page, open }: Phone, address = '/pages/live/index') {
  await open(address)
  await page.locator(`${top} [data-video]`).first().waitFor()
  return page.context().newCDPSession(page)
}

scenario('swipes through 200 short videos', async (phone) => {
  const { page } = phone
  const touch = await openFeed(phone)
  const measure = async () => {
    await touch.send('HeapProfiler.collectGarbage')
    const { metrics } = await touch.send('Performance.getMetrics')
    const read = (wanted: string) => metrics.find(({ name }) => name === wanted)!.value
    return { heap: read('JSHeapUsedSize') / 2 ** 20, nodes: read('Nodes') }
  }
  await touch.send('Performance.enable')
  let before = await measure()
  for (let count = 1; count <= 200; count++) {
    await swipe(touch)
    await page.waitForTimeout(100)
    if (count === 20) before = await measure()
    if (count % 20) continue
    await expectOnlyShownPlaying(page)
    const next = page.locator(`${top} [data-video]`).last()
    assert.ok(
      await next.locator('video').evaluate(async (video: HTMLVideoElement) => {
        for (let wait = 0; wait < 40 && video.readyState < 2; wait++) await new Promise((resolve) => setTimeout(resolve, 50))
        return video.readyState >= 2
      }),
      'the next video is loaded',
    )
  }
  const after = await measure()
  assert.equal(await page.locator('video').count(), 3)
  assert.ok(after.heap - before.heap < 3, `${before.heap} MB became ${after.heap} MB`)
  assert.ok(after.nodes - before.nodes < 500, `${before.nodes} nodes became ${after.nodes}`)
})

scenario('a short video pauses while it is out of sight', async (phone) => {
  const { page } = phone
  const touch = await openFeed(phone)
  await expectOnlyShownPlaying(page)
  const isMuted = () => page.locator(`${top} [data-video]:not([inert]) video`).evaluate((video: HTMLVideoElement) => video.muted)
  assert.equal(await isMuted(), true)
  await page.touchscreen.tap(150, 300)
  await page.waitForTimeout(500)
  assert.equal(await isMuted(), false, 'the first tap turns on the sound')
  await expectOnlyShownPlaying(page)
  await page.touchscreen.tap(150, 300)
  await page.waitForTimeout(500)
  assert.deepEqual(await playing(page), [], 'the second tap pauses the video')

  await swipe(touch)
  await expectOnlyShownPlaying(page)
  const hide = (hidden: boolean) =>
    page.evaluate((isHidden) => {
      Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, hidden)
  await hide(true)
  await page.waitForTimeout(100)
  assert.deepEqual(await playing(page), [])
  await hide(false)
  await expectOnlyShownPlaying(page)

  await page.getByRole('button', { name: '关于我' }).tap()
  await page.locator('.tile').first().waitFor()
  assert.deepEqual(await playing(page), [])
  await page.waitForTimeout(500)
  await page.locator('.tile').first().tap()
  await page.waitForURL(/shortVideoDetailPage/)
  await expectOnlyShownPlaying(page)
  await page.goBack()
  await page.waitForTimeout(300)
  assert.deepEqual(await playing(page), [])
  await page.goBack()
  await expectOnlyShownPlaying(page)
})

scenario('the video feed follows the finger', async (phone) => {
  const { page } = phone
  const touch = await openFeed(phone, '/pagesA/live/shortVideoDetailPage/index?ids=7')
  assert.equal(await shownVideo(page), '7')
  /** Waits until the shown page is this many pixels below its normal position. */
  const waitForOffset = (y: number) =>
    page.waitForFunction(
      (wanted) => Math.round(document.querySelector('.is-top [data-video]:not([inert])')!.getBoundingClientRect().y) === wanted,
      y,
    )
  const expectSettled = async (isFirst: boolean) => {
    await page.waitForTimeout(100)
    await waitForOffset(0)
    assert.equal((await shownVideo(page)) === '7', isFirst)
  }

  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 150, y: 500 }] })
  for (const y of [480, 440, 400]) {
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x: 150, y }] })
    await waitForOffset(y - 500)
  }
  await page.waitForTimeout(150)
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await expectSettled(true)
  await swipe(touch)
  await expectSettled(false)
  await swipe(touch, -1)
  await expectSettled(true)
  // There is nothing before the first page.
  await swipe(touch, -1)
  await expectSettled(true)
})

scenario('chooses a video category right after a swipe', async (phone) => {
  const { page } = phone
  const touch = await openFeed(phone)
  await page.getByRole('button', { name: '视频', exact: true }).tap()
  const classes = page.locator(`${top} .classes button`)
  await classes.nth(2).waitFor()
  await swipe(touch)
  await page.waitForTimeout(400)
  await classes.nth(2).tap()
  await page.locator(`${top} .classes button:nth-child(3)[aria-current]`).waitFor()
})

scenario('likes, comments on and shares a short video', async (phone) => {
  const { page } = phone
  const url = '/pagesA/live/shortVideoDetailPage/index?ids=1'
  const button = (name: string) => page.locator(`${top} [data-video]:not([inert])`).getByRole('button', { name })
  await phone.open(url)
  await button('点赞').tap()
  await button('评论').tap()
  const postComment = async (hint: string, text: string) => {
    await phone.type(hint, text)
    await phone.tap('发送')
    await phone.see(text)
  }
  await phone.tap('善语结善缘，恶言伤人心')
  await postComment('善语结善缘，恶言伤人心', '周六照着做')
  await phone.tap('周六照着做')
  await postComment('@ 陈默', '真的很香')
  await page.goBack()

  await button('分享').tap()
  await phone.tap('分享二维码')
  await phone.see('保存二维码')
  await page.goBack()
  await page.locator(`${top} .goods`).tap()
  await phone.tap('立即抢购')
  await page.waitForURL(/\/pages\/commodity\/index\?.*shortVideoUserId=1/)

  await phone.open(url)
  assert.equal(await button('点赞').getAttribute('aria-pressed'), 'true')
  await button('评论').tap()
  await phone.see('周六照着做')
  await page.getByText('展开1条回复').first().tap()
  await phone.see('真的很香')
})
