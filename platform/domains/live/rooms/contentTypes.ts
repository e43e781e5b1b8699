import type { LiveContentType } from '@/api/liveFrames'

/** The `contentType` of messages in a live room. */
export const contentTypes: typeof LiveContentType = {
  LiveStart: 1,
  LiveClose: 2,
  EnterRoom: 3,
  RoomChat: 5,
  RoomGift: 6,
  GoodsPin: 7,
  GoodsUnpin: 8,
  LikeCount: 9,
  AudienceCount: 10,
  LivePaused: 11,
  OrderPlaced: 12,
  CoHostJoined: 13,
  CoHostLeft: 14,
  CoHostApplied: 15,
  CoHostInvited: 16,
  CoHostAvailability: 17,
  CoHostMute: 18,
  CoHostInviteResult: 19,
}
