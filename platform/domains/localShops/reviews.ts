import type { Platform } from '../../platform'
import { ok, refuse, rows } from '../../replies'
import type { Call } from '../../routes'
import { formatTime } from '../../times'
import { sumOf } from '../money/cents'
import { users } from '../people/records'
import type { Family } from './records'

/** A customer's review of an order. */
export interface Review {
  id: number
  userId: number
  shopId: number
  orderId: number
  isAnonymous: boolean
  /** Stars. */
  totalScore: number
  flavorScore: number
  packageScore: number
  content: string
  pics: string[]
  /** 1 satisfied, 0 not satisfied; absent if there was no rider. */
  riderScore?: number
  /** The names of the goods. */
  skuName: string
  goods: GoodsReview[]
  /** The shop's answer. */
  reply: string
  followUp?: FollowUp
  /** Ids of the users who liked the review. */
  likedBy: number[]
  createdAt: number
}

export interface GoodsReview {
  id: number
  goodsId: number
  score: number
  content: string
  pics: string[]
  likedBy: number[]
}

export interface FollowUp {
  content: string
  pics: string[]
  reply: string
  createdAt: number
}

export const readPictures = (text: string) => text.split(',').filter(Boolean)

const mean = (reviews: Review[], field: 'totalScore' | 'flavorScore' | 'packageScore') =>
  reviews.length ? Math.round((sumOf(reviews, (review) => review[field]) / reviews.length) * 10) / 10 : 0

export function scoresOf({ db }: Platform, { reviews }: Family, shopId: number) {
  const list = db(reviews).list({ shopId })
  return { score: mean(list, 'totalScore'), flavorScore: mean(list, 'flavorScore'), packageScore: mean(list, 'packageScore') }
}

const showFollowUp = ({ createdAt, pics, reply, content }: FollowUp) => ({
  content,
  createTime: formatTime(createdAt),
  pics: pics.join(','),
  replyContent: reply,
})

const showLikes = (likedBy: number[], userId?: number) => ({
  isLike: userId !== undefined && likedBy.includes(userId) ? '1' : '0',
  likeNum: likedBy.length,
})

const isBad = ({ totalScore }: Review) => totalScore <= 2

/** What a review says about single goods: about one of them, or about all. */
function showGoodsReviews({ content, goods }: Review, goodsId?: number) {
  const lines = goods.filter((line) => !goodsId || line.goodsId === goodsId)
  const texts = lines.map((line) => line.content).filter((text) => text && text !== content)
  return { skuContent: texts.join('\n'), skuPics: [...new Set(lines.flatMap(({ pics }) => pics))] }
}

const hasPictures = ({ pics, goods, followUp }: Review) =>
  [...pics, ...goods.flatMap((line) => line.pics), ...(followUp?.pics ?? [])].length > 0

