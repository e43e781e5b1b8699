import { expect, test } from 'vitest'
import { takeoutReviews } from '~platform/domains/takeout/records/reviews'
import { openPage } from '~test/page'

const COMMENTS = '/wmstore/takeout/comm'

test('a review is answered once, and then what its writer has added', async () => {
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
