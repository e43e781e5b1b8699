import type { ConversationRow, SenderType } from '@/api/messages'
import type { Platform } from '../../platform'
import { senderTypes } from '../../sockets'
import { users } from '../people/records'
import { shops } from '../mall/records/goods'
import { lifeShops } from '../life/records/shops'
import type { LocalShop } from '../localShops/records'
import { takeoutShops } from '../takeout/records/shops'
import type { End } from './records'

interface Profile {
  name: string
  picture: string
  /** Nobody sits at the other end of the platform's own demo shops. */
  isUnattended?: boolean
}

/** Who an end is; undefined when there is none. */
export function findProfile({ db }: Platform, { type, id }: End): Profile | undefined {
  if (type === senderTypes.user) {
    const user = db(users).get(id)
    return user && { name: user.nickName, picture: user.avatar }
  }
  if (type === senderTypes.store) {
    const shop = db(shops).get(id)
    return shop && { name: shop.businessName, picture: shop.storeBannerId, isUnattended: !shop.ownerId }
  }
  const localShops = { [senderTypes.takeoutSeller]: takeoutShops, [senderTypes.lifeSeller]: lifeShops }[type]
  const shop = localShops && db<LocalShop>(localShops).get(id)
  return shop && { name: shop.businessName, picture: shop.logoPic, isUnattended: !shop.ownerId }
}

export function toContact(platform: Platform, end: End): ConversationRow {
  const profile = findProfile(platform, end)
  return { id: end.id, type: end.type as SenderType, name: profile?.name ?? '', avartar: profile?.picture ?? '' }
}
