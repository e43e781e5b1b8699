/*
 * Accepts buyers' reviews of order lines, with one endpoint per kind of goods, each writing to its
 * own review table. A request is matched to the buyer's lines, checked completely, and only then
 * stored, after which the lines are marked as reviewed.
 */
import type { NewComments } from '@/api/reviews'
import type { Platform } from '../../../platform'
import type { TableDefinition } from '../../../records'
import { ok, refuse } from '../../../replies'
import { agencyReviews, reviews, warehouseReviews, type Review } from '../records/goods'
import { needOwnLines } from '../lifecycle/orderLife'
import type { GoodsKind } from '../records/skus'

const reviewTables: [GoodsKind, prefix: string, TableDefinition<Review>][] = [
  ['mall', '/product', reviews],
  ['dealer', '/dealer/product', agencyReviews],
  ['warehouse', '/warehouse/product', warehouseReviews],
]

/** 0 good, 1 medium, 2 bad. */
const toEvaluation = (score: number) => (score >= 4 ? 0 : score === 3 ? 1 : 2)

/** Takes reviews of received goods. One invalid review rejects the whole request. */
export function serveOrderReviews(platform: Platform) {
  const { api, db, schedule } = platform
  for (const [kind, prefix, table] of reviewTables)
    api.post(`${prefix}/comm/add`, 'user', ({ user, body, number }) => {
      const { list } = Object(body) as Partial<NewComments>
      const comments = new Map((Array.isArray(list) ? list : []).map((comment) => [Number(comment?.orderItemId), comment]))
      // The kind and the user go into the lookup, so a line of another kind isn't accepted under
      // this prefix.
      const written = needOwnLines(platform, kind, user.id, [...comments.keys()].map(String))
      // Checking has its own loop, because a refusal halfway through the writing loop would leave
      // earlier reviews stored.
      for (const { line } of written) {
        if (line.status !== 3) throw refuse('收货后才能评价')
        if (line.isReviewed) throw refuse('商品已评价')
        const { describeScore, content } = comments.get(line.id)!
        // A score sent as "4" passes, while 0, 4.5 or a missing score is refused.
        if (![1, 2, 3, 4, 5].includes(Number(describeScore))) throw refuse('请为商品评分')
        if (String(content ?? '').length > 150) throw refuse('评价不能超过150字')
      }
      for (const { line } of written) {
        const { content, pics, video, posterUrl, describeScore } = comments.get(line.id)!
        // The score is stored only as its evaluation: 5 and 4 become 0, 3 becomes 1, 2 and 1
        // become 2.
        db(table).add({
          prodId: Number(line.goods.prodId),
          userId: user.id,
          isAnonymous: number('isAnonymous') === 1,
          skuName: line.goods.skuName,
          content: content || '此用户没有填写评价。',
          pics: pics ?? '',
          video: video ?? '',
          posterUrl: posterUrl ?? '',
          evaluate: toEvaluation(Number(describeScore)),
          followContent: '',
          replyContent: '',
          likedBy: [],
          createdAt: schedule.now(),
        })
        // Makes the check above refuse a second review of this line.
        line.isReviewed = true
      }
      return ok(null, '评价成功')
    })
}
