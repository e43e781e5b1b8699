/** What goes on in live rooms, as it comes and goes on the message socket. */
import type { Id } from '@/core/reply'
import type { CoHostRecord } from './liveCoHosts'
import type { Gift } from './liveGifts'
import type { Amount } from './values'

/** The `contentType` of a frame. Leaving a room has none. */
export const LiveContentType = {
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
} as const

interface OfRoom {
  liveId: Id
}

/** Goods that the streamer is talking about. */
export interface PinnedGoods {
  prodId: Id
  pic: string
  price: Amount
}

/** What rooms hear. */
export interface LiveNews {
  LiveStart: OfRoom
  LiveClose: unknown
  RoomChat: OfRoom & { message: string }
  RoomGift: OfRoom & Gift & { giftId: Id; number: number }
  GoodsPin: OfRoom & PinnedGoods
  GoodsUnpin: OfRoom
  LikeCount: OfRoom & { likeCount: number }
  /** With pictures of some of the viewers. */
  AudienceCount: OfRoom & { count: number; avatars: string[] }
  LivePaused: OfRoom
  OrderPlaced: OfRoom & { nickname: string; prodName: string }
  CoHostJoined: CoHostRecord
  CoHostLeft: CoHostRecord
  CoHostApplied: CoHostRecord
  /** For the invited viewer. */
  CoHostInvited: CoHostRecord
  CoHostAvailability: OfRoom
  CoHostMute: OfRoom
  /** Only `status` 2 has joined. */
  CoHostInviteResult: CoHostRecord
}

/** What people in a room tell the server. It answers by telling the room, themselves included. */
export interface LiveRequests {
  LiveStart: OfRoom
  EnterRoom: OfRoom
  RoomChat: OfRoom & { message: string }
  RoomGift: LiveNews['RoomGift']
  GoodsPin: LiveNews['GoodsPin']
  GoodsUnpin: OfRoom
  AudienceCount: undefined
}

export interface LiveFrame {
  /** 4 from people, 5 from the server about the room's state. */
  msgType: 4 | 5
  contentType?: number
  /** JSON text of the kinds that people send, and of the server's notices; the others come as they are. */
  content?: unknown
  /** Of chat lines and gifts: who sent them. */
  name?: string
}
