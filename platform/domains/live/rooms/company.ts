import type { Platform } from '../../../platform'
import { isNeighbour, users } from '../../people/records'
import { products } from '../../mall/records/goods'
import { liveRooms, type LiveRoom } from '../records/lives'
import { chatLines, coHosts, liveGifts, liveMessages } from '../records/roomTalk'
import { windowGoods } from '../records/windows'
import { seatsOf } from './coHosts'
import { contentTypes } from './contentTypes'
import { giveGift, showGift } from './gifts'
import { stageOf } from './stage'

type Happening = 'chat' | 'like' | 'come' | 'go' | 'gift' | 'order' | 'pin'

/** What goes on in a room, over and over. */
const course: readonly Happening[] = [
  'chat', 'like', 'come', 'chat', 'pin', 'chat', 'like', 'gift', 'come', 'chat', 'like', 'go', 'chat', 'order', 'chat', 'like', 'come', 'chat', 'go',
] // prettier-ignore
/** Seconds between them. */
const pauses = [1.2, 2.6, 0.9, 3.4, 1.8, 2.2, 0.7, 2.9]
const greetings = (name: string) => `欢迎${name}来到直播间！`
const ANSWERS_AFTER = 2500

/** The platform's own rooms live while somebody watches: neighbours come and go, talk, like and give. */
export function roomCompany(platform: Platform) {
  const { db, schedule, sockets } = platform
  const stage = stageOf(platform)
  const seats = seatsOf(platform)
  const turns = new Map<number, number>()
  const busy = new Set<number>()

  const nameOf = (userId: number) => db(users).get(userId)?.nickName ?? ''
  const guestOf = ({ userId }: LiveRoom, turn: number) => {
    const guests = db(users).list((user) => isNeighbour(user) && user.id !== userId)
    return guests[(turn * 3) % guests.length]!.id
  }
  function say(room: LiveRoom, userId: number, message: string) {
    db(liveMessages).add({ liveId: room.id, userId, content: message, createdAt: schedule.now() })
    stage.tell(room.id, 'RoomChat', { liveId: room.id, message }, nameOf(userId))
  }
  const goodsOf = ({ id }: LiveRoom, turn: number) => {
    const shown = db(windowGoods).list({ liveId: id })
    return db(products).get(shown[turn % Math.max(1, shown.length)]?.prodId)
  }
  function crowd(room: LiveRoom, change: number) {
    room.crowd = Math.max(1, room.crowd! + change)
    room.figures.viewerCount += Math.max(0, change)
    stage.tellAudience(room.id)
  }

  const happenings: Record<Happening, (room: LiveRoom, turn: number) => void> = {
    chat: (room, turn) => say(room, guestOf(room, turn), chatLines[(turn * 5 + room.id) % chatLines.length]!),
    like(room, turn) {
      room.figures.thumbCount += 1 + (turn % 6)
      stage.tell(room.id, 'LikeCount', { liveId: room.id, likeCount: room.figures.thumbCount })
    },
    come: (room, turn) => crowd(room, 1 + (turn % 4)),
    go: (room, turn) => crowd(room, -1 - (turn % 5)),
    gift(room, turn) {
      const gift = liveGifts[(turn * 7) % (liveGifts.length - 1)]!
      const giver = guestOf(room, turn)
      giveGift(platform, giver, room.id, gift.id)
      showGift(platform, giver, room.id, gift.id)
    },
    order(room, turn) {
      const prodName = goodsOf(room, turn)?.prodName
      if (prodName) stage.tell(room.id, 'OrderPlaced', { liveId: room.id, nickname: nameOf(guestOf(room, turn)), prodName })
    },
    pin(room, turn) {
      const goods = goodsOf(room, turn)
      if (!goods) return
      room.pinnedId = goods.id
      stage.tell(room.id, 'GoodsPin', { liveId: room.id, prodId: goods.id, pic: goods.pic, price: goods.price })
    },
  }

  function goOn(room: LiveRoom) {
    const turn = (turns.get(room.id) ?? room.id) + 1
    turns.set(room.id, turn)
    schedule.after(pauses[turn % pauses.length]! * 1000, () => {
      if (!stage.isWatched(room.id)) return busy.delete(room.id)
      happenings[course[turn % course.length]!](room, turn)
      goOn(room)
    })
  }

  /** The streamer of the room that somebody is in, when the platform plays them. */
  const hostOf = (liveId: number | undefined) => {
    const room = db(liveRooms).get(liveId)
    return room?.film ? room : undefined
  }

  stage.onEnter((userId, liveId) => {
    const room = hostOf(liveId)
    if (!room) return
    schedule.after(ANSWERS_AFTER, () => stage.isInside(userId, liveId) && say(room, room.userId, greetings(nameOf(userId))))
    if (!busy.has(liveId)) goOn(room)
    busy.add(liveId)
  })

  // Who speaks of sitting beside the streamer is invited.
  sockets.onFrame(({ contentType, content }, client) => {
    const room = contentType === contentTypes.RoomChat && hostOf(stage.placeOf(client))
    if (!room || !String(Object(content).message ?? '').includes('连麦')) return
    schedule.after(ANSWERS_AFTER, () => {
      if (!stage.isInside(client.userId, room.id) || db(coHosts).find({ liveId: room.id, userId: client.userId })) return
      seats.invite(client.userId, room.id)
    })
  })
}
