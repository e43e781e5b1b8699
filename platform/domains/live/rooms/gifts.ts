import type { GiftRecord, GiftSummaryRow, ReceivedGift, SentGift } from '@/api/liveGifts'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { formatTime } from '../../../times'
import { toCents } from '../../money/cents'
import { liveBalanceOf, adjustLiveBalance, refuseInMinorMode } from '../../money/recharges'
import { adjustBalance } from '../../money/wallet'
import { users } from '../../people/records'
import { isOpen, liveRooms } from '../records/liveRooms'
import { givenGifts, liveGifts, type GivenGift } from '../records/roomActivity'
import { roomConnectionsOf } from './roomConnections'

const toDay = (time: number) => new Date(time).toLocaleDateString('sv-SE')

const giftOf = ({ giftId }: Pick<GivenGift, 'giftId'>) => liveGifts.find(({ id }) => id === giftId)!

/** Records a gift and pays the streamer. The giver has already been charged. */
export function giveGift(platform: Platform, giverId: number, liveId: number, giftId: number): GivenGift {
  const { db, schedule } = platform
  const { userId: receiverId, figures } = db(liveRooms).need(liveId, '直播间不存在')
  const { name, price } = giftOf({ giftId })
  if (!db(givenGifts).find({ liveId, giverId })) figures.presentUserCount += 1
  adjustBalance(platform, receiverId, toCents(price), 1, `直播礼物 ${name}`)
  return db(givenGifts).add({ liveId, giftId, number: 1, giverId, receiverId, isShown: false, createdAt: schedule.now() })
}

/** Shows a gift to the room, once, and only if it was paid for. */
export function showGift(platform: Platform, giverId: number, liveId: number, giftId: number) {
  const { db } = platform
  const given = db(givenGifts).find({ giverId, liveId, giftId, isShown: false })
  if (!given) return
  given.isShown = true
  roomConnectionsOf(platform).broadcast(
    liveId,
    'RoomGift',
    { ...giftOf(given), liveId, giftId, number: 1 },
    db(users).get(giverId)?.nickName,
  )
}

/** Gifts in live rooms: the list, purchases, and the records of givers and receivers. */
export function serveRoomGifts(platform: Platform) {
  const { api, db } = platform

  api.post('/live/gift/list', 'user', () => ok(liveGifts))

  // The gift goes to the streamer of the room that the buyer is in.
  api.post('/live/gift/buy', 'user', ({ user, number }) => {
    refuseInMinorMode(user)
    const gift = liveGifts.find(({ id }) => id === number('giftId'))
    if (!gift || number('number') !== 1) throw refuse('礼物不存在')
    const room = db(liveRooms).get(roomConnectionsOf(platform).roomOfUser(user.id))
    if (!room || !isOpen(room)) throw refuse('您不在直播间，请重新进入后再试')
    if (room.userId === user.id) throw refuse('不能给自己送礼物')
    const price = toCents(gift.price)
    if (liveBalanceOf(platform, user.id) < price) throw refuse('余额不足，请充值')
    adjustLiveBalance(platform, user.id, -price)
    giveGift(platform, user.id, room.id, gift.id)
    return ok(null, '礼物已送达~')
  })

  const sides = {
    receive: (userId: number) => ({ receiverId: userId }),
    send: (userId: number) => ({ giverId: userId }),
  }

  /** Latest first. The days `start` and `end` are included. */
  function listGiven(side: keyof typeof sides, { user, text }: Call<'user'>): GivenGift[] {
    const [start, end] = [text('start'), text('end') || '9']
    return db(givenGifts)
      .list(sides[side](user.id))
      .filter(({ createdAt }) => toDay(createdAt) >= start && toDay(createdAt) <= end)
      .sort((a, b) => b.createdAt - a.createdAt)
  }

  const toRecord = (given: GivenGift): GiftRecord => {
    const { name, price } = giftOf(given)
    return { id: given.id, giftName: name, giftNum: given.number, giftPrice: price, createTime: formatTime(given.createdAt) }
  }

  api.post('/live/present/receive/:pageNum/:pageSize', 'user', (call) =>
    rows(listGiven('receive', call), call, (given): ReceivedGift => {
      const { nickName, avatar } = db(users).need(given.giverId, '')
      return { ...toRecord(given), sendUserName: nickName, senderUserImg: avatar }
    }),
  )
  api.post('/live/present/send/:pageNum/:pageSize', 'user', (call) =>
    rows(listGiven('send', call), call, (given): SentGift => {
      const { nickName, avatar } = db(users).need(given.receiverId, '')
      return { ...toRecord(given), receiveUserName: nickName, receiveUserImg: avatar }
    }),
  )

  for (const side of ['receive', 'send'] as const)
    api.post(`/live/present/${side}/data`, 'user', (call) => {
      const counts = new Map<number, number>()
      for (const { giftId, number } of listGiven(side, call)) counts.set(giftId, (counts.get(giftId) ?? 0) + number)
      const summary = liveGifts.filter(({ id }) => counts.has(id))
      return ok(
        summary.map(({ id, name, imgUrl, price }): GiftSummaryRow => ({ imgUrl, giftName: name, num: counts.get(id)!, giftPrice: price })),
      )
    })
}