export function serveReviews(platform: Platform, family: Family) {
  const { api, db } = platform
  const base = `${family.prefix}/product/comm`

  const showWriter = ({ userId, isAnonymous }: Review) => {
    const writer = isAnonymous ? undefined : db(users).get(userId)
    return { username: writer?.nickName ?? '匿名用户', userPic: writer?.avatar ?? '' }
  }

  const showReview = (review: Review, userId?: number) => ({
    prodCommId: review.id,
    ...showWriter(review),
    createTime: formatTime(review.createdAt),
    score: review.totalScore,
    totalScore: review.totalScore,
    content: review.content,
    pics: review.pics.join(','),
    skuName: review.skuName,
    riderComm: review.riderScore ?? '',
    replyContent: review.reply,
    isAnonymous: review.isAnonymous ? 1 : 0,
    ...showLikes(review.likedBy, userId),
    ...(review.followUp && { qmProdCommAppend: showFollowUp(review.followUp) }),
  })

  const showOwnReview = (review: Review) => {
    const shop = db(family.shops).get(review.shopId)
    return {
      ...showReview(review, review.userId),
      ...showGoodsReviews(review),
      businessName: shop?.businessName ?? '',
      businessPic: shop?.logoPic ?? '',
    }
  }

  const listGoodsReviews = (shopId: number, goodsId: number) =>
    db(family.reviews)
      .list({ shopId })
      .flatMap((review) => review.goods.filter((line) => line.goodsId === goodsId).map((line) => ({ review, line })))
      .reverse()

  const matchesFilter = ({ text }: Call, review: Review, pics: string[]) =>
    (text('isPic') !== '1' || pics.length > 0) && (text('evaluate') !== '2' || isBad(review))

  /** Whether a review is about the requested goods, or else about the requested shop. */
  const isAbout = ({ number }: Call, { shopId, goods }: Review) =>
    number('prodId') ? goods.some(({ goodsId }) => goodsId === number('prodId')) : shopId === number('storeId')

  const listReviews = (call: Call) => {
    const found = db(family.reviews).list(
      (review) =>
        isAbout(call, review) &&
        matchesFilter(call, review, [
          ...review.pics,
          ...showGoodsReviews(review, call.number('prodId')).skuPics,
          ...(review.followUp?.pics ?? []),
        ]),
    )
    found.sort((a, b) => b.createdAt - a.createdAt)
    return rows(found, call, (review) => {
      const prodId = call.number('prodId')
      // On the page of a single service, the stars are those for that service.
      const score = review.goods.find(({ goodsId }) => goodsId === prodId)?.score
      return { ...showReview(review, call.user?.id), ...showGoodsReviews(review, prodId), ...(score && { score }) }
    })
  }
  api.post(`${base}/:pageNum/:pageSize`, 'anyone', listReviews)

  const countReviews = (matches: (review: Review) => boolean) => {
    const list = db(family.reviews).list(matches)
    return ok({ count: list.length, isPicNum: list.filter(hasPictures).length })
  }
  api.get(`${base}/num/:shopId`, 'anyone', ({ number }) => countReviews(({ shopId }) => shopId === number('shopId')))

  api.post(`${base}/sku/:pageNum/:pageSize`, 'anyone', (call) => {
    const found = listGoodsReviews(call.number('storeId'), call.number('prodId')).filter(({ review, line }) =>
      matchesFilter(call, review, line.pics),
    )
    return rows(found, call, ({ review, line }) => ({
      id: line.id,
      childId: line.id,
      prodCommId: review.id,
      ...showWriter(review),
      createTime: formatTime(review.createdAt),
      score: line.score,
      skuContent: line.content || review.content,
      skuPics: line.pics.join(','),
      ...showLikes(line.likedBy, call.user?.id),
    }))
  })

  api.post(`${base}/num/prod/sku`, 'anyone', ({ number }) => {
    const found = listGoodsReviews(number('storeId'), number('prodId'))
    return ok({ count: found.length, isPicNum: found.filter(({ line }) => line.pics.length).length })
  })

  // "isLike" removes the like.
  for (const [path, isLiked] of [
    ['like', true],
    ['isLike', false],
  ] as const) {
    const setLike = (record: { likedBy: number[] } | undefined, userId: number) => {
      if (!record) throw refuse('评价不存在')
      record.likedBy = record.likedBy.filter((id) => id !== userId).concat(isLiked ? userId : [])
      return ok(null)
    }
    api.post(`${base}/${path}`, 'user', ({ user, text }) => setLike(db(family.reviews).get(text('commId')), user.id))
    api.post(`${base}/sku/${path}`, 'user', ({ user, number }) => {
      const lines = db(family.reviews)
        .list()
        .flatMap(({ goods }) => goods)
      return setLike(
        lines.find(({ id }) => id === number('commId')),
        user.id,
      )
    })
  }

  // The user's own reviews.

  const needOwn = ({ user, text }: Call<'user'>, field = 'id') => db(family.reviews).need(text(field), '评价不存在', { userId: user.id })

  api.post(`${base}/user/:pageNum/:pageSize`, 'user', (call) => {
    const own = db(family.reviews).list({ userId: call.user.id })
    return rows(
      own.sort((a, b) => b.createdAt - a.createdAt),
      call,
      showOwnReview,
    )
  })

  api.get(`${base}/:id`, 'user', (call) => ok(showOwnReview(needOwn(call))))

  api.delete(`${base}/:id`, 'user', (call) => {
    db(family.reviews).remove(needOwn(call).id)
    return ok(null, '删除成功')
  })

  api.post(`${base}/isAnonymous/:id`, 'user', (call) => {
    needOwn(call).isAnonymous = true
    return ok(null, '设置成功')
  })

  api.post(`${base}/append`, 'user', (call) => {
    const review = needOwn(call, 'prodCommId')
    if (review.followUp) throw refuse('已经追评过了')
    if (!call.text('content')) throw refuse('请填写您的评价')
    review.followUp = {
      content: call.text('content'),
      pics: readPictures(call.text('pics')),
      reply: '',
      createdAt: platform.schedule.now(),
    }
    if (call.text('isAnonymous') === '1') review.isAnonymous = true
    return ok(null, '追评成功')
  })

  // The life services offer the same lists at further addresses.
  return { listReviews, countReviews: (call: Call) => countReviews((review) => isAbout(call, review)) }
}

/** Filters of the console's review list, by `type`. */
const consoleFilters: ((review: Review) => unknown)[] = [
  () => true,
  hasPictures,
  ({ followUp }) => followUp,
  ({ totalScore }) => totalScore >= 4,
  ({ totalScore }) => totalScore === 3,
  isBad,
]

/** The reviews of a shop, in its console. */
export function reviewConsole({ db }: Platform, family: Family, shopId: number) {
  const own = db(family.reviews).list({ shopId }).reverse()
  const count = (type: number) => own.filter(consoleFilters[type]!).length
  const need = (id: string) => db(family.reviews).need(id, '评价不存在', { shopId })

  return {
    list: (type: number) => own.filter(consoleFilters[type] ?? (() => true)),
    show: (review: Review) => {
      const { userId, isAnonymous, followUp } = review
      const writer = isAnonymous ? undefined : db(users).get(userId)
      return {
        prodCommId: review.id,
        ...(writer && { userIndex: { avatar: writer.avatar, userName: writer.nickName } }),
        isAnonymous: isAnonymous ? 1 : 0,
        totalScore: review.totalScore,
        createTime: formatTime(review.createdAt),
        content: review.content,
        pics: review.pics.join(','),
        ...showGoodsReviews(review),
        replyContent: review.reply,
        prodCommAppendList: followUp ? [{ id: review.id, ...showFollowUp(followUp) }] : [],
      }
    },
    stats: () => ({ pic: count(1), appendComm: count(2), niceComm: count(3), comm: count(4), badComm: count(5) }),
    reply(id: string, text: string) {
      const review = need(id)
      if (!text) throw refuse('请填写回复内容')
      if (review.reply) throw refuse('已经回复过了')
      review.reply = text
    },
    replyToFollowUp(id: string, text: string) {
      const { followUp } = need(id)
      if (!text) throw refuse('请填写回复内容')
      if (!followUp || followUp.reply) throw refuse('没有可以回复的追评')
      followUp.reply = text
    },
  }
}
