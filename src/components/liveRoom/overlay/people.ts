/** The people in a live room, as their profile cards show them. */
import type { LiveRoom } from '@/api/liveRooms'
import { followUser, unfollowUser } from '@/api/relations'
import type { OtherUserInfo } from '@/api/user'
import type { Flag } from '@/api/values'
import { succeeds, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import type { ShownShop } from './PersonShop.vue'

export interface ShownPerson {
  userId: Id
  avatar: string
  nickName: string
  fans: number
  follow: number
  isFollow: Flag
  shop?: ShownShop
}

/** Room records hold no score for the shop, so every streamer's shop shows four stars. */
const STREAMERS_SCORE = 4

export const streamerOf = ({ userId, userAvatar, nickName, fansNum, followNum, isFollow, shopId }: LiveRoom): ShownPerson => ({
  userId,
  nickName,
  isFollow,
  avatar: userAvatar,
  fans: fansNum,
  follow: followNum,
  shop: shopId ? { id: shopId, name: 'TA的店铺', score: STREAMERS_SCORE, fans: fansNum } : undefined,
})

export function coHostOf({ businessList, ...person }: OtherUserInfo): ShownPerson {
  const [shop] = businessList ?? []
  return { ...person, shop: shop && { id: shop.id, name: shop.businessName, score: Number(shop.businessScore) || 0, fans: shop.fans } }
}

/** Follows or unfollows a user. Resolves with true once the server has accepted it. */
export async function changeFollow(userId: Id, follows: boolean): Promise<boolean> {
  const isDone = await succeeds((follows ? followUser : unfollowUser)({ followId: userId }))
  if (isDone) toast(follows ? '关注成功' : '已取消关注')
  return isDone
}
