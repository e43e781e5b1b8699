/**
 * The income of shops and regional partners. Each has a share in what buyers pay, and applies for its payout up to a chosen day.
 */
import type { SettlementStatus } from '@/api/regionIncome'
import type { Platform } from '../../../platform'
import { table, type DataContext } from '../../../records'
import { refuse } from '../../../replies'
import { splitByWeight, sumOf, toYuan, type Cents } from '../../money/cents'
import { demoUser } from '../../people/records'
import { orders, type Order, type OrderLine } from '../records/orders'
import { regionPartners, warehouseStores, type RegionPartner } from '../records/stores'
import type { GoodsKind } from '../records/skus'
import { paidFor, receiverOf, totalDue } from './orderLife'
import { hasOpenAfterSales } from './afterSalesStatus'

/** The right of a shop or regional partner to a share (`rate`) of the order lines that `isIn` accepts. */
export interface IncomeClaim {
  id: string
  kind: GoodsKind
  rate: number
  isIn: (order: Order, line: OrderLine) => boolean
}

/** The platform keeps 5%. */
export const shopClaim = (kind: GoodsKind, shopId: number): IncomeClaim => ({
  id: `shop/${kind}/${shopId}`,
  kind,
  rate: 0.95,
  isIn: ({ storeId }) => storeId === shopId,
})

/** Covers orders delivered in the region or, for warehouse goods, picked up there. */
export const regionClaim = ({ db }: Pick<DataContext, 'db'>, kind: GoodsKind, { id, areaId, region }: RegionPartner): IncomeClaim => {
  const warehouses = new Set(
    db(warehouseStores)
      .list(({ city, district }) => city + district === region)
      .map((store) => store.id),
  )
  return {
    id: `region/${kind}/${id}`,
    kind,
    rate: 0.01,
    isIn: (order, line) => (kind === 'warehouse' ? warehouses.has(order.storeId) : Number(receiverOf(order, line).area_id) === areaId),
  }
}

export interface Settlement {
  id: number
  claim: string
  /**
   * By order line id: the share paid out, and the amount it was taken from. A later refund leaves both unchanged and reduces the
   * next settlement.
   */
  shares: Record<number, Cents>
  sums: Record<number, Cents>
  total: Cents
  /** The last order day that is included, such as "2026-05-01". */
  date: string
  isPaid: boolean
  createdAt: number
}

export interface Income {
  order: Order
  line: OrderLine
  status: SettlementStatus
  /** What the buyer has paid, less refunds. */
  left: Cents
  share: Cents
}

/** Lists the paid order lines with their share, latest first. Refunds after a settlement are deducted from the next one. */
function listIncomes({ db }: Pick<DataContext, 'db'>, { id, kind, rate, isIn }: IncomeClaim, settled: Settlement[]): Income[] {
  const own = settled.filter(({ claim }) => claim === id)
  return db(orders)
    .list((order) => order.kind === kind && order.paidAt !== undefined)
    .reverse()
    .sort((a, b) => b.createdAt - a.createdAt)
    .flatMap((order) => {
      const freights = splitByWeight(
        order.freight,
        order.lines.map((line) => paidFor(line) || 1),
      )
      const isFullyRefunded = sumOf(order.lines, ({ refunded }) => refunded) >= totalDue(order)
      return order.lines.flatMap((line, at): Income[] => {
        if (!isIn(order, line)) return []
        const left = isFullyRefunded ? 0 : Math.max(0, paidFor(line) + freights[at]! - line.refunded)
        const fullShare = Math.round(left * rate)
        const earlier = own.filter(({ shares }) => line.id in shares)
        const amountDue = fullShare - sumOf(earlier, ({ shares }) => shares[line.id]!)
        const isUnderWay = line.status === 1 || line.status === 2 || hasOpenAfterSales(line)
        const state = (): SettlementStatus => {
          if (earlier.length && !amountDue) return earlier.every(({ isPaid }) => isPaid) ? '2' : '4'
          if (isUnderWay) return '0'
          return amountDue ? '1' : '3'
        }
        return [{ order, line, status: state(), left, share: earlier.length && amountDue ? amountDue : fullShare }]
      })
    })
}

const toDay = (time: number) => new Date(time).toLocaleDateString('sv-SE')

/** Prepares a settlement of all open income up to a day. Undefined when nothing is due. */
function draftSettlement(context: DataContext, claim: IncomeClaim, date: string, settled: Settlement[]) {
  const open = listIncomes(context, claim, settled).filter(({ order, status }) => status === '1' && toDay(order.createdAt) <= date)
  const total = sumOf(open, ({ share }) => share)
  if (total <= 0) return undefined
  const byLineId = (field: 'share' | 'left') => Object.fromEntries(open.map((income) => [income.line.id, income[field]]))
  return { claim: claim.id, shares: byLineId('share'), sums: byLineId('left'), total, date }
}

const DAY = 24 * 3600_000

/** The demo seller has applied about once a month. The last application is still unpaid. */
export const settlements = table<Settlement>('settlements', (context) => {
  const { db, schedule } = context
  const partner = db(regionPartners).need(demoUser.seller, '')
  const claims = [
    shopClaim('mall', 1),
    shopClaim('dealer', 1),
    shopClaim('warehouse', db(warehouseStores).list({ ownerId: demoUser.seller })[0]!.id),
    ...(['mall', 'dealer', 'warehouse'] as const).map((kind) => regionClaim(context, kind, partner)),
  ]
  const made: Settlement[] = []
  for (const daysAgo of [100, 70, 40, 14])
    for (const claim of claims) {
      const createdAt = schedule.now() - daysAgo * DAY
      const draft = draftSettlement(context, claim, toDay(createdAt), made)
      const id = made.length + 1
      if (!draft) continue
      made.push({ id, ...draft, isPaid: daysAgo > 14, createdAt })
      if (daysAgo === 14) schedule.after(600_000, () => Object.assign(db(settlements).need(id, ''), { isPaid: true }))
    }
  return made
})

export const incomesOf = (context: DataContext, claim: IncomeClaim) => listIncomes(context, claim, context.db(settlements).list())

/** How long the platform takes to pay. */
const SETTLE_AFTER = 15_000

export function applyForSettlement(platform: Platform, claim: IncomeClaim, date: string, account: string) {
  const { db, schedule } = platform
  if (!/^\d{4}-\d\d-\d\d$/.test(date) || date > toDay(schedule.now())) throw refuse('截止日期不正确')
  const draft = draftSettlement(platform, claim, date, db(settlements).list())
  if (!draft) throw refuse('截止日期前没有可结算的收益')
  const settlement = db(settlements).add({ ...draft, isPaid: false, createdAt: schedule.now() })
  schedule.after(SETTLE_AFTER, () => {
    settlement.isPaid = true
    platform.log(`结算款￥${toYuan(settlement.total)}已汇入${account}`)
  })
}
