/** The income of regional partners, from the platform, from product agency and from the cloud warehouse. */
import { request, type ApiResponse, type Id } from '@/core/request'
import { path, type Amount } from './values'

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
  request<ApiResponse<RegionPage<RegionSettlementApplication>>>({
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

/** Without data the user is no regional partner. */
export const getRegionAgentInfo = () =>
  request<ApiResponse<RegionAgent | null>>({ url: '/qmRegion/user/info', method: 'POST' })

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
