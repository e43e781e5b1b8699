/** The income of regional partners, from the platform, from product agency and from the cloud warehouse. */
import { request, type ApiResponse, type Id } from '@/app/core/request'
import type { Amount } from './values'

export interface RegionAgent {
  /** The region's name. */
  region: string
  level: number | string
  amount: { total: Amount }
}

/** These lists keep their rows in `records`. */
export interface RegionPage<Row> {
  records: Row[]
  total?: number
}

export interface RegionIncomeOrder {
  id: Id
}

export interface RegionSettlementApplication {
  id: Id
}

export interface RegionSettlement {
  /** Everything up to and with this day: "2024-03-05". */
  settleDate: string
}

type Source = '' | '/dealer' | '/warehouse'

const unsettledOrders = (source: Source) => (filter: object, pageNum: number, pageSize: number) =>
  request<ApiResponse<RegionPage<RegionIncomeOrder>>>({
    url: `/qmRegion${source}/notSettle/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

const apply = (source: Source) => (settlement: RegionSettlement) =>
  request<ApiResponse>({ url: `/qmRegion${source}/notSettle/apply`, method: 'POST', data: settlement })

const applications = (source: Source) => (filter: { status: Id }, pageNum: number, pageSize: number) =>
  request<ApiResponse<RegionPage<RegionSettlementApplication>>>({
    url: `/qmRegion${source}/apply/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

const applicationOrders = (source: Source) => (application: { id: Id }, pageNum: number, pageSize: number) =>
  request<ApiResponse<RegionPage<RegionIncomeOrder>>>({
    url: `/qmRegion${source}/apply/order/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: application,
  })

/** Without data the user is no regional partner. */
export const getRegionAgentInfo = () =>
  request<ApiResponse<RegionAgent | null>>({ url: '/qmRegion/user/info', method: 'POST' })

export const listRegionUnsettledOrders = unsettledOrders('')
export const listRegionDealerUnsettledOrders = unsettledOrders('/dealer')
export const listRegionWarehouseUnsettledOrders = unsettledOrders('/warehouse')

export const applyRegionSettlement = apply('')
export const applyRegionDealerSettlement = apply('/dealer')
export const applyRegionWarehouseSettlement = apply('/warehouse')

export const listRegionSettlementApplications = applications('')
export const listRegionDealerSettlementApplications = applications('/dealer')
export const listRegionWarehouseSettlementApplications = applications('/warehouse')

export const listRegionApplicationOrders = applicationOrders('')
export const listRegionDealerApplicationOrders = applicationOrders('/dealer')
export const listRegionWarehouseApplicationOrders = applicationOrders('/warehouse')
