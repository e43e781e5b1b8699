/** Income of regional partners from the platform, from product agency and from the cloud warehouse. */
import { request, type ApiResponse, type Id } from '@/core/request'
import { path, type Amount, type Code } from './values'

export interface RegionAgent {
  /** The region's name. */
  region: string
  level: number | string
  amount: { total: Amount }
}

/** "0" not payable yet, "1" ready for settlement, "2" settled, "3" void, "4" settlement in progress. */
export type SettlementStatus = '0' | '1' | '2' | '3' | '4'

/** A page of a list. These endpoints return the rows as `records`. */
export interface RegionPage<Row> {
  records: Row[]
  total?: number
}

/** Income from one order line. */
export interface RegionIncomeOrder {
  id: Id
  status: SettlementStatus
  skuPic: string
  prodName: string
  totalAmount: Amount
  /** The share of the partner, or of the store. */
  regionAmount: Amount
  childOrderId: Id
  createTime: string
}

export interface SettlementApplication {
  id: Id
  total: Amount
  /** 0 in progress, 1 settled. */
  status: Code<0 | 1>
  createTime: string
  settleDate: string
}

export interface RegionSettlement {
  /** Settles everything up to and including this day: "2024-03-05". */
  settleDate: string
}

type Source = '/qmRegion' | '/qmRegion/dealer' | '/qmRegion/warehouse'

const unsettledOrders = (source: Source) => (filter: object, pageNum: number, pageSize: number) =>
  request<ApiResponse<RegionPage<RegionIncomeOrder>>>({
    url: source + path`/notSettle/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

const apply = (source: Source) => (settlement: RegionSettlement) =>
  request<ApiResponse>({ url: source + '/notSettle/apply', method: 'POST', data: settlement })

const applications = (source: Source) => (filter: { status: Id }, pageNum: number, pageSize: number) =>
  request<ApiResponse<RegionPage<SettlementApplication>>>({
    url: source + path`/apply/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

const applicationOrders = (source: Source) => (application: { id: Id }, pageNum: number, pageSize: number) =>
  request<ApiResponse<RegionPage<RegionIncomeOrder>>>({
    url: source + path`/apply/order/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: application,
  })

/** Replies without data if the user is not a regional partner. */
export const getRegionAgentInfo = () => request<ApiResponse<RegionAgent | null>>({ url: '/qmRegion/user/info', method: 'POST' })

export const listRegionUnsettledOrders = unsettledOrders('/qmRegion')
export const listRegionDealerUnsettledOrders = unsettledOrders('/qmRegion/dealer')
export const listRegionWarehouseUnsettledOrders = unsettledOrders('/qmRegion/warehouse')

export const applyRegionSettlement = apply('/qmRegion')
export const applyRegionDealerSettlement = apply('/qmRegion/dealer')
export const applyRegionWarehouseSettlement = apply('/qmRegion/warehouse')

export const listRegionSettlementApplications = applications('/qmRegion')
export const listRegionDealerSettlementApplications = applications('/qmRegion/dealer')
export const listRegionWarehouseSettlementApplications = applications('/qmRegion/warehouse')

export const listRegionApplicationOrders = applicationOrders('/qmRegion')
export const listRegionDealerApplicationOrders = applicationOrders('/qmRegion/dealer')
export const listRegionWarehouseApplicationOrders = applicationOrders('/qmRegion/warehouse')

/** Sets the bank account for the partner's income. */
export const bindRegionBankCard = (card: { bankName: string; bankAccount: string | number }) =>
  request<ApiResponse>({ url: '/qmRegion/bank/info', method: 'POST', data: card })
