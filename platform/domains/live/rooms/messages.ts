import type { Platform } from '../../../platform'
import type { Client } from '../../../sockets'
import { senderTypes } from '../../../sockets'
import { ON_SALE, products } from '../../mall/records/goods'
import { users } from '../../people/records'
import { liveRooms, type LiveRoom } from '../records/liveRooms'
import { liveMessages } from '../records/roomActivity'
import { windowGoods } from '../records/windows'
import { contentTypes } from './contentTypes'
import { showGift } from './gifts'
import { canWatch } from './onAir'
import { roomConnectionsOf } from './roomConnections'

type Fields = Record<string, unknown>

/** Maximum length of chat messages, as in the app's input fields. */
const MAX_LENGTH = 50
const STREAMER_MAX_LENGTH = 500

/** Messages from people in a room. The connection tells who sends them, and everybody receives them, the sender included. */
export function serveRoomMessages(platform: Platform) {
  const { db, sockets, schedule } = platform
  const connections = roomConnectionsOf(platform)

  const findRoom = (content: Fields) => db(liveRooms).get(Number(content.liveId))
  const nameOf = (userId: number) => db(users).get(userId)?.nickName ?? ''

  function sendPinnedGoods(client: Client, room: LiveRoom, isForClientOnly = false) {
    const product = db(products).get(room.pinnedId)
    // The page of a returning viewer may still show goods that were pinned before.
    if (!product) return connections.sendToClient(client, 'GoodsUnpin', { liveId: room.id })
    const goods = { liveId: room.id, prodId: product.id, pic: product.pic, price: product.price }
    if (isForClientOnly) connections.sendToClient(client, 'GoodsPin', goods)
    else connections.broadcast(room.id, 'GoodsPin', goods)
  }

  function enter(client: Client, content: Fields) {
    const room = findRoom(content)
    if (!room) return
    // A viewer who returns after the end has missed the message about it.
    if (!canWatch(platform, client.userId, room)) return connections.sendToClient(client, 'LiveClose', null)
    connections.enter(client, room)
    connections.sendToClient(client, 'LikeCount', { liveId: room.id, likeCount: room.figures.thumbCount })
    sendPinnedGoods(client, room, true)
    if (room.liveStatus === 2 && client.userId !== room.userId) connections.sendToClient(client, 'LivePaused', { liveId: room.id })
  }

  function chat(client: Client, room: LiveRoom, content: Fields) {
    const message = String(content.message ?? '').trim()
    if (!message || message.length > (client.userId === room.userId ? STREAMER_MAX_LENGTH : MAX_LENGTH)) return
    db(liveMessages).add({ liveId: room.id, userId: client.userId, content: message, createdAt: schedule.now() })
    connections.broadcast(room.id, 'RoomChat', { liveId: room.id, message }, nameOf(client.userId))
  }

  const streamerHandlers: Record<number, (client: Client, room: LiveRoom, content: Fields) => void> = {
    [contentTypes.LiveStart]: (_, { id }) => connections.broadcast(id, 'LiveStart', { liveId: id }),
    [contentTypes.GoodsPin](client, room, { prodId }) {
      const entry = db(windowGoods).find({ liveId: room.id, prodId: Number(prodId) })
      if (!entry || db(products).get(entry.prodId)?.status !== ON_SALE) return
      room.pinnedId = entry.prodId
      sendPinnedGoods(client, room)
    },
    [contentTypes.GoodsUnpin](_, room) {
      room.pinnedId = undefined
      connections.broadcast(room.id, 'GoodsUnpin', { liveId: room.id })
    },
  }

  sockets.onFrame((frame, client) => {
    if (Number(frame.msgType) !== 4 || client.senderType !== senderTypes.user) return
    const [type, content] = [Number(frame.contentType), Object(frame.content) as Fields]
    if (frame.contentType === undefined) return connections.leave(client)
    if (type === contentTypes.EnterRoom) return enter(client, content)
    const roomId = connections.roomOfClient(client)
    if (type === contentTypes.AudienceCount) return roomId && connections.sendAudienceCount(roomId, client)

    const room = findRoom(content)
    if (!room) return
    if (room.userId === client.userId) streamerHandlers[type]?.(client, room, content)
    if (type === contentTypes.RoomGift) showGift(platform, client.userId, room.id, Number(content.giftId))
    if (type === contentTypes.RoomChat && roomId === room.id) chat(client, room, content)
  })
}
