import type { SettlementStatus } from '@/api/regionIncome'
import type { Platform } from '../../../platform'
import { table, type Ground } from '../../../records'
import { refuse } from '../../../replies'
import { shareOut, sumOf, toYuan, type Cents } from '../../money/cents'
import { demoUser } from '../../people/records'
import { orders, type Order, type OrderLine } from '../records/orders'
import { regionPartners, warehouseStores, type RegionPartner } from '../records/stores'
import type { Kind } from '../records/units'
import { paidFor, receiverOf, toPay } from './orderLife'
import { isInService } from './serveSteps'

/** Shops, and the partners of regions, have a share in what buyers pay. They ask the platform for it up to a day. */

/** Who has a share, and in which lines. */
export interface Claim {
  id: string
  kind: Kind
  rate: number
  isIn: (order: Order, line: OrderLine) => boolean
}

/** The platform keeps 5%. */
export const shopClaim = (kind: Kind, shopId: number): Claim => ({
  id: `shop/${kind}/${shopId}`,
  kind,
  rate: 0.95,
  isIn: ({ storeId }) => storeId === shopId,
})

/** What is delivered in the region, or picked up there. */
export const regionClaim = ({ db }: Pick<Ground, 'db'>, kind: Kind, { id, areaId, region }: RegionPartner): Claim => {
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
  /** What it brings, by the ids of the lines, and from how much: a later refund is taken off another. */
  shares: Record<number, Cents>
  sums: Record<number, Cents>
  total: Cents
  /** Everything up to and with this day. */
  date: string
  isPaid: boolean
  createdAt: number
}

export interface Income {
  order: Order
  line: OrderLine
  status: SettlementStatus
  /** What the buyer has paid, and not got back. */
  left: Cents
  share: Cents
}

/** Each paid line with its share, the latest first. What is refunded after its settlement is taken off the next one. */
function listIncomes({ db }: Pick<Ground, 'db'>, { id, kind, rate, isIn }: Claim, settled: Settlement[]): Income[] {
  const own = settled.filter(({ claim }) => claim === id)
  return db(orders)
    .list((order) => order.kind === kind && order.paidAt !== undefined)
    .reverse()
    .sort((a, b) => b.createdAt - a.createdAt)
    .flatMap((order) => {
      const freights = shareOut(
        order.freight,
        order.lines.map((line) => paidFor(line) || 1),
      )
      const isPaidBack = sumOf(order.lines, ({ refunded }) => refunded) >= toPay(order)
      return order.lines.flatMap((line, at): Income[] => {
        if (!isIn(order, line)) return []
        const left = isPaidBack ? 0 : Math.max(0, paidFor(line) + freights[at]! - line.refunded)
        const whole = Math.round(left * rate)
        const earlier = own.filter(({ shares }) => line.id in shares)
        const due = whole - sumOf(earlier, ({ shares }) => shares[line.id]!)
        const isUnderWay = line.status === 1 || line.status === 2 || isInService(line)
        const state = (): SettlementStatus => {
          if (earlier.length && !due) return earlier.every(({ isPaid }) => isPaid) ? '2' : '4'
          if (isUnderWay) return '0'
          return due ? '1' : '3'
        }
        return [{ order, line, status: state(), left, share: earlier.length && due ? due : whole }]
      })
    })
}

const toDay = (time: number) => new Date(time).toLocaleDateString('sv-SE')

/** An application for everything that is open up to a day; undefined when that is nothing. */
function draftSettlement(ground: Ground, claim: Claim, date: string, settled: Settlement[]) {
  const open = listIncomes(ground, claim, settled).filter(({ order, status }) => status === '1' && toDay(order.createdAt) <= date)
  const total = sumOf(open, ({ share }) => share)
  if (total <= 0) return undefined
  const ofLines = (field: 'share' | 'left') => Object.fromEntries(open.map((income) => [income.line.id, income[field]]))
  return { claim: claim.id, shares: ofLines('share'), sums: ofLines('left'), total, date }
}

const DAY = 24 * 3600_000

/** The demo seller has asked once a month; the last application is still open. */
export const settlements = table<Settlement>('settlements', (ground) => {
  const { db, schedule } = ground
  const partner = db(regionPartners).need(demoUser.seller, '')
  const claims = [
    shopClaim('mall', 1),
    shopClaim('dealer', 1),
    shopClaim('warehouse', db(warehouseStores).list({ ownerId: demoUser.seller })[0]!.id),
    ...(['mall', 'dealer', 'warehouse'] as const).map((kind) => regionClaim(ground, kind, partner)),
  ]
  const made: Settlement[] = []
  for (const daysAgo of [100, 70, 40, 14])
    for (const claim of claims) {
      const createdAt = schedule.now() - daysAgo * DAY
      const draft = draftSettlement(ground, claim, toDay(createdAt), made)
      const id = made.length + 1
      if (!draft) continue
      made.push({ id, ...draft, isPaid: daysAgo > 14, createdAt })
      if (daysAgo === 14) schedule.after(600_000, () => Object.assign(db(settlements).need(id, ''), { isPaid: true }))
    }
  return made
})

export const incomesOf = (ground: Ground, claim: Claim) => listIncomes(ground, claim, ground.db(settlements).list())

/** How long the platform takes to pay. */
const SETTLE_AFTER = 15_000

export function applyForSettlement(platform: Platform, claim: Claim, date: string, account: string) {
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
