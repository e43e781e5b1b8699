import type { Platform } from '../../../platform'
import type { Order } from '../../mall/records/orders'
import { users } from '../../people/records'
import { roomConnectionsOf } from './roomConnections'

/** Announces a purchase in the live rooms through which the goods were bought. */
export function announceOrder(platform: Platform, { userId, lines }: Order) {
  const nickname = platform.db(users).get(userId)?.nickName ?? ''
  for (const { liveId, goods } of lines)
    if (liveId) roomConnectionsOf(platform).broadcast(Number(liveId), 'OrderPlaced', { liveId, nickname, prodName: goods.prodName })
}
