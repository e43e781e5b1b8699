import type { Position } from '@/kit/device/location'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok } from '../../replies'
import type { Call } from '../../routes'
import { startOfDay } from '../../times'
import { demoUser } from '../people/records'
import { readPlace } from './nearby'
import type { Family, LocalShop } from './records'

/** A user's latest visit to a shop. */
interface ShopVisit {
  id: number
  family: Family['name']
  userId: number
  shopId: number
  /** Where the user was. */
  place?: Position
  /** Absent until the shop's page has been opened. */
  visitedAt?: number
}

interface Follow {
  id: number
  family: Family['name']
  userId: number
  shopId: number
}

const families = ['takeout', 'life'] as const

const shopVisits = table<ShopVisit>('shopVisits', ({ schedule }) =>
  families.flatMap((family) =>
    [2, 5, 9, 14, 20].map((shopId, index) => ({
      family,
      userId: demoUser.buyer,
      shopId,
      visitedAt: schedule.now() - (5 - index) * 20 * 3600_000,
    })),
  ),
)

const follows = table<Follow>('localFollows', () =>
  families.flatMap((family) => [2, 9, 20].map((shopId) => ({ family, userId: demoUser.buyer, shopId }))),
)

export const isFollowing = ({ db }: Platform, { name }: Family, userId: number | undefined, shopId: number) =>
  userId !== undefined && !!db(follows).find({ family: name, userId, shopId })

function visitOf({ db }: Platform, { name }: Family, userId: number, shopId: number) {
  const key = { family: name, userId, shopId }
  return db(shopVisits).find(key) ?? db(shopVisits).add(key)
}

/** Where the user was when the shop's page was open. Delivery is priced for this place until an address is chosen. */
export const lastPlaceOf = (platform: Platform, family: Family, userId: number, shopId: number) =>
  visitOf(platform, family, userId, shopId).place

export function rememberPlace(platform: Platform, family: Family, userId: number, shopId: number, place: Position) {
  visitOf(platform, family, userId, shopId).place = place
}

export const visitedShops = ({ db }: Platform, { name }: Family, userId: number) =>
  db(shopVisits)
    .list({ family: name, userId })
    .map(({ shopId }) => shopId)

export function toHeading(time: number, now: number): string {
  const days = Math.round((startOfDay(now) - startOfDay(time)) / (24 * 3600_000))
  const date = new Date(time)
  return ['今天', '昨天', '前天'][days] ?? `${date.getMonth() + 1}月${date.getDate()}日`
}

/** The shops that a user follows, and the browsing history. */
export function serveVisits(platform: Platform, family: Family) {
  const { api, db, schedule } = platform
  const { prefix, name } = family
  const needShop = (id: string) => db(family.shops).need(id, '店铺不存在')
  const page = <Row>(list: Row[], { pageNum, pageSize }: Call) => list.slice((pageNum - 1) * pageSize, pageNum * pageSize)
  const show = (shop: LocalShop, call: Call) => ({ id: shop.id, ...family.showShop(platform, shop, readPlace(call)) })

  api.post(`${prefix}/business/favorite/add`, 'user', ({ user, text }) => {
    const { id: shopId } = needShop(text('businessId'))
    if (!isFollowing(platform, family, user.id, shopId)) db(follows).add({ family: name, userId: user.id, shopId })
    return ok(null, '关注成功')
  })

  api.delete(`${prefix}/business/favorite/del/:id`, 'user', ({ user, number }) => {
    db(follows).removeAll({ family: name, userId: user.id, shopId: number('id') })
    return ok(null, '已取消关注')
  })

  // Some pages read `data`, others `rows` and `total`.
  api.post(`${prefix}/business/favorite/list`, 'user', (call) => {
    const followed = db(follows).list({ family: name, userId: call.user.id }).reverse()
    const list = page(followed, call).map(({ shopId }) => show(needShop(String(shopId)), call))
    return { ...ok(list), rows: list, total: followed.length }
  })

  api.post(`${prefix}/business/log/add`, 'user', ({ user, text }) => {
    visitOf(platform, family, user.id, needShop(text('businessId')).id).visitedAt = schedule.now()
    return ok(null)
  })

  api.post(`${prefix}/business/log/list`, 'user', (call) => {
    const visits = db(shopVisits)
      .list({ family: name, userId: call.user.id })
      .flatMap((visit) => (visit.visitedAt ? [{ ...visit, visitedAt: visit.visitedAt }] : []))
      .sort((a, b) => b.visitedAt - a.visitedAt)
    return ok(
      page(visits, call).map(({ id, shopId, visitedAt }) => ({
        ...show(needShop(String(shopId)), call),
        logId: id,
        timeString: toHeading(visitedAt, schedule.now()),
        favor: isFollowing(platform, family, call.user.id, shopId),
      })),
    )
  })
}
