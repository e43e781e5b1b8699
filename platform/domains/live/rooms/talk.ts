import type { Platform } from '../../../platform'
import type { Client } from '../../../sockets'
import { senderTypes } from '../../../sockets'
import { ON_SALE, products } from '../../mall/records/goods'
import { users } from '../../people/records'
import { liveRooms, type LiveRoom } from '../records/lives'
import { liveMessages } from '../records/roomTalk'
import { windowGoods } from '../records/windows'
import { contentTypes } from './contentTypes'
import { showGift } from './gifts'
import { isOpenTo } from './onAir'
import { stageOf } from './stage'

type Fields = Record<string, unknown>

/** Characters, as many as the app's own fields hold. */
const LONGEST = 50
const STREAMERS_LONGEST = 500

/** What people in a room tell it. Who speaks is known by the connection; everybody hears it, the speaker too. */
export function roomTalk(platform: Platform) {
  const { db, sockets, schedule } = platform
  const stage = stageOf(platform)

  const findRoom = (content: Fields) => db(liveRooms).get(Number(content.liveId))
  const nameOf = (userId: number) => db(users).get(userId)?.nickName ?? ''

  function pin(client: Client, room: LiveRoom, only = false) {
    const product = db(products).get(room.pinnedId)
    // Who comes back may still see what was on show before.
    if (!product) return stage.tellOne(client, 'GoodsUnpin', { liveId: room.id })
    const goods = { liveId: room.id, prodId: product.id, pic: product.pic, price: product.price }
    if (only) stage.tellOne(client, 'GoodsPin', goods)
    else stage.tell(room.id, 'GoodsPin', goods)
  }

  function enter(client: Client, content: Fields) {
    const room = findRoom(content)
    if (!room) return
    // Who comes back after the end has not heard of it.
    if (!isOpenTo(platform, client.userId, room)) return stage.tellOne(client, 'LiveClose', null)
    stage.enter(client, room)
    stage.tellOne(client, 'LikeCount', { liveId: room.id, likeCount: room.figures.thumbCount })
    pin(client, room, true)
    if (room.liveStatus === 2 && client.userId !== room.userId) stage.tellOne(client, 'LivePaused', { liveId: room.id })
  }

  function chat(client: Client, room: LiveRoom, content: Fields) {
    const message = String(content.message ?? '').trim()
    if (!message || message.length > (client.userId === room.userId ? STREAMERS_LONGEST : LONGEST)) return
    db(liveMessages).add({ liveId: room.id, userId: client.userId, content: message, createdAt: schedule.now() })
    stage.tell(room.id, 'RoomChat', { liveId: room.id, message }, nameOf(client.userId))
  }

  const ofStreamer: Record<number, (client: Client, room: LiveRoom, content: Fields) => void> = {
    [contentTypes.LiveStart]: (_, { id }) => stage.tell(id, 'LiveStart', { liveId: id }),
    [contentTypes.GoodsPin](client, room, { prodId }) {
      const entry = db(windowGoods).find({ liveId: room.id, prodId: Number(prodId) })
      if (!entry || db(products).get(entry.prodId)?.status !== ON_SALE) return
      room.pinnedId = entry.prodId
      pin(client, room)
    },
    [contentTypes.GoodsUnpin](_, room) {
      room.pinnedId = undefined
      stage.tell(room.id, 'GoodsUnpin', { liveId: room.id })
    },
  }

  sockets.onFrame((frame, client) => {
    if (Number(frame.msgType) !== 4 || client.senderType !== senderTypes.user) return
    const [type, content] = [Number(frame.contentType), Object(frame.content) as Fields]
    if (frame.contentType === undefined) return stage.leave(client)
    if (type === contentTypes.EnterRoom) return enter(client, content)
    const place = stage.placeOf(client)
    if (type === contentTypes.AudienceCount) return place && stage.tellAudience(place, client)

    const room = findRoom(content)
    if (!room) return
    if (room.userId === client.userId) ofStreamer[type]?.(client, room, content)
    if (type === contentTypes.RoomGift) showGift(platform, client.userId, room.id, Number(content.giftId))
    if (type === contentTypes.RoomChat && place === room.id) chat(client, room, content)
  })
}
