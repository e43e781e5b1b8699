import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { openPhone, scenario, type Phone } from './scenario'
import { sendRequest, pickFile, top } from './steps'

/** The main colour of a live picture, as a viewer sees it: red, green, blue. */
const colourOf = (page: Page) =>
  page.evaluate(() => {
    const video = document.querySelector<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')
    const context = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d')!
    if (!video?.videoWidth) return undefined
    // A corner where the browser's test picture does not move.
    context.drawImage(video, 0, 0, video.videoWidth / 12, video.videoHeight / 12, 0, 0, 1, 1)
    return [...context.getImageData(0, 0, 1, 1).data].slice(0, 3)
  })

/** How each filter changes the camera's dark green. */
const filters = {
  蓝调: ([, , blue]: number[]) => blue! > 30,
  映红: ([red, , blue]: number[]) => red! > 25 && blue! < 30,
}

const LIVE_DELAY_MS = 2500

/** The streamer chooses a filter, which the viewers must see within `LIVE_DELAY_MS`. */
async function expectFilterVisible(streamer: Page, filter: keyof typeof filters, viewers: Page[]) {
  await streamer.getByRole('button', { name: filter, exact: true }).tap()
  const startedAt = Date.now()
  for (const viewer of viewers) {
    let colour: number[] | undefined
    while (!colour || !filters[filter](colour)) {
      assert.ok(Date.now() - startedAt < LIVE_DELAY_MS, `${filter} was not seen in time, but ${String(colour)}`)
      await viewer.waitForTimeout(50)
      colour = await colourOf(viewer)
    }
  }
}

/** Collects all connections of a page, for messages and for pictures. The two functions below use them. */
const trackConnections = (page: Page) =>
  page.addInitScript(() => {
    const NativeWebSocket = WebSocket
    const connections = new Set<WebSocket>()
    Object.assign(window, {
      WebSocket: class extends NativeWebSocket {
        constructor(...args: ConstructorParameters<typeof WebSocket>) {
          super(...args)
          connections.add(this)
        }
      },
      cutLines: () => connections.forEach((line) => line.close()),
      changeNetwork() {
        for (const line of connections) line.send = () => {}
        const { connection } = navigator as unknown as { connection: EventTarget }
        Object.defineProperty(connection, 'type', { value: 'cellular' })
        connection.dispatchEvent(new Event('change'))
      },
    })
  })
/** The connections are restored automatically. */
const closeConnections = (page: Page) => page.evaluate(() => (window as unknown as { cutLines(): void }).cutLines())
/** The Wi-Fi loses the internet, and the phone switches to mobile data: the connections stay open, but nothing gets through. */
const changeNetwork = (page: Page) => page.evaluate(() => (window as unknown as { changeNetwork(): void }).changeNetwork())

/** Android takes the camera away while another app is in front. The viewers still hear the streamer. */
async function coverApp(streamer: Page, viewer: Page) {
  const cover = (isCovered: boolean) => streamer.evaluate((value) => Object.assign(window, { isCovered: value }) && undefined, isCovered)
  const playedTime = () =>
    viewer.evaluate(() => document.querySelector<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')!.currentTime)
  await cover(true)
  const before = await playedTime()
  await viewer.waitForTimeout(8000)
  assert.ok((await playedTime()) - before > 6, 'the live stream continues')
  await cover(false)
}
const controlCamera = (page: Page) =>
  page.addInitScript(() => {
    const { read } = ReadableStreamDefaultReader.prototype
    ReadableStreamDefaultReader.prototype.read = async function () {
      const result = await read.call(this)
      while (result.value instanceof VideoFrame && 'isCovered' in window && window.isCovered)
        await new Promise((resolve) => setTimeout(resolve, 100))
      return result
    }
  })

const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true })

