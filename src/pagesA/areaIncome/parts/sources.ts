/** The sources of a regional partner's income, each with its endpoints. */
import * as api from '@/api/regionIncome'
import { needData, type ApiResponse } from '@/core/request'

export const sources = [
  {
    text: '平台',
    listOpenOrders: api.listRegionUnsettledOrders,
    apply: api.applyRegionSettlement,
    listApplications: api.listRegionSettlementApplications,
    listSettledOrders: api.listRegionApplicationOrders,
  },
  {
    text: '产品代理',
    listOpenOrders: api.listRegionDealerUnsettledOrders,
    apply: api.applyRegionDealerSettlement,
    listApplications: api.listRegionDealerSettlementApplications,
    listSettledOrders: api.listRegionDealerApplicationOrders,
  },
  {
    text: '自云仓',
    listOpenOrders: api.listRegionWarehouseUnsettledOrders,
    apply: api.applyRegionWarehouseSettlement,
    listApplications: api.listRegionWarehouseSettlementApplications,
    listSettledOrders: api.listRegionWarehouseApplicationOrders,
  },
] as const

export const sourceTabs = sources.map(({ text }, value) => ({ text, value }))

/** Converts a page of these lists for `usePagedList`. */
export async function readPage<Row>(request: Promise<ApiResponse<api.RegionPage<Row>>>) {
  const { records } = await needData(request, { showErrors: true })
  return { rows: records }
}
