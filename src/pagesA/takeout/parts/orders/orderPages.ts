/** Navigation from a takeout order. */
import type { LocalOrder } from '@/api/localOrders'
import { remindTakeoutOrder, reorderTakeoutOrder } from '@/api/takeoutOrders'
import { encodeAddress } from '@/components/chat/chatQuery'
import { takeoutBaskets } from '@/components/localShops/cart/basket'
import { reorder } from '@/components/localShops/orders/reorder'
import { isCaseClosed } from '@/components/localShops/orders/orderTexts'
import { showFailure } from '@/core/request'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'

export const ORDER_LIST = '/pagesA/takeout/order/index'

const isSet = (flag: unknown) => !!flag && String(flag) !== '0'

/** The page of the buyer's cancellation or refund, if there is one. */
function casePage({ cancelStatus, isServe }: LocalOrder): string | undefined {
  if (isSet(cancelStatus)) return '/pagesA/takeout/order/cancelOrder/detail'
  return Number(isServe) === 1 ? '/pagesA/takeout/order/serveOrder/detail' : undefined
}

/**
 * The page that fits the state of an order: a cancellation or refund that is still open, the payment, the map, or the order's
 * details.
 */
export function orderPage(order: LocalOrder): string {
  const { payStatus, orderStatus, qmOrderInfo } = order
  const page = casePage(order)
  if (page && !isCaseClosed(order)) return page
  if (Number(payStatus) === 1) return '/pagesA/takeout/order/detailWaitPay/index'
  // The map only knows the rider if the server sends this code as a string.
  if (Number(payStatus) === 2 && Number(orderStatus) < 6 && qmOrderInfo?.transType === '1') return '/pagesA/takeout/map/map'
  return '/pagesA/takeout/order/detail'
}

export const openTakeoutOrderPage = (order: LocalOrder) => nav.push(orderPage(order), { orderId: order.id })

export function openCase(order: LocalOrder) {
  const page = casePage(order)
  if (page) nav.push(page, { orderId: order.id })
}

export const openStore = ({ storeId }: LocalOrder) => nav.push('/pagesA/takeout/store/index', { shopId: storeId })

export const orderAgain = (order: LocalOrder) =>
  reorder(order, reorderTakeoutOrder({ orderId: order.id }), takeoutBaskets, () => openStore(order))

/** The shop has accepted the order. */
export const canUrge = ({ qmOrderInfo }: LocalOrder) => Number(qmOrderInfo?.orderStatus) > 1

export async function urgeOrder(order: LocalOrder) {
  if (!canUrge(order)) return
  const reply = await remindTakeoutOrder({ orderId: order.id }).catch(showFailure)
  if (reply?.msg) toast(reply.msg)
}

/** Opens the chat with the shop of an order, and passes on the goods as cards that can be sent. */
export function contactTakeoutStore({ id: orderId, orderNumber, createTime, storeId, storeName, storePic, orderChildList }: LocalOrder) {
  const cards = orderChildList.map(({ skuName, skuPrice, skuPic, skuNum }) => ({
    skuName,
    skuPrice,
    skuPic,
    skuNum,
    createTime,
    orderNumber,
    orderId,
  }))
  nav.push('/pagesA/message/chatPage', {
    msgType: 1,
    senderType: 1,
    receiver: storeId,
    receiverType: 5,
    name: storeName,
    avatar: encodeAddress(storePic),
    orderList: JSON.stringify(cards),
    isNormalOrder: true,
    isAgentOrder: false,
    isTakeoutStore: true,
  })
}
