import type { Platform } from '../../../platform'
import type { Order } from '../../mall/records/orders'
import { users } from '../../people/records'
import { stageOf } from './stage'

/** Tells the rooms through which goods were bought. */
export function announceOrder(platform: Platform, { userId, lines }: Order) {
  const nickname = platform.db(users).get(userId)?.nickName ?? ''
  for (const { liveId, goods } of lines)
    if (liveId) stageOf(platform).tell(Number(liveId), 'OrderPlaced', { liveId, nickname, prodName: goods.prodName })
}
