/** Where a regional partner's income comes from. */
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

/** A page of these lists, for `usePagedList`. */
export async function readPage<Row>(question: Promise<ApiResponse<api.RegionPage<Row>>>) {
  const { records } = await needData(question, { tells: true })
  return { rows: records }
}
