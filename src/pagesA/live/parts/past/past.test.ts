import { expect, test } from 'vitest'
import type { ReceivedGift } from '@/api/liveGifts'
import { formatDate } from '@/core/dates'
import { createPlatform } from '~platform/index'
import { formatTime } from '~platform/times'
import { liveRooms } from '~platform/domains/live/records/liveRooms'
import { givenGifts } from '~platform/domains/live/records/roomActivity'
import { demoUser } from '~platform/domains/people/records'
import { openPage } from '~test/page'
import { readStreamTimes } from './figures'
import { withDay } from './giftPeriod'

const DAY = 24 * 3600_000
const daysAgo = (count: number) => formatDate(Date.now() - count * DAY)

test('a gift appears in the records of giver and receiver, with its value', async () => {
  const platform = createPlatform()
  platform.db(givenGifts).removeAll(() => true)
  const give = (giftId: number, number: number, days: number) =>
    platform.db(givenGifts).add({
      liveId: 14,
      giftId,
      number,
      giverId: demoUser.buyer,
      receiverId: demoUser.seller,
      isShown: true,
      createdAt: Date.now() - days * DAY,
    })
  give(2, 3, 1)
  give(1, 1, 2)
  give(5, 1, 20)

  let screen = await openPage('/pagesA/live/publish/summaryHistory', { platform })
  expect(screen.text()).toMatch(/皇冠\s*3/)
  expect(screen.text()).toMatch(/礼物总价值¥\s*30\.7/)
  expect(screen.text()).toMatch(/给主播送3个皇冠\s*林夏\s*[-\d:\s]+¥29\.7/)
  expect(screen.text()).not.toContain('城堡')

  screen = await openPage('/pagesA/live/publish/summary', { as: 'seller', platform })
  expect(screen.text()).toMatch(/收到礼物总价值¥\s*30\.7/)
  expect(screen.text()).toMatch(/陈默\s*[-\d:\s]+皇冠 x3/)
})

const gifts = (count: number, name: string) =>
  Array.from({ length: count }, (_, id): ReceivedGift => ({
    id: `${name}${id}`,
    giftName: name,
    giftNum: 1,
    giftPrice: 1,
    createTime: '',
    sendUserName: '',
    senderUserImg: '',
  }))

test('changing the dates drops replies for the earlier ones, and a failed page can be retried', async () => {
  const records = '/live/present/receive/*/20'
  const screen = await openPage('/pagesA/live/publish/summary', {
    as: 'seller',
    before: ({ reply }) => reply(records, { code: 200, rows: gifts(20, '玫瑰') }),
  })
  expect(screen.sent.last('/live/present/receive/data')!.body).toEqual({ start: daysAgo(7), end: daysAgo(0) })
  expect(screen.sent.last(records)).toMatchObject({ path: '/live/present/receive/1/20', body: { start: daysAgo(7), end: daysAgo(0) } })

  screen.reply(records, { code: 500, msg: '系统繁忙' })
  await screen.scrollToEnd()
  screen.reply(records, { code: 200, rows: gifts(3, '皇冠') })
  await screen.tap('加载失败，点击重试')
  expect(screen.sent.to(records).map(({ path }) => path.split('/')[4])).toEqual(['1', '2', '2'])
  expect(screen.text()).toContain('没有更多了')

  const arrive = screen.hold(records, { code: 200, rows: gifts(1, '火箭') })
  await screen.type('起始时间', '2024-03-01')
  screen.reply(records, { code: 200, rows: gifts(1, '城堡') })
  await screen.type('结束时间', '2024-02-20')
  await arrive()
  for (const address of [records, '/live/present/receive/data'])
    expect(screen.sent.last(address)!.body).toEqual({ start: '2024-02-20', end: '2024-02-20' })
  expect(screen.text()).toContain('城堡 x1')
  expect(screen.text()).not.toMatch(/火箭 x|皇冠 x|玫瑰 x/)
})

