import { table } from '../../../records'
import { startOfDay } from '../../../times'
import { ON_SALE, products, type Product } from '../../mall/records/goods'
import { orders, type Order, type OrderLine } from '../../mall/records/orders'
import type { Cents } from '../../money/cents'
import { demoUser } from '../../people/records'
import type { ShortVideoClip } from './clips'
import { liveRooms } from './liveRooms'
import { isDemoVideo, videos } from './videos'

/** Goods in a user's shop window, or in that of one of their live streams. */
export interface WindowGoods {
  id: number
  userId: number
  /** 0 for the user's own window. */
  liveId: number
  prodId: number
  createdAt: number
}

/** A user's commission for an order line; `id` is the line's. */
export interface Commission {
  id: number
  orderId: number
  /** The owner of the shop window through which the goods were bought. */
  userId: number
  /** Per cent, as it was when the buyer paid. */
  ratio: number
  /** When the commission was paid out; `paidOut` is the amount. */
  settledAt?: number
  paidOut?: Cents
}

const DAY = 24 * 3600_000

/** The commission in per cent. Shops with an owner set it themselves. */
export const commissionRateOf = ({ id, terms }: Product): number => (terms ? Number(terms.liveRatio) || 0 : 5 + ((id * 7) % 16))

/** Demo orders have no signature. */
const isDemoOrder = ({ signature }: Order) => !signature

/** Goods that suit the clips of simulated rooms. */
const subjects: Partial<Record<ShortVideoClip, RegExp>> = {
  tea: /茶/,
  cooking: /锅|厨刀|餐盘|烤箱/,
  night: /灯|香薰|相机/,
  cat: /猫粮|猫罐头|猫条|猫窝|逗猫/,
  dancing: /舞|跑步|运动/,
}

/** Goods that suit the clip, then others of the same category, then the rest. */
function goodsFor(clip: ShortVideoClip, goods: readonly Product[]): Product[] {
  const fitting = goods.filter(({ prodName }) => subjects[clip]?.test(prodName))
  const mainCategoryOf = ({ categoryId }: Product) => Math.floor(categoryId / 10000)
  const near = goods.filter((product) => fitting[0] && mainCategoryOf(product) === mainCategoryOf(fitting[0]))
  return [...new Set([...fitting, ...near, ...goods])]
}

/** Demo users' windows hold the goods of their videos, those sold through them, and some more. */
export const windowGoods = table<WindowGoods>('windowGoods', ({ db, schedule }) => {
  const inVideos = db(videos)
    .list((video) => isDemoVideo(video) && video.prodId)
    .map(({ userId, prodId }) => [userId, prodId])
  const sold = db(orders)
    .list(isDemoOrder)
    .flatMap(({ lines }) =>
      lines.filter(({ showcaseId }) => showcaseId).map(({ showcaseId, goods }) => [Number(showcaseId), Number(goods.prodId)]),
    )
  const more = db(products)
    .list(({ id, status, shopId }) => status === ON_SALE && id % 13 === 0 && shopId !== 1)
    .map(({ id }, at) => [at % 3 ? demoUser.seller : 4 + (at % 9), id])
  const pairs = new Map([...inVideos, ...sold, ...more].map((pair) => [pair.join(), pair as [number, number]]))
  const own = [...pairs.values()].map(([userId, prodId], at) => ({
    userId,
    liveId: 0,
    prodId,
    createdAt: schedule.now() - ((pairs.size - at) * DAY) / 4,
  }))
  const goods = db(products).list(({ status, shopId }) => status === ON_SALE && shopId !== 1)
  const inRooms = db(liveRooms)
    .list(({ clip }) => clip)
    .flatMap(({ id: liveId, userId, startsAt, clip }, room) =>
      goodsFor(clip!, goods)
        .slice(0, 8 + room * 3)
        // Windows show the latest entry first.
        .reverse()
        .map(({ id: prodId }) => ({ userId, liveId, prodId, createdAt: startsAt })),
    )
  return [...own, ...inRooms]
})

/** Made-up results of promoting a product before the platform started: one number a day, yesterday's first. */
export interface EarlierPromotion {
  /** The goods' id. */
  id: number
  sold: number[]
  view: number[]
  order: number[]
  /** Start of the day that the first numbers belong to. */
  yesterday: number
}

const KEPT_DAYS = 60

export const earlierPromotions = table<EarlierPromotion>('earlierPromotions', ({ db, schedule }) => {
  const yesterday = startOfDay(schedule.now()) - DAY
  return db(products)
    .list({ status: ON_SALE })
    .map(({ id, soldNum }) => {
      const sold = Array.from({ length: KEPT_DAYS }, (_, day) =>
        Math.round((soldNum / 2000) * (1 + Math.sin((day + id) / 3)) + ((day * 7 + id) % 3) / 2),
      )
      return {
        id,
        sold,
        view: sold.map((pieces, day) => pieces * 17 + ((day * 5 + id) % 23)),
        order: sold.map((pieces, day) => Math.min(pieces, 1 + ((day + id) % 3))),
        yesterday,
      }
    })
})

/** Commissions are paid out this long after the buyer has received the goods. */
const SETTLED_AFTER = 7 * DAY

/** When the commission can be paid out; undefined until the goods are received, and while an after-sales case is open. */
export const payableFrom = ({ status, receivedAt, serves }: OrderLine) =>
  status === 3 && receivedAt !== undefined && serves.every(({ step }) => ['done', 'refused', 'withdrawn'].includes(step))
    ? receivedAt + SETTLED_AFTER
    : undefined

/** The commission for a line. Refunded money does not count. */
export const commissionFor = ({ total, discount, refunded }: OrderLine, ratio: number): Cents =>
  Math.round((Math.max(0, total - discount - refunded) * ratio) / 100)

export const commissions = table<Commission>('commissions', ({ db, schedule }) =>
  db(orders)
    .list((order) => isDemoOrder(order) && order.paidAt !== undefined)
    .flatMap(({ id: orderId, lines }) =>
      lines
        // The seller may already have deleted the goods.
        .filter(({ showcaseId, goods }) => showcaseId && db(products).get(goods.prodId))
        .map((line) => {
          const payableAt = payableFrom(line)
          const ratio = commissionRateOf(db(products).need(Number(line.goods.prodId), ''))
          return {
            id: line.id,
            orderId,
            userId: Number(line.showcaseId),
            ratio,
            ...(payableAt && payableAt <= schedule.now() && { settledAt: payableAt, paidOut: commissionFor(line, ratio) }),
          }
        }),
    ),
)