async function goLive(streamer: Phone) {
  const { page } = streamer
  await streamer.open('/pagesA/live/publish/publish')
  await streamer.tap('开直播')
  await button(page, '商品').tap()
  await streamer.waitUntilIdle()
  await button(page, '加小黄车').first().tap()
  await streamer.see('添加成功')
  await page.goBack()
  await pickFile(streamer, button(page, '上传封面'))
  await streamer.tap('选择直播类型')
  await streamer.tap('好物')
  await streamer.tap('请输入直播标题')
  await streamer.type('请输入标题', '周末好物')
  await streamer.tap('确定')
  await button(page, '开始视频直播').tap()
  await streamer.see('直播中 00:00:0')
  const { data } = await sendRequest<{ data: { id: number } }>(streamer, '/live/getMyLiveRoom', {})
  return data.id
}

async function openRoom(viewer: Phone, liveId: number) {
  await viewer.open(`/pagesA/live/liveDetailPage/index?ids=${liveId}`)
  await viewer.page.waitForFunction(
    () => document.querySelector<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')?.videoWidth === 540,
  )
}

async function openFilters({ page, tap }: Phone) {
  await button(page, '更多').tap()
  await tap('美化设置')
  await tap('滤镜')
}
/** Closes the panel, and the one below it. */
async function closeSheets(page: Page) {
  for (let count = 0; count < 2; count++) {
    await page.goBack()
    await page.waitForTimeout(300)
  }
}

async function exchangeMessages(viewer: Phone, streamer: Phone) {
  for (const [phone, words] of [
    [viewer, '有小一号的吗？'],
    [streamer, '有的，都在小黄车里'],
  ] as const) {
    await phone.tap('说点什么')
    await phone.type('请输入内容', words)
    await phone.tap('发送')
  }
  for (const { see } of [viewer, streamer]) {
    await see('陈默：有小一号的吗？')
    await see('林夏：有的，都在小黄车里')
  }
}

async function sendGift(viewer: Phone, streamer: Phone) {
  const { page } = viewer
  await button(page, '送礼物').tap()
  await viewer.see('余额：50')
  await page.waitForTimeout(700)
  // A double tap selects a gift. It must not also buy it, although "赠送" has appeared under the finger.
  const { x, y, width, height } = (await page.locator('.gift', { hasText: '玫瑰' }).boundingBox())!
  for (let taps = 0; taps < 2; taps++) await page.touchscreen.tap(x + width / 2, y + height - 8)
  await page.waitForTimeout(700)
  await viewer.tap('赠送')
  await streamer.see('陈默 送出 玫瑰')
  await viewer.see('余额：49')
  await page.goBack()
}

async function buy(viewer: Phone, streamer: Phone) {
  const { page } = viewer
  await button(streamer.page, '商品').tap()
  await streamer.tap('置顶')
  await streamer.tap('完成')
  await page.getByRole('button', { name: /^正在讲解的商品/ }).tap()
  await viewer.waitUntilIdle()
  await page.getByRole('button', { name: '购买', exact: true }).tap()
  await viewer.see('已选：')
  await page.getByText('确定', { exact: true }).filter({ visible: true }).last().tap()
  await viewer.tap('提交订单')
  await viewer.tap('可用余额')
  await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
  await viewer.see('支付成功')
  await streamer.see('陈默 下单了')
  // Goes back until the room is shown.
  while (!page.url().includes('liveDetailPage')) {
    await page.goBack()
    await page.waitForTimeout(300)
  }
}

async function joinAsGuest(guest: Phone, streamer: Phone, viewer: Phone) {
  await button(guest.page, '连麦').tap()
  await guest.tap('申请连麦')
  await streamer.tap('申请连麦')
  await streamer.tap('接受')
  await guest.see('您已加入连麦')
  await streamer.page.goBack()
  for (const { page } of [streamer, viewer])
    await page.waitForFunction(() =>
      [...document.querySelectorAll<HTMLVideoElement>('.is-top .seats video')].some((video) => video.videoWidth),
    )
}