test('moves the other date along when the two would be in the wrong order', () => {
  const march = { start: '2024-03-01', end: '2024-03-08' }
  expect(withDay(march, 'start', '2024-03-05')).toEqual({ start: '2024-03-05', end: '2024-03-08' })
  expect(withDay(march, 'start', '2024-04-01')).toEqual({ start: '2024-04-01', end: '2024-04-01' })
  expect(withDay(march, 'end', '2024-02-01')).toEqual({ start: '2024-02-01', end: '2024-02-01' })
})

test('lists the live streams of a week, a month and all time, and opens their chat', async () => {
  const screen = await openPage('/pagesA/live/publish/chatHistory', { as: 'seller' })
  const lives = '/live/getMyLive/*/10'
  await screen.tap('近30日')
  await screen.tap('总计')
  await screen.tap('近7日')
  expect(screen.sent.to(lives).map(({ body }) => body)).toEqual([{ time: 7 }, { time: 30 }, {}])

  // Each list keeps its scroll position.
  const scroller = screen.query('.is-top .page-scroller')!
  scroller.scrollTop = 60
  await screen.tap('近30日')
  const elsewhere = scroller.scrollTop
  await screen.tap('近7日')
  expect([elsewhere, scroller.scrollTop]).toEqual([0, 60])

  const { id, liveTitle, startsAt } = screen.platform.db(liveRooms).list({ userId: demoUser.seller, liveStatus: 3 }).at(-1)!
  expect(screen.text()).toMatch(new RegExp(`${liveTitle}\\s*${formatTime(startsAt)}`))
  await screen.tap(liveTitle)
  expect(screen.route()).toEqual({ path: '/pagesA/live/publish/chatDetail', query: { liveId: String(id) } })
  expect(screen.text()).toMatch(/何以宁\s*\d{4}-\d\d-\d\d \d\d:\d\d/)
  await screen.tap('我发言的')
  expect(screen.text()).toContain('欢迎新来的朋友！')
  expect(screen.text()).not.toContain('何以宁')
})

test('shows the figures of the live stream that has ended, and those of the day', async () => {
  const now = {
    ...{ viewerCount: 11, viewerFansCount: 12, fansIncrement: 13, presentUserCount: 14, thumbUserCount: 15 },
    ...{ thumbCount: 16, productClickCount: 17, orderCount: 18 },
  }
  const today = { viewerCount: 21, fansIncrement: 22, hours: 125, presentUserCount: 24, thumbCount: 25, orderCount: 26 }
  const live = { startTime: '2024-06-14T23:35:00', endTime: '2024-06-15T00:05:30', pauseTime: 3 }
  const screen = await openPage('/pagesA/live/publish/liveEndData?liveId=8', {
    before: ({ fail }) => fail('/live/msg/data'),
  })
  await screen.see('共0分钟｜暂停0分钟')
  screen.reply('/live/msg/data', { code: 200, data: { now, today, live } })
  await screen.tap('加载失败，点击重试')
  expect(screen.sent.last('/live/msg/data')!.body).toEqual({ liveId: '8' })
  expect(screen.text()).toContain('06-14 23:35 - 06-15 00:05 共31分钟｜暂停3分钟')
  const figures = screen.queryAll('dl > div').map((figure) => [...figure.children].map(({ textContent }) => textContent).join(' '))
  expect(figures).toEqual([
    ...[
      '观看人数 11',
      '观看粉丝 12',
      '粉丝净增 13',
      '送礼人数 14',
      '点赞人数 15',
      '点赞次数 16',
      '商品点击数 17',
      '下单数 18',
      '预计销售额 ',
    ],
    ...['观看人数 21', '粉丝净增 22', '直播总时长 125min', '送礼总人数 24', '点赞总次数 25', '下单数 26'],
  ])
})

test("returns zeros for times that can't be read", () => {
  expect(readStreamTimes({ startTime: 'soon', endTime: '2024-06-14T06:05:29', pauseTime: 3 })).toEqual({
    start: '0',
    end: '0',
    minutes: 0,
    paused: 0,
  })
})
