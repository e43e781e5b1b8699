/*
 * Records which products a user opened and serves that history for listing and deletion.
 * `recordVisit` is exported for the review list, which calls it, and keeps one row per user and
 * product. The list depends on those rows being in the order of their visits.
 */
import type { BrowsingHistoryEntry } from '@/api/user'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import { formatTime } from '../../../times'
import { browsedProducts, products } from '../records/goods'

export function recordVisit({ db, schedule }: Platform, userId: number, prodId: number) {
  if (!db(products).get(prodId)) return
  // Removing the old row before adding moves a repeated visit to the end: A, B, A leaves B, A,
  // which the list reverses to A, B.
  db(browsedProducts).removeAll({ userId, prodId })
  db(browsedProducts).add({ userId, prodId, visitedAt: schedule.now() })
}

/** The goods that a user has looked at, the latest first. */
export function serveBrowsingHistory({ api, db }: Platform) {
  api.get('/traces/browsing/list', 'user', (call) => {
    const { user, text } = call
    // Times are compared as text. Without an end, "9" stands above any text starting with a
    // smaller digit, such as a year 2xxx.
    const [from, to] = [text('startTime'), text('endTime') || '9']
    const keywords = text('prodName').toLowerCase()
    const found = db(browsedProducts)
      .list({ userId: user.id })
      .map((visit) => ({ ...visit, product: db(products).get(visit.prodId), visitTime: formatTime(visit.visitedAt) }))
      .filter(({ product, visitTime }) => visitTime >= from && visitTime <= to && product?.prodName.toLowerCase().includes(keywords))
      .reverse()
    // The filter has dropped visits whose product is missing, which justifies `product!`.
    return rows(found, call, ({ id, prodId, product, visitTime }): BrowsingHistoryEntry => ({
      id,
      goodsId: prodId,
      prodPic: product!.pic,
      prodPrice: product!.price,
      visitTime,
    }))
  })

  api.delete('/traces/browsing/:ids', 'user', ({ user, list }) => {
    const ids = new Set(list('ids'))
    if (!ids.size) throw refuse('请选择足迹')
    // Ids of other users' rows are skipped silently, since the owner must match too.
    db(browsedProducts).removeAll(({ id, userId }) => userId === user.id && ids.has(String(id)))
    return ok(null, '删除成功')
  })
}