/** Unplugging headphones makes the phone pause the video. It must stay paused until the user continues it. */
async function pullHeadphonesOut({ page }: Phone, selector: string, resume: () => Promise<void>) {
  const video = page.locator(selector).first()
  await video.evaluate((element: HTMLVideoElement) => element.pause())
  await page.waitForTimeout(2000)
  assert.equal(await video.evaluate((element: HTMLVideoElement) => element.paused), true)
  await resume()
  await page.waitForFunction((selector) => {
    const { paused, currentTime } = document.querySelector<HTMLVideoElement>(selector)!
    return !paused && currentTime > 0
  }, selector)
}

async function checkRecords(streamer: Phone, liveId: number) {
  const { now } = (await sendRequest<{ data: { now: Record<string, unknown> } }>(streamer, '/live/msg/data', { liveId })).data
  const { viewerCount, thumbCount, presentUserCount, productClickCount, orderCount } = now
  assert.deepEqual([viewerCount, thumbCount, presentUserCount, productClickCount, orderCount], [2, 2, 1, 1, 1])

  const period = { start: '2020-01-01', end: '2099-12-31' }
  const { rows } = await sendRequest<{ rows: Record<string, unknown>[] }>(streamer, '/live/present/receive/1/1', period)
  assert.deepEqual([rows[0]!.sendUserName, rows[0]!.giftName, rows[0]!.giftNum], ['陈默', '玫瑰', 1])

  const chat = await sendRequest<{ data: { nickName: string; content: string }[] }>(streamer, `/live/msg/${liveId}/1/9`)
  assert.deepEqual(
    chat.data.map(({ nickName, content }) => `${nickName}：${content}`),
    ['陈默：有小一号的吗？', '林夏：有的，都在小黄车里'],
  )
}

scenario(
  'a live stream with a buyer and a guest',
  async (streamer) => {
    const { page } = streamer
    await trackConnections(page)
    await controlCamera(page)
    const liveId = await goLive(streamer)
    const [browser, address] = [page.context().browser()!, new URL(page.url()).origin]
    const buyer = await openPhone(browser, address, { as: 'buyer' })
    const guest = await openPhone(browser, address, { as: 'new' })
    try {
      await trackConnections(buyer.phone.page)
      await openRoom(buyer.phone, liveId)
      await openFilters(streamer)
      await expectFilterVisible(page, '蓝调', [buyer.phone.page])
      await coverApp(page, buyer.phone.page)
      // A viewer who joins late sees the current picture.
      await openRoom(guest.phone, liveId)
      await expectFilterVisible(page, '映红', [buyer.phone.page, guest.phone.page])
      await closeConnections(page)
      await closeConnections(buyer.phone.page)
      await page.waitForTimeout(4000)
      await expectFilterVisible(page, '蓝调', [buyer.phone.page, guest.phone.page])
      await changeNetwork(page)
      await page.waitForTimeout(4000)
      await expectFilterVisible(page, '映红', [buyer.phone.page, guest.phone.page])
      await closeSheets(page)

      await exchangeMessages(buyer.phone, streamer)
      await sendGift(buyer.phone, streamer)
      await buy(buyer.phone, streamer)
      await joinAsGuest(guest.phone, streamer, buyer.phone)
      await pullHeadphonesOut(streamer, '.is-top .seats video', () => streamer.tap('播放连麦'))
      await pullHeadphonesOut(buyer.phone, '.is-top [data-room]:not([inert]) .film video', () => buyer.phone.page.touchscreen.tap(150, 300))

      await button(page, '结束直播').tap()
      await page.getByRole('dialog').getByRole('button', { name: '结束直播', exact: true }).tap()
      await Promise.all([buyer, guest].map(({ phone }) => phone.see('林夏 直播已关闭')))
      await page.waitForURL(`**/pagesA/live/publish/liveEndData?liveId=${liveId}`)
      await streamer.see('直播已结束')
      await checkRecords(streamer, liveId)
    } finally {
      await buyer.close()
      await guest.close()
    }
    for (const error of [...buyer.errors, ...guest.errors]) throw error
  },
  { as: 'seller' },
)
