import type { LocalShop, NearbyGoods } from '@/api/localShops'
import { encodeAddress } from '@/components/chat/chatQuery'
import { nav } from '@/kit/nav'
import type { ShopArea } from './nearby/shopPlace'

/** Opens the chat with a shop near the customer. Goods are passed on as a card that can be sent. */
export function openLocalShopChat(
  area: ShopArea,
  { id: receiver, businessName: name, businessPic }: Pick<LocalShop, 'id' | 'businessName' | 'businessPic'>,
  goods?: Pick<NearbyGoods, 'id' | 'prodName' | 'price' | 'pic'>,
) {
  nav.push('/pagesA/message/chatPage', {
    msgType: 1,
    senderType: 1,
    receiver,
    receiverType: area === 'takeout' ? 5 : 6,
    name,
    avatar: encodeAddress(businessPic),
    ...(goods && { id: goods.id, prodName: goods.prodName, price: goods.price, pic: goods.pic, isStore: true }),
    [area === 'takeout' ? 'isTakeoutStore' : 'isLifeServiceStore']: true,
  })
}
