import type { RegionIncomeOrder, RegionPage, SettlementApplication } from '@/api/regionIncome'
import type { StoreCommission } from '@/api/storeOrders'
import type { Platform } from '../../../platform'
import { ok, refuse, rows, type Page } from '../../../replies'
import { formatTime } from '../../../times'
import { sumOf, toYuan } from '../../money/cents'
import { bankCards } from '../../people/records'
import {
  applyForSettlement,
  incomesOf,
  regionClaim,
  settlements,
  shopClaim,
  type IncomeClaim,
  type Income,
  type Settlement,
} from '../lifecycle/income'
import { shopApplications } from '../records/shopSettings'
import { regionPartners, warehouseApplicationRecords } from '../records/stores'
import type { GoodsKind } from '../records/skus'

const toIncomeOrder = ({ order, line, status, left, share }: Income): RegionIncomeOrder => ({
  id: line.id,
  status,
  skuPic: line.goods.skuPic,
  prodName: line.goods.prodName,
  totalAmount: toYuan(left),
  regionAmount: toYuan(share),
  childOrderId: line.id,
  createTime: formatTime(order.createdAt),
})

const toApplication = ({ id, total, isPaid, createdAt, date }: Settlement): SettlementApplication => ({
  id,
  total: toYuan(total),
  status: isPaid ? 1 : 0,
  createTime: formatTime(createdAt),
  settleDate: date,
})

/** Income that can be settled comes first. */
const openFirst = (incomes: Income[]) => incomes.sort((a, b) => Number(b.status === '1') - Number(a.status === '1'))

/** The income of stores and regional partners, and its settlement. */
export function serveSettlements(platform: Platform) {
  const { api, storeApi, db } = platform

  const applicationsOf = ({ id }: IncomeClaim, status: string) =>
    db(settlements)
      .list(({ claim, isPaid }) => claim === id && (!status || isPaid === (status === '1')))
      .reverse()

  /** A settlement with its order lines, and the share of each line in it. */
  function findSettlement(claim: IncomeClaim, id: string) {
    const settlement = db(settlements).need(id, '结算记录不存在', { claim: claim.id })
    const status = settlement.isPaid ? ('2' as const) : ('4' as const)
    return {
      settlement,
      lines: incomesOf(platform, claim)
        .filter(({ line }) => line.id in settlement.shares)
        .map(({ order, line }) =>
          toIncomeOrder({ order, line, status, left: settlement.sums[line.id]!, share: settlement.shares[line.id]! }),
        ),
    }
  }

  const payoffs = [
    { path: '/store/order/payoffLog', role: 'store', kind: 'mall' },
    { path: '/store/order/payoffLogDetail', role: 'store', kind: 'dealer' },
    { path: '/warehousestore/order/payoffLog', role: 'warehouseStore', kind: 'warehouse' },
  ] as const
  for (const { path, role, kind } of payoffs) {
    storeApi.get(`${path}/commission/list`, role, (call) => {
      const found = incomesOf(platform, shopClaim(kind, call.shopId)).filter(({ status }) => ['', status].includes(call.text('status')))
      return rows(openFirst(found), call, (income): StoreCommission => {
        const { regionAmount: businessAmount, skuPic: _, prodName: __, ...row } = toIncomeOrder(income)
        return { ...row, businessAmount, qmChildOrder: { id: income.line.id, goodsInfo: JSON.stringify(income.line.goods) } }
      })
    })

    storeApi.post(`${path}/payoffCommission`, role, ({ shopId, text }) => {
      const account =
        kind === 'warehouse' ? db(warehouseApplicationRecords).get(shopId)?.owner.name : db(shopApplications).get(shopId)?.form.bankCAccount
      applyForSettlement(platform, shopClaim(kind, shopId), text('date'), `店铺账户${String(account ?? '').slice(-4)}`)
      return ok(null, '申请成功')
    })

    storeApi.get(`${path}/commissionApply/list`, role, (call) =>
      rows(applicationsOf(shopClaim(kind, call.shopId), call.text('status')), call, toApplication),
    )

    storeApi.get(`${path}/commissionApply/info`, role, ({ shopId, text }) => {
      const { settlement, lines } = findSettlement(shopClaim(kind, shopId), text('id'))
      return ok({ ...toApplication(settlement), commissionList: lines })
    })
  }

  const recordPage = <T, Row>(list: T[], { pageNum, pageSize }: Page, show: (row: T) => Row) =>
    ok<RegionPage<Row>>({ records: list.slice((pageNum - 1) * pageSize, pageNum * pageSize).map(show), total: list.length })

  const needPartner = (userId: number) => db(regionPartners).need(userId, '暂未获得区域收益资格')
  const sources: [path: string, kind: GoodsKind][] = [
    ['/qmRegion', 'mall'],
    ['/qmRegion/dealer', 'dealer'],
    ['/qmRegion/warehouse', 'warehouse'],
  ]
  for (const [path, kind] of sources) {
    const claimOf = (userId: number) => regionClaim(platform, kind, needPartner(userId))

    api.post(`${path}/notSettle/list/:pageNum/:pageSize`, 'user', (call) => {
      // Users who are not regional partners get an empty list.
      const partner = db(regionPartners).get(call.user.id)
      const open = partner
        ? incomesOf(platform, regionClaim(platform, kind, partner)).filter(({ status }) => status !== '2' && status !== '3')
        : []
      return recordPage(openFirst(open), call, toIncomeOrder)
    })

    api.post(`${path}/notSettle/apply`, 'user', ({ user, text }) => {
      const { bankName, bankAccount } = needPartner(user.id)
      // The partner may have unbound this card from the account since choosing it.
      if (!db(bankCards).find({ userId: user.id, number: bankAccount })) throw refuse('请先绑定银行卡')
      applyForSettlement(platform, claimOf(user.id), text('settleDate'), `${bankName}尾号${bankAccount.slice(-4)}`)
      return ok(null, '申请成功')
    })

    api.post(`${path}/apply/list/:pageNum/:pageSize`, 'user', (call) =>
      recordPage(applicationsOf(claimOf(call.user.id), call.text('status')), call, toApplication),
    )

    api.post(`${path}/apply/order/list/:pageNum/:pageSize`, 'user', (call) =>
      recordPage(findSettlement(claimOf(call.user.id), call.text('id')).lines, call, (row) => row),
    )
  }

  api.post('/qmRegion/user/info', 'user', ({ user }) => {
    const partner = db(regionPartners).get(user.id)
    if (!partner) return ok(null)
    const total = sumOf(sources, ([, kind]) =>
      sumOf(incomesOf(platform, regionClaim(platform, kind, partner)), ({ status, share }) => (status === '3' ? 0 : share)),
    )
    return ok({ region: partner.region, level: partner.level, amount: { total: toYuan(total) } })
  })

  api.post('/qmRegion/bank/info', 'user', ({ user, text }) => {
    if (!text('bankName') || !text('bankAccount')) throw refuse('请选择银行卡')
    Object.assign(needPartner(user.id), { bankName: text('bankName'), bankAccount: text('bankAccount') })
    return ok(null, '绑定成功')
  })
}
