import { expect, test } from 'vitest'
import { setSearchQuery } from '@/core/searchQuery'
import { liveRooms, type LiveRoom } from '~platform/domains/live/records/liveRooms'
import { demoUser } from '~platform/domains/people/records'
import { openPage } from '~test/page'

test.each([
  ['type=0&video_id=3', '视频举报', '/live/report/', { videoId: '3' }],
  ['type=1&comment_id=4', '评论举报', '/live/report/comment', { commentId: '4' }],
  ['type=3&live_id=5', '直播举报', '/live/report/v2', { liveId: '5' }],
])('sends a report for %s, again after a refusal', async (query, title, address, subject) => {
  const screen = await openPage(`/pagesA/live/report/index?${query}`)
  await screen.see(title)
  screen.reply(address, { code: 900, msg: '系统维护中' }, { once: true })
  await screen.tap('提交反馈')
  expect(screen.toasts()).toEqual(['系统维护中'])
  await screen.tap('虚假信息')
  await screen.type('提供更多信息有助于举报被快速处理~', '和标题不符')
  screen.reply(address, { code: 200 })
  await screen.tap('提交反馈')
  expect(screen.sent.to(address).map(({ body }) => body)).toEqual([
    { ...subject, reason: 1, intro: '' },
    { ...subject, reason: 3, intro: '和标题不符' },
  ])
  expect(screen.toasts()).toContain('举报提交成功')
})

test('adds up the statistics exactly, and ignores a late reply for another day', async () => {
  const screen = await openPage('/pagesA/live/publish/liveData', {
    before({ reply }) {
      reply('/live/msg/data/v2', ({ body }) => {
        if (body.time) return { code: 200, data: { viewerArr: [0.1, '0.2'], presentUserArr: [] } }
        return { code: 200, data: { viewerCount: 41, money: null } }
      })
    },
  })
  await screen.see('今日 数据')
  expect(screen.text()).toMatch(/观看人数\s*0\.3/)
  const arrive = screen.hold('/live/msg/data/v2', { code: 200, data: { viewerCount: 52 } })
  await screen.type('日期', '2024-06-01')
  screen.reply('/live/msg/data/v2', { code: 200, data: { viewerCount: 63 } }, { once: true })
  await screen.type('日期', '2024-06-02')
  await arrive()
  expect(screen.text()).toContain('2024-06-02 数据')
  expect(screen.text()).toContain('63')

  await screen.tap('近30日')
  const ranges = screen.sent.to('/live/msg/data/v2').flatMap(({ body }) => body.time ?? [])
  expect(ranges).toEqual([7, '30'])
})

test('finds live streams by title or streamer, and opens their rooms', async () => {
  const screen = await openPage('/pagesA/live/liveRoomSearchResult/index', { before: () => setSearchQuery('living', '春茶') })
  await screen.see(/3600点赞\s*春茶开采，现场试喝\s*吴一帆/)
  expect(screen.text()).not.toContain('陪猫咪上班')
  // No goods match, and no similar ones are suggested instead.
  expect(screen.sent.last('/product/list/1/10')!.body).toEqual({ keywords: '春茶' })
  expect(screen.text()).not.toContain('相似推荐')
  await screen.tap('春茶开采，现场试喝')
  await screen.see('本场点赞')
  expect(screen.route().path).toBe('/pagesA/live/liveDetailPage/index')
})

test('lists announced live streams separately from past ones', async () => {
  const screen = await openPage('/pagesA/live/publish/appointmentList', { as: 'seller' })
  const own = screen.platform.db(liveRooms).list({ userId: demoUser.seller })
  const titles = () => screen.queryAll('.page-layer.is-top .two-lines').map(({ textContent }) => textContent)
  const titlesOf = (rooms: LiveRoom[]) => rooms.map(({ liveTitle }) => liveTitle)
  expect(titles()).toEqual(titlesOf(own.filter(({ liveStatus, canBackPlay }) => liveStatus === 3 && canBackPlay).reverse()))
  await screen.tap(titles()[0]!)
  expect(screen.toasts()).toEqual(['暂无回放'])
  await screen.tap('我的预播')
  expect(titles()).toEqual(titlesOf(own.filter(({ isAnnounced }) => isAnnounced)))
})

test.each([
  ['booking', '去短视频逛逛', '/pages/live/index', {}],
  ['liveEndData?liveId=8', '聊天记录', '/pagesA/live/publish/chatDetail', { liveId: '8' }],
  ['liveEndData?liveId=8', '礼物汇总', '/pagesA/live/publish/summary', {}],
  ['liveEndData?liveId=8', '直播数据', '/pagesA/live/publish/liveData', {}],
])('%s: "%s" leads to %s', async (page, button, path, query) => {
  const screen = await openPage(`/pagesA/live/publish/${page}`, { as: 'seller' })
  await screen.tap(button)
  expect(screen.route()).toEqual({ path, query })
})

test('marking messages as read resets the unread count', async () => {
  const screen = await openPage('/pagesA/live/message/index')
  await screen.see(/消息（[1-9]\d*）/)
  await screen.tap('全部已读')
  await screen.see('消息（0）')
})

test.each([
  [
    'publish/commodity/index?ids=5',
    ['/product/comm/*', '/product/showcase/detail/5'],
    [/8好评/, /评价\(8\)/, /佣金率\s*8%/],
    /好评|评价\(|佣金率/,
  ],
  ['shortVideoDetailPage/index?ids=5', ['/product/16'], [/7号室内外篮球/], /篮球/],
])('%s shows no made-up values for failed requests, and one tap repeats them all', async (page, failing, wanted, madeUp) => {
  const screen = await openPage(`/pagesA/live/${page}`, {
    before: ({ fail }) => failing.forEach((address) => fail(address, { once: true })),
  })
  expect(screen.text()).not.toMatch(madeUp)
  await screen.tap(screen.queryAll('button').find(({ textContent }) => textContent!.includes('点击重试'))!)
  for (const text of wanted) expect(screen.text()).toMatch(text)
  expect(screen.text()).not.toContain('重试')
  expect(failing.map((address) => screen.sent.to(address).length)).toEqual(failing.map(() => 2))
})

test('a video does not show goods that have been taken down', async () => {
  const screen = await openPage('/pagesA/live/shortVideoDetailPage/index?ids=5', {
    before: ({ reply }) => reply('/product/16', { code: 500, msg: '商品已下架' }),
  })
  expect(screen.text()).not.toMatch(/篮球|重试/)
})
