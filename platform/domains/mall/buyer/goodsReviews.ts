import type { CommentStats, ProdComment } from '@/api/reviews'
import type { Platform } from '../../../platform'
import type { TableOf } from '../../../records'
import { ok, rows } from '../../../replies'
import { users } from '../../people/records'
import { warehouseReviews, type Review } from '../records/goods'
import { formatTime } from '../../../times'
import { noteVisit } from './history'

/** The reviews of one family of goods: each family has the same addresses below its own prefix. */
export function serveReviews(platform: Platform, prefix: string, reviews: TableOf<Review>) {
  const { api, db } = platform
  api.post(`${prefix}/comm/:pageNum/:pageSize`, 'anyone', ({ user, text, number, ...page }) => {
    // Videos, baskets and orders ask for goods as well. Only the goods' own page wants the first reviews too, in any order.
    if (user && reviews !== warehouseReviews && page.pageNum === 1 && !text('orderBy')) noteVisit(platform, user.id, number('prodId'))
    const found = db(reviews).list(
      (review) =>
        review.prodId === number('prodId') &&
        (number('isPic') !== 1 || review.pics || review.video) &&
        (number('follow') !== 1 || review.followContent) &&
        (!text('evaluate') || review.evaluate === number('evaluate')),
    )
    const byTime = (a: Review, b: Review) => b.createdAt - a.createdAt
    const byWorth = (a: Review, b: Review) => b.likedBy.length - a.likedBy.length || byTime(a, b)
    found.sort(number('orderBy') === 1 ? byWorth : byTime)
    return rows(found, page, ({ id, userId, isAnonymous, likedBy, createdAt, ...review }): ProdComment => {
      const writer = isAnonymous ? undefined : db(users).get(userId)
      return {
        ...review,
        prodCommId: id,
        username: writer?.nickName ?? '匿名用户',
        userPic: writer?.avatar ?? '',
        createTime: formatTime(createdAt),
        isLike: user && likedBy.includes(user.id) ? '1' : '0',
        likeNum: likedBy.length,
      }
    })
  })

  api.get(`${prefix}/comm/num/:prodId`, 'anyone', ({ number }) => {
    const all = db(reviews).list({ prodId: number('prodId') })
    const count = (test: (review: Review) => unknown) => all.filter(test).length
    return ok<CommentStats>({
      isPicNum: count(({ pics, video }) => pics || video),
      followNum: count(({ followContent }) => followContent),
      goodNum: count(({ evaluate }) => evaluate === 0),
      mediumNum: count(({ evaluate }) => evaluate === 1),
      badNum: count(({ evaluate }) => evaluate === 2),
    })
  })

  api.post(`${prefix}/comm/like`, 'user', ({ user, text }) => {
    const { likedBy } = db(reviews).need(text('commId'), '评价不存在')
    if (!likedBy.includes(user.id)) likedBy.push(user.id)
    return ok(null)
  })

  api.post(`${prefix}/comm/isLike`, 'user', ({ user, text }) => {
    const review = db(reviews).need(text('commId'), '评价不存在')
    review.likedBy = review.likedBy.filter((id) => id !== user.id)
    return ok(null)
  })
}
