import type { Platform } from '../../../platform'
import { isSimulatedAccount, users } from '../../people/records'
import { products } from '../../mall/records/goods'
import { liveRooms, type LiveRoom } from '../records/liveRooms'
import { chatLines, coHosts, liveGifts, liveMessages } from '../records/roomActivity'
import { windowGoods } from '../records/windows'
import { seatsOf } from './coHosts'
import { contentTypes } from './contentTypes'
import { giveGift, showGift } from './gifts'
import { roomConnectionsOf } from './roomConnections'

type RoomEvent = 'chat' | 'like' | 'come' | 'go' | 'gift' | 'order' | 'pin'

/** The events in a simulated room, which repeat endlessly. */
const eventSequence: readonly RoomEvent[] = [
  'chat', 'like', 'come', 'chat', 'pin', 'chat', 'like', 'gift', 'come', 'chat', 'like', 'go', 'chat', 'order', 'chat', 'like', 'come', 'chat', 'go',
] // prettier-ignore
/** Seconds between the events. */
const pauses = [1.2, 2.6, 0.9, 3.4, 1.8, 2.2, 0.7, 2.9]
const greetings = (name: string) => `欢迎${name}来到直播间！`
const ANSWER_DELAY = 2500

/** Simulated rooms are active while somebody watches: made-up viewers come and go, chat, like and give gifts. */
export function simulateAudience(platform: Platform) {
  const { db, schedule, sockets } = platform
  const connections = roomConnectionsOf(platform)
  const seats = seatsOf(platform)
  const turns = new Map<number, number>()
  const activeRooms = new Set<number>()

  const nameOf = (userId: number) => db(users).get(userId)?.nickName ?? ''
  const guestOf = ({ userId }: LiveRoom, turn: number) => {
    const guests = db(users).list((user) => isSimulatedAccount(user) && user.id !== userId)
    return guests[(turn * 3) % guests.length]!.id
  }
  function say(room: LiveRoom, userId: number, message: string) {
    db(liveMessages).add({ liveId: room.id, userId, content: message, createdAt: schedule.now() })
    connections.broadcast(room.id, 'RoomChat', { liveId: room.id, message }, nameOf(userId))
  }
  const goodsOf = ({ id }: LiveRoom, turn: number) => {
    const shown = db(windowGoods).list({ liveId: id })
    return db(products).get(shown[turn % Math.max(1, shown.length)]?.prodId)
  }
  function changeViewerCount(room: LiveRoom, change: number) {
    room.simulatedViewers = Math.max(1, room.simulatedViewers! + change)
    room.figures.viewerCount += Math.max(0, change)
    connections.sendAudienceCount(room.id)
  }

  const events: Record<RoomEvent, (room: LiveRoom, turn: number) => void> = {
    chat: (room, turn) => say(room, guestOf(room, turn), chatLines[(turn * 5 + room.id) % chatLines.length]!),
    like(room, turn) {
      room.figures.thumbCount += 1 + (turn % 6)
      connections.broadcast(room.id, 'LikeCount', { liveId: room.id, likeCount: room.figures.thumbCount })
    },
    come: (room, turn) => changeViewerCount(room, 1 + (turn % 4)),
    go: (room, turn) => changeViewerCount(room, -1 - (turn % 5)),
    gift(room, turn) {
      const gift = liveGifts[(turn * 7) % (liveGifts.length - 1)]!
      const giver = guestOf(room, turn)
      giveGift(platform, giver, room.id, gift.id)
      showGift(platform, giver, room.id, gift.id)
    },
    order(room, turn) {
      const prodName = goodsOf(room, turn)?.prodName
      if (prodName) connections.broadcast(room.id, 'OrderPlaced', { liveId: room.id, nickname: nameOf(guestOf(room, turn)), prodName })
    },
    pin(room, turn) {
      const goods = goodsOf(room, turn)
      if (!goods) return
      room.pinnedId = goods.id
      connections.broadcast(room.id, 'GoodsPin', { liveId: room.id, prodId: goods.id, pic: goods.pic, price: goods.price })
    },
  }

  function scheduleNextEvent(room: LiveRoom) {
    const turn = (turns.get(room.id) ?? room.id) + 1
    turns.set(room.id, turn)
    schedule.after(pauses[turn % pauses.length]! * 1000, () => {
      if (!connections.isOccupied(room.id)) return activeRooms.delete(room.id)
      events[eventSequence[turn % eventSequence.length]!](room, turn)
      scheduleNextEvent(room)
    })
  }

  /** The room, if its streamer is simulated. */
  const findSimulatedRoom = (liveId: number | undefined) => {
    const room = db(liveRooms).get(liveId)
    return room?.clip ? room : undefined
  }

  connections.onEnter((userId, liveId) => {
    const room = findSimulatedRoom(liveId)
    if (!room) return
    schedule.after(ANSWER_DELAY, () => connections.isInside(userId, liveId) && say(room, room.userId, greetings(nameOf(userId))))
    if (!activeRooms.has(liveId)) scheduleNextEvent(room)
    activeRooms.add(liveId)
  })

  // Viewers whose message mentions "连麦" are invited as co-hosts.
  sockets.onFrame(({ contentType, content }, client) => {
    const room = contentType === contentTypes.RoomChat && findSimulatedRoom(connections.roomOfClient(client))
    if (!room || !String(Object(content).message ?? '').includes('连麦')) return
    schedule.after(ANSWER_DELAY, () => {
      if (!connections.isInside(client.userId, room.id) || db(coHosts).find({ liveId: room.id, userId: client.userId })) return
      seats.invite(client.userId, room.id)
    })
  })
}
