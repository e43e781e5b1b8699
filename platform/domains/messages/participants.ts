import type { ConversationRow, SenderType } from '@/api/messages'
import type { Platform } from '../../platform'
import { senderTypes } from '../../sockets'
import { users } from '../people/records'
import { shops } from '../mall/records/goods'
import { lifeShops } from '../life/records/shops'
import type { LocalShop } from '../localShops/records'
import { takeoutShops } from '../takeout/records/shops'
import type { ChatParticipant } from './records'

interface Profile {
  name: string
  picture: string
  /** True for demo shops without an owner: the platform answers for them. */
  isSimulated?: boolean
}

/** The name and picture of a chat participant. Undefined if there is no such user or shop. */
export function findProfile({ db }: Platform, { type, id }: ChatParticipant): Profile | undefined {
  if (type === senderTypes.user) {
    const user = db(users).get(id)
    return user && { name: user.nickName, picture: user.avatar }
  }
  if (type === senderTypes.store) {
    const shop = db(shops).get(id)
    return shop && { name: shop.businessName, picture: shop.storeBannerId, isSimulated: !shop.ownerId }
  }
  const localShops = { [senderTypes.takeoutSeller]: takeoutShops, [senderTypes.lifeSeller]: lifeShops }[type]
  const shop = localShops && db<LocalShop>(localShops).get(id)
  return shop && { name: shop.businessName, picture: shop.logoPic, isSimulated: !shop.ownerId }
}

export function toContact(platform: Platform, participant: ChatParticipant): ConversationRow {
  const profile = findProfile(platform, participant)
  return { id: participant.id, type: participant.type as SenderType, name: profile?.name ?? '', avartar: profile?.picture ?? '' }
}
