import type { OrderReceiverInfo } from '@/api/orders'
import type { StoreOrder } from '@/api/storeOrders'
import { encodeAddress } from '@/components/chat/chatQuery'
import { nav } from '@/kit/nav'

/**
 * Opens the store's chat with the buyer of an order, even if the buyer has never written. If the order doesn't name the buyer,
 * the inbox opens instead.
 */
export function openBuyerChat({ user_id: receiver }: Partial<OrderReceiverInfo> = {}, buyer?: StoreOrder['user']) {
  if (!receiver) return nav.push('/pagesA/myStore/messageList')
  const [msgType, senderType, receiverType] = [1, 2, 1]
  const who = { receiver, receiverType, name: buyer?.userName, avatar: encodeAddress(buyer?.avatar) }
  return nav.push('/pagesA/myStore/chat', { msgType, senderType, ...who })
}
