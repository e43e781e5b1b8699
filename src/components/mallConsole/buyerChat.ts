import type { OrderReceiverInfo } from '@/api/orders'
import type { StoreOrder } from '@/api/storeOrders'
import { encodeAddress } from '@/components/chat/chatQuery'
import { nav } from '@/kit/nav'

/** The store's chat with the buyer of an order, also one who has never written. Whom an order does not name is in the inbox, if at all. */
export function openBuyerChat({ user_id: receiver }: Partial<OrderReceiverInfo> = {}, buyer?: StoreOrder['user']) {
  if (!receiver) return nav.push('/pagesA/myStore/messageList')
  const [msgType, senderType, receiverType] = [1, 2, 1]
  const who = { receiver, receiverType, name: buyer?.userName, avatar: encodeAddress(buyer?.avatar) }
  return nav.push('/pagesA/myStore/chat', { msgType, senderType, ...who })
}
