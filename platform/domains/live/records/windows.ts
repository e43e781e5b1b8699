import { table } from '../../../records'
import { dayBreak } from '../../../times'
import { ON_SALE, products, type Product } from '../../mall/records/goods'
import { orders, type Order, type OrderLine } from '../../mall/records/orders'
import type { Cents } from '../../money/cents'
import { demoUser } from '../../people/records'
import type { ShortVideoClip } from './clips'
import { liveRooms } from './lives'
import { isDemoVideo, videos } from './videos'

/** Goods in somebody's shop window, or in the window of one of their lives. */
export interface WindowGoods {
  id: number
  userId: number
  /** 0 for the user's own window. */
  liveId: number
  prodId: number
  createdAt: number
}

/** What somebody earns with a line of an order. Its id is the line's. */
export interface Commission {
  id: number
  orderId: number
  /** Whose window it was. */
  userId: number
  /** Per cent, as it was when the buyer paid. */
  ratio: number
  /** When how much went into the wallet. */
  settledAt?: number
  paidOut?: Cents
}

const DAY = 24 * 3600_000

/** The commission of goods in per cent. Shops that a user runs set it themselves. */
export const commissionOf = ({ id, terms }: Product): number => (terms ? Number(terms.liveRatio) || 0 : 5 + ((id * 7) % 16))

/** No buyer has signed for it. */
const isDemoOrder = ({ signature }: Order) => !signature

/** What goes with the films of the platform's own rooms. */
const subjects: Partial<Record<ShortVideoClip, RegExp>> = {
  tea: /茶/,
  cooking: /锅|厨刀|餐盘|烤箱/,
  night: /灯|香薰|相机/,
  cat: /猫粮|猫罐头|猫条|猫窝|逗猫/,
  dancing: /舞|跑步|运动/,
}

/** Goods of the film's subject, then those of the same shelf, then others. */
function goodsFor(film: ShortVideoClip, goods: readonly Product[]): Product[] {
  const fitting = goods.filter(({ prodName }) => subjects[film]?.test(prodName))
  const shelfOf = ({ categoryId }: Product) => Math.floor(categoryId / 10000)
  const near = goods.filter((product) => fitting[0] && shelfOf(product) === shelfOf(fitting[0]))
  return [...new Set([...fitting, ...near, ...goods])]
}

/** The demo people show what their videos recommend, what has been sold through them, and some more. */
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
    .list(({ film }) => film)
    .flatMap(({ id: liveId, userId, startsAt, film }, room) =>
      goodsFor(film!, goods)
        .slice(0, 8 + room * 3)
        // The latest stand first.
        .reverse()
        .map(({ id: prodId }) => ({ userId, liveId, prodId, createdAt: startsAt })),
    )
  return [...own, ...inRooms]
})

/** What other people's recommendations did for goods before the records began: a number a day, yesterday's first. */
export interface EarlierPromotion {
  /** The goods' id. */
  id: number
  sold: number[]
  view: number[]
  order: number[]
  /** When yesterday began. */
  yesterday: number
}

const KEPT_DAYS = 60

export const earlierPromotions = table<EarlierPromotion>('earlierPromotions', ({ db, schedule }) => {
  const yesterday = dayBreak(schedule.now()) - DAY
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

/** How long after the buyer has the goods the money is paid out. */
const SETTLED_AFTER = 7 * DAY

/** From when on nothing can come back: undefined while that is open. */
export const settlesAt = ({ status, receivedAt, serves }: OrderLine) =>
  status === 3 && receivedAt !== undefined && serves.every(({ step }) => ['done', 'refused', 'withdrawn'].includes(step))
    ? receivedAt + SETTLED_AFTER
    : undefined

/** What a line brings: refunded money brings nothing. */
export const shareOf = ({ total, discount, refunded }: OrderLine, ratio: number): Cents =>
  Math.round((Math.max(0, total - discount - refunded) * ratio) / 100)

export const commissions = table<Commission>('commissions', ({ db, schedule }) =>
  db(orders)
    .list((order) => isDemoOrder(order) && order.paidAt !== undefined)
    .flatMap(({ id: orderId, lines }) =>
      lines
        .filter(({ showcaseId }) => showcaseId)
        .map((line) => {
          const due = settlesAt(line)
          const ratio = commissionOf(db(products).need(Number(line.goods.prodId), ''))
          return {
            id: line.id,
            orderId,
            userId: Number(line.showcaseId),
            ratio,
            ...(due && due <= schedule.now() && { settledAt: due, paidOut: shareOf(line, ratio) }),
          }
        }),
    ),
)
