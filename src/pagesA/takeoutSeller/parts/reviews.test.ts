import { expect, test } from 'vitest'
import { demoUser } from '~platform/domains/people/records'
import { takeoutReviews } from '~platform/domains/takeout/records/reviews'
import { createPlatform } from '~platform/index'
import { openPage } from '~test/page'

const COMMENTS = '/wmstore/takeout/comm'

test('replies once to a review, and once to its follow-up', async () => {
  const screen = await openPage('/pagesA/takeoutSeller/evaluate', {
    as: 'seller',
    before({ platform }) {
      for (const review of platform.db(takeoutReviews).list({ shopId: 1 }))
        if (review.followUp) Object.assign(review, { reply: undefined, isAnonymous: false })
    },
  })
  const review = screen.platform
    .db(takeoutReviews)
    .list({ shopId: 1 })
    .find(({ followUp }) => followUp)!
  const card = () => screen.queryAll('article').find(({ textContent }) => textContent!.includes(review.followUp!.content))!
  const openReply = () => screen.tap(card().querySelector('footer button')!)

  await screen.tap('追评(1)')
  expect(screen.sent.last(`${COMMENTS}/appendList`)!.query).toEqual({ type: '2', isNew: '1', pageNum: '1', pageSize: '12' })
  expect(screen.queryAll('article')).toHaveLength(1)

  await openReply()
  await screen.type('回复', '欢迎再来')
  screen.reply(`${COMMENTS}/reply`, { code: 500, msg: '服务器繁忙' }, { once: true })
  const send = screen.query('[type=submit]')!
  await screen.tap(send)
  expect(screen.query('textarea')).toHaveProperty('value', '欢迎再来')
  send.click()
  send.click()
  await screen.settle()
  expect(screen.toasts()).toEqual(['服务器繁忙', '回复成功'])
  expect(screen.sent.to(`${COMMENTS}/reply`)).toHaveLength(2)
  expect(card().textContent).toContain('商家回复欢迎再来')

  await openReply()
  await screen.type('回复', '多谢惦记', { enter: true })
  expect(screen.sent.last(`${COMMENTS}/appendReply`)!.body).toEqual({ id: review.id, prodCommId: review.id, replyContent: '多谢惦记' })
  expect(card().textContent).toContain('商家回复多谢惦记')
  expect(card().querySelector('footer')).toBeNull()
})

test('shows a reply that the server already has, after its confirmation was lost', async () => {
  const screen = await openPage('/pagesA/takeoutSeller/evaluate', {
    as: 'seller',
    before: ({ platform }) => void (platform.db(takeoutReviews).list({ shopId: 1 }).at(-1)!.reply = ''),
  })
  await screen.tap(screen.query('article footer button')!)
  await screen.type('回复', '欢迎再来')
  screen.loseReply(`${COMMENTS}/reply`)
  await screen.tap(screen.query('[type=submit]')!)
  await screen.tap(screen.query('[type=submit]')!)
  expect(screen.toasts().at(-1)).toBe('已经回复过了')
  expect(screen.query('article')!.textContent).toContain('商家回复欢迎再来')
})

test('shows a comment on a single dish to its writer, to other customers and to the shop', async () => {
  const platform = createPlatform()
  const [latest] = platform.db(takeoutReviews).list({ shopId: 1 })
  const dish = { id: 1, goodsId: 1000, score: 3, content: '', pics: [], likedBy: [] }
  platform.db(takeoutReviews).add({
    ...latest!,
    id: 9001,
    userId: demoUser.buyer,
    content: '',
    pics: [],
    goods: [{ ...dish, goodsId: 1001, content: '面坨了，汤很鲜', pics: ['/static/logo.png'] }, dish],
    followUp: undefined,
    createdAt: platform.schedule.now(),
  })
  for (const [url, as, tab] of [
    ['/pagesA/takeout/mine/evaluate/index', 'buyer'],
    ['/pagesA/takeout/store/index?shopId=1', 'new', '评价'],
    ['/pagesA/takeoutSeller/evaluate', 'seller', '图/视频'],
  ] as const) {
    const screen = await openPage(url, { as, platform })
    if (tab) await screen.tap(tab)
    await screen.see('面坨了，汤很鲜')
    const card = screen.queryAll('article').find(({ textContent }) => textContent!.includes('面坨了'))!
    expect([url, card.querySelectorAll('img[src*="logo.png"]').length]).toEqual([url, 1])
  }

  // A review without text shows its stars.
  const screen = await openPage('/pagesA/takeout/dish/index?shopId=1&prodId=1000', { platform })
  await screen.see('满意度')
  expect(screen.queryAll('article .score')).toHaveLength(1)
})
