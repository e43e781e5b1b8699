/** How a buyer reaches the shop of an order. */
import type { MallOrder } from '@/api/orders'
import { encodeAddress } from '@/components/chat/chatQuery'
import { queueMessage } from '@/components/chat/queueMessage'
import { CONNECTION_LOST, getConnectionState } from '@/core/messageSocket'
import { loadMyId } from '@/core/session'
import { pause } from '@/core/timing'
import { updateBox, readBox, type ConversationId } from '@/core/unsentMessages'
import { makePhoneCall } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import type { OrderKind, OrderLine } from './orderRecord'

const STORE = 2

interface ChatSubject {
  kind: OrderKind
  orderNumber: string
  orderChildList: readonly (Pick<OrderLine, 'goodsInfo' | 'createTime'> & Partial<Pick<OrderLine, 'orderId'>>)[]
}

/**
 * Opens the chat with a shop. With `order`, the goods are offered as cards that the buyer can send. The cards link to `cardPage`,
 * if given.
 */
export function openShopChat(
  { storeId, storeName, storePic }: Pick<MallOrder, 'storeId' | 'storeName' | 'storePic'>,
  order?: ChatSubject,
  cardPage?: string,
) {
  const cards = order?.orderChildList.map(({ goodsInfo, createTime, orderId }) => {
    const { skuName, skuPrice, skuPic, skuNum } = goodsInfo
    return { skuName, skuPrice, skuPic, skuNum, createTime, orderNumber: order.orderNumber, orderId }
  })
  nav.push('/pagesA/message/chatPage', {
    msgType: 1,
    senderType: 1,
    receiver: storeId,
    receiverType: STORE,
    name: storeName,
    avatar: encodeAddress(storePic),
    orderList: cards && JSON.stringify(cards),
    isNormalOrder: order && order.kind === 'mall',
    isAgentOrder: order && order.kind === 'dealer',
    afterSalePageUrl: cardPage && encodeAddress(cardPage),
  })
}

const REMINDER_INTERVAL_MS = 60 * 60_000
/** When the shop was last reminded, by order number. Shared by the order list and the order page. */
const remindedAt = new Map<string, number>()

/** How long to wait for delivery, in milliseconds. A slow connection can take this long. */
const DELIVERY_TIMEOUT_MS = 8000
const NOT_DELIVERED_YET = '网络不稳定，提醒还未送达，连接恢复后会自动发送'

/**
 * Sends the shop a chat message asking it to ship, at most once an hour per order. Resolves once the server has the message;
 * rejects with a text for the user, which is empty if they already know why.
 */
export async function remindShop({ storeId, orderNumber }: Pick<MallOrder, 'storeId' | 'orderNumber'>) {
  const userId = await loadMyId()
  if (userId === undefined) throw new Error('')
  const conversation: ConversationId = { userId: String(userId), role: '', other: { id: String(storeId), type: String(STORE) } }
  const message = {
    receiverType: STORE,
    receiver: storeId,
    sender: userId,
    content: `您好，我的订单${orderNumber}还没有发货，请尽快安排，谢谢！`,
    msgType: 1,
    contentType: 1,
  }
  const findUnsent = () => readBox(conversation).messages.find(({ frame }) => frame.content === message.content)

  const unsent = findUnsent()
  if (!unsent && Date.now() - (remindedAt.get(orderNumber) ?? 0) < REMINDER_INTERVAL_MS) return
  if (getConnectionState() === 'down') throw new Error(CONNECTION_LOST)
  if (!unsent || unsent.isRefused) {
    updateBox(conversation, (box) => (box.messages = box.messages.filter(({ key }) => key !== unsent?.key)))
    queueMessage(conversation, message)
    remindedAt.set(orderNumber, Date.now())
  }

  for (const deadline = Date.now() + DELIVERY_TIMEOUT_MS; findUnsent();) {
    const remainingMs = deadline - Date.now()
    if (remainingMs <= 0) throw new Error(NOT_DELIVERED_YET)
    await Promise.race([pause(remainingMs), deliverMessages()])
  }
}

/** Sends the messages still waiting, and drops those that the server already has. */
async function deliverMessages() {
  // If this fails, the message is sent later.
  await import('@/components/chat/delivery').then(({ deliverUnsent }) => deliverUnsent()).catch(() => {})
  await pause(500)
}

/** Cloud warehouses are contacted by phone, because the goods are picked up there. */
export const callShop = (phone: string | undefined) => (phone ? makePhoneCall(phone) : toast('该自云仓商铺没设置电话号码'))
