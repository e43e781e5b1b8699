import type { ProductDetail } from '@/api/goods'
import { encodeAddress } from '@/components/chat/chatQuery'
import { nav } from '@/kit/nav'

type Goods = Pick<ProductDetail, 'id' | 'prodName' | 'price' | 'pic' | 'shopId' | 'shopName' | 'shopLogo'>

/** Opens the chat with the shop, with the goods as a card ready to be sent. */
export function askSeller({ id, prodName, price, pic, shopId, shopName, shopLogo }: Goods, isAgent = false) {
  const parties = { msgType: 1, senderType: 1, receiver: shopId, receiverType: 2, name: shopName, avatar: encodeAddress(shopLogo) }
  nav.push('/pagesA/message/chatPage', { ...parties, id, prodName, price, pic, isStore: true, isAgent })
}
