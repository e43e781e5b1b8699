/** Messages about live rooms, as sent and received over the message socket. */
import type { Id } from '@/core/reply'
import type { CoHostRecord } from './liveCoHosts'
import type { Gift } from './liveGifts'
import type { Amount } from './values'

/** The `contentType` of a frame. The frame for leaving a room has none. */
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

interface RoomReference {
  liveId: Id
}

/** The product that the streamer is presenting. */
export interface PinnedGoods {
  prodId: Id
  pic: string
  price: Amount
}

/** Frames that the server sends, with their content. */
export interface LiveServerFrames {
  LiveStart: RoomReference
  LiveClose: unknown
  RoomChat: RoomReference & { message: string }
  RoomGift: RoomReference & Gift & { giftId: Id; number: number }
  GoodsPin: RoomReference & PinnedGoods
  GoodsUnpin: RoomReference
  LikeCount: RoomReference & { likeCount: number }
  /** With the avatars of some of the viewers. */
  AudienceCount: RoomReference & { count: number; avatars: string[] }
  LivePaused: RoomReference
  OrderPlaced: RoomReference & { nickname: string; prodName: string }
  CoHostJoined: CoHostRecord
  CoHostLeft: CoHostRecord
  CoHostApplied: CoHostRecord
  /** Sent to the invited viewer. */
  CoHostInvited: CoHostRecord
  CoHostAvailability: RoomReference
  CoHostMute: RoomReference
  /** Only `status` 2 means that the viewer has joined. */
  CoHostInviteResult: CoHostRecord
}

/** Frames that the app sends, with their content. The server responds by notifying the room, including the sender. */
export interface LiveClientFrames {
  LiveStart: RoomReference
  EnterRoom: RoomReference
  RoomChat: RoomReference & { message: string }
  RoomGift: LiveServerFrames['RoomGift']
  GoodsPin: LiveServerFrames['GoodsPin']
  GoodsUnpin: RoomReference
  AudienceCount: undefined
}

export interface LiveFrame {
  /** 4 for frames from or about people, 5 for the server's notices about the room's state. */
  msgType: 4 | 5
  contentType?: number
  /** An object or its JSON text, depending on the kind of frame. */
  content?: unknown
  /** The sender's name, for chat messages and gifts. */
  name?: string
}
