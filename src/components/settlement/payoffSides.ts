/** What differs between the income pages of mall stores and of cloud warehouses. */
import { getMyBusinessInfo } from '@/api/shops'
import * as api from '@/api/storeOrders'
import type { Amount } from '@/api/values'
import { formatPrice } from '@/core/format'
import { needReply } from '@/core/request'

interface PayoffSource {
  text: string
  listIncomes: typeof api.listStoreCommissions
  listApplications: typeof api.listStoreCommissionApplications
  getApplication: typeof api.getStoreCommissionApplication
  apply: typeof api.applyStorePayoff
}

export interface PayoffSide {
  /** Where orders come from. If there are several sources, the user chooses one. */
  sources: readonly [PayoffSource, ...PayoffSource[]]
  detailPage: string
  formatAmount: (amount: Amount) => Amount
  /** Resolves with the bank account that receives the money, as a text. Without it, no account is shown. */
  findAccount?: () => Promise<string | undefined>
}

export const mallPayoff: PayoffSide = {
  sources: [
    {
      text: '平台',
      listIncomes: api.listStoreCommissions,
      listApplications: api.listStoreCommissionApplications,
      getApplication: api.getStoreCommissionApplication,
      apply: api.applyStorePayoff,
    },
    {
      text: '代理',
      listIncomes: api.listStoreDealerCommissions,
      listApplications: api.listStoreDealerCommissionApplications,
      getApplication: api.getStoreDealerCommissionApplication,
      apply: api.applyStoreDealerPayoff,
    },
  ],
  detailPage: '/pagesA/myStore/orderApplyDetail',
  formatAmount: (amount) => amount,
  async findAccount() {
    const { data: application } = await needReply(getMyBusinessInfo())
    return application?.bankCAccount ? `${application.bankName ?? ''}（尾号${application.bankCAccount.slice(-4)}）` : undefined
  },
}

export const warehousePayoff: PayoffSide = {
  sources: [
    {
      text: '自云仓',
      listIncomes: api.listWarehouseStoreCommissions,
      listApplications: api.listWarehouseStoreCommissionApplications,
      getApplication: api.getWarehouseStoreCommissionApplication,
      apply: api.applyWarehouseStorePayoff,
    },
  ],
  detailPage: '/pagesA/warehouse/myStore/orderApplyDetail',
  formatAmount: formatPrice,
}
