/*
 * Checks `figuresOf` against a platform whose clock stands just after midnight, so that a
 * difference of one hour already crosses into the previous day.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '../../../index'
import { demoUser } from '../../people/records'
import { browsedProducts, favouriteProducts, products } from '../records/goods'
import { orders } from '../records/orders'
import { figuresOf } from './figures'

test("counts by calendar day, and only the shop's own goods", () => {
  // Months count from 0, so this is 2 May, 00:30 local time.
  const now = new Date(2026, 4, 2, 0, 30).getTime()
  const platform = createPlatform({ now })
  const { db } = platform
  const [own, other] = [db(products).find(({ shopId }) => shopId === 1)!.id, db(products).find(({ shopId }) => shopId === 3)!.id]
  const HOUR = 3600_000
  db(browsedProducts).removeAll(() => true)
  // The visits fall on 2 May, on 1 May at 23:30 and on 30 April at 23:30. The last is too old for
  // either day, and the other shop's product must not count.
  for (const [userId, prodId, hoursAgo] of [
    [demoUser.buyer, own, 0],
    [demoUser.buyer, other, 0],
    [demoUser.newcomer, own, 1],
    [demoUser.newcomer, own, 25],
  ] as const)
    db(browsedProducts).add({ userId, prodId, visitedAt: now - hoursAgo * HOUR })
  db(favouriteProducts).add({ userId: demoUser.buyer, prodId: own, priceThen: 1, createdAt: now })
  const [order] = db(orders).list({ kind: 'mall', storeId: 1 })
  db(orders).removeAll((one) => one !== order)
  // Without lines, only the freight of 500 cents remains, which gives '5.00' for yesterday.
  Object.assign(order!, { paidAt: now - HOUR, freight: 500, lines: [] })
  expect(figuresOf(platform, 1)).toEqual({
    todayViews: 1,
    todayVisitors: 1,
    yesterdayVisitors: 1,
    todayFavourites: 1,
    todayOrders: 0,
    yesterdaySales: '5.00',
  })
  platform.close()
})
