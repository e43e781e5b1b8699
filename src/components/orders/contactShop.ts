/** How a buyer reaches the shop of an order. */
import type { MallOrder } from '@/api/orders'
import { encodeAddress } from '@/components/chat/chatQuery'
import { keepMessage } from '@/components/chat/keepMessage'
import { LINE_DOWN, lineState } from '@/core/messageSocket'
import { needMyId } from '@/core/session'
import { pause } from '@/core/timing'
import { changeBox, readBox, type ChatPlace } from '@/core/unsentMessages'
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

/** Opens the chat. The goods lines of an order come along as cards, which the buyer can send; they open `cardPage`, if any. */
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

const REMINDER_HOLDS_MS = 60 * 60_000
/** When the shops were reminded, by the orders' numbers: list and order page remind of the same ones. */
const reminded = new Map<string, number>()

/** A poor line needs so long, and a dead one does not answer. */
const PATIENCE = 8000
const ON_ITS_WAY = '网络不稳定，提醒还未送达，连接恢复后会自动发送'

/** Asks the shop to ship, at most once an hour, and resolves once the server has it. Rejects with what to tell the person. */
export async function remindShop({ storeId, orderNumber }: Pick<MallOrder, 'storeId' | 'orderNumber'>) {
  const userId = await needMyId()
  const place: ChatPlace = { userId: String(userId), role: '', other: { id: String(storeId), type: String(STORE) } }
  const message = {
    receiverType: STORE,
    receiver: storeId,
    sender: userId,
    content: `您好，我的订单${orderNumber}还没有发货，请尽快安排，谢谢！`,
    msgType: 1,
    contentType: 1,
  }
  const findKept = () => readBox(place).messages.find(({ frame }) => frame.content === message.content)

  const kept = findKept()
  if (!kept && Date.now() - (reminded.get(orderNumber) ?? 0) < REMINDER_HOLDS_MS) return
  if (lineState() === 'down') throw new Error(LINE_DOWN)
  if (!kept || kept.isRefused) {
    changeBox(place, (box) => (box.messages = box.messages.filter(({ key }) => key !== kept?.key)))
    keepMessage(place, message)
    reminded.set(orderNumber, Date.now())
  }

  for (const end = Date.now() + PATIENCE; findKept();) {
    const left = end - Date.now()
    if (left <= 0) throw new Error(ON_ITS_WAY)
    await Promise.race([pause(left), bringToShop()])
  }
}

/** Sends what waits, and takes note of what has arrived before. */
async function bringToShop() {
  // What fails now goes out later.
  await import('@/components/chat/delivery').then(({ deliverUnsent }) => deliverUnsent()).catch(() => {})
  await pause(500)
}

/** Cloud warehouses are called: their goods are picked up there. */
export const callShop = (phone: string | undefined) => (phone ? makePhoneCall(phone) : toast('该自云仓商铺没设置电话号码'))
