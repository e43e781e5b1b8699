/** The after-sales cases of agency orders. They take the same way as those of the mall. */
import { confirmDealerServeReceipt, delDealerServeOrder, getDealerServeOrderDetail } from '@/api/dealer'
import { getBusinessInfo } from '@/api/shops'
import { openShopChat } from '@/components/orders/contactShop'
import { dataOf } from '@/core/reply'
import { buildUrl } from '@/kit/nav'
import type { ServeRecord } from '../serveRecord'
import { exchangeFlow, refundFlow, refused, returnFlow, returning, status, waiting, withdrawn, type AfterSalesFlow } from './flows'

async function findShop(record: ServeRecord) {
  const shop = await dataOf(getBusinessInfo({ id: record.storeId }))
  return shop ? { ...record, storeName: shop.businessName } : undefined
}

/** `page` shows the case: the card in the chat leads back there. */
const agencyAt = (page: string) =>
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
  ...agencyAt('/pagesA/agent/orderRefunApplyDetail'),
  refundsOrder: false,
  notices: [waiting(status(1, 2), '退款'), refused(status(4), '退款'), withdrawn(status(5), '退款')],
  copiedNumber: 'serveNumber',
}

export const agencyReturnFlow: AfterSalesFlow = {
  ...returnFlow,
  ...agencyAt('/pagesA/agent/orderReturnDetail'),
  steps: [
    { name: '商家处理', when: returning(1, 6) },
    { name: '寄回商品', when: returning(2, 3) },
    { name: '商家退款', when: returning(4) },
    { name: '退款完成', when: returning(5) },
  ],
  notices: returnFlow.notices.map((notice) =>
    notice.title === '请寄回商品' ? { ...notice, text: '商家已同意换货，请及时寄回商品' } : notice,
  ),
}

export const agencyExchangeFlow: AfterSalesFlow = {
  ...exchangeFlow,
  ...agencyAt('/pagesA/agent/orderExchangeDetail'),
  copiedNumber: 'serveNumber',
}
