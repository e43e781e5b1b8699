/*
 * Registers the review endpoints for one prefix and one review table: a paged list, counts per
 * kind, and giving or taking back a like. The caller chooses the table, so the same handlers serve
 * different kinds of goods. Each review holds the ids of the users who like it, and the list
 * derives both the like count and the viewer's own like from them. Opening the first page can also
 * add to the browsing history.
 */
import type { CommentStats, ProdComment } from '@/api/reviews'
import type { Platform } from '../../../platform'
import type { TableDefinition } from '../../../records'
import { ok, rows } from '../../../replies'
import { users } from '../../people/records'
import { warehouseReviews, type Review } from '../records/goods'
import { formatTime } from '../../../times'
import { recordVisit } from './history'

/** Product reviews of the mall, the agency or the warehouses. Their endpoints differ only in the prefix. */
export function serveReviews(platform: Platform, prefix: string, reviews: TableDefinition<Review>) {
  const { api, db } = platform
  api.post(`${prefix}/comm/:pageNum/:pageSize`, 'anyone', ({ user, text, number, ...page }) => {
    // Only a product page asks for the first reviews without an order, so this counts as a visit. Requesting the product itself
    // does not: videos, baskets and orders do that too.
    if (user && reviews !== warehouseReviews && page.pageNum === 1 && !text('orderBy')) recordVisit(platform, user.id, number('prodId'))
    // `isPic` and `follow` filter only when they are 1. `evaluate` is checked as text first,
    // because 0 is a real value, meaning good, and as a number would look like no filter.
    const found = db(reviews).list(
      (review) =>
        review.prodId === number('prodId') &&
        (number('isPic') !== 1 || review.pics || review.video) &&
        (number('follow') !== 1 || review.followContent) &&
        (!text('evaluate') || review.evaluate === number('evaluate')),
    )
    const byTime = (a: Review, b: Review) => b.createdAt - a.createdAt
    // Reviews with equally many likes are ordered newest first.
    const byLikes = (a: Review, b: Review) => b.likedBy.length - a.likedBy.length || byTime(a, b)
    found.sort(number('orderBy') === 1 ? byLikes : byTime)
    // `userId` and `likedBy` are taken out so that `...review` doesn't send them; otherwise the id
    // would reveal who wrote an anonymous review. A writer who no longer exists gets the anonymous
    // name too.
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
    // The groups overlap: a good review with pictures counts in both `isPicNum` and `goodNum`.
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
    // A second like from the same user adds nothing, so `likeNum` stays a number of users.
    if (!likedBy.includes(user.id)) likedBy.push(user.id)
    return ok(null)
  })

  // Takes the caller's like back; without one, the list keeps the same ids.
  api.post(`${prefix}/comm/isLike`, 'user', ({ user, text }) => {
    const review = db(reviews).need(text('commId'), '评价不存在')
    review.likedBy = review.likedBy.filter((id) => id !== user.id)
    return ok(null)
  })
}
