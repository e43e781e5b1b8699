/** The after-sales flows of agency orders, based on those of the mall. */
import { confirmDealerServeReceipt, delDealerServeOrder, getDealerServeOrderDetail } from '@/api/dealer'
import { getBusinessInfo } from '@/api/shops'
import { openShopChat } from '@/components/orders/contactShop'
import { dataOf } from '@/core/reply'
import { buildUrl } from '@/kit/nav'
import type { ServeRecord } from '../serveRecord'
import {
  exchangeFlow,
  refundFlow,
  refusedNotice,
  returnFlow,
  isReturnAt,
  hasStatus,
  waitingNotice,
  withdrawnNotice,
  type AfterSalesFlow,
} from './flows'

async function findShop(record: ServeRecord) {
  const shop = await dataOf(getBusinessInfo({ id: record.storeId }))
  return shop ? { ...record, storeName: shop.businessName } : undefined
}

/** What agency orders do differently. `page` is the page of the case, to which the card in the chat links. */
const agencyOverrides = (page: string) =>
  ({
    getRecord: getDealerServeOrderDetail,
    getOrder: undefined,
    withdraw: delDealerServeOrder,
    confirmReceipt: confirmDealerServeReceipt,
    isAgency: true,
    waybillPage: '/pagesA/agent/serviceFillInLogistics',
    findShop,
    contactSeller(record, orderId) {
      const { id, goodsInfo, createTime, serveNumber } = record
      const goods = { ...goodsInfo!, skuName: `[代理售后订单]${goodsInfo?.prodName ?? ''}${goodsInfo?.skuName ?? ''}` }
      const card = { kind: 'dealer', orderNumber: serveNumber, orderChildList: [{ goodsInfo: goods, createTime }] } as const
      openShopChat(record, card, buildUrl(page, { childId: id, id: orderId }))
    },
  }) satisfies Partial<AfterSalesFlow>

export const agencyRefundFlow: AfterSalesFlow = {
  ...refundFlow,
  ...agencyOverrides('/pagesA/agent/orderRefunApplyDetail'),
  refundsOrder: false,
  notices: [waitingNotice(hasStatus(1, 2), '退款'), refusedNotice(hasStatus(4), '退款'), withdrawnNotice(hasStatus(5), '退款')],
  copiedNumber: 'serveNumber',
}

export const agencyReturnFlow: AfterSalesFlow = {
  ...returnFlow,
  ...agencyOverrides('/pagesA/agent/orderReturnDetail'),
  steps: [
    { name: '商家处理', when: isReturnAt(1, 6) },
    { name: '寄回商品', when: isReturnAt(2, 3) },
    { name: '商家退款', when: isReturnAt(4) },
    { name: '退款完成', when: isReturnAt(5) },
  ],
  notices: returnFlow.notices.map((notice) =>
    notice.title === '请寄回商品' ? { ...notice, text: '商家已同意换货，请及时寄回商品' } : notice,
  ),
}

export const agencyExchangeFlow: AfterSalesFlow = {
  ...exchangeFlow,
  ...agencyOverrides('/pagesA/agent/orderExchangeDetail'),
  copiedNumber: 'serveNumber',
}
