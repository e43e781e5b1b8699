import { afterEach, beforeEach, expect, test } from 'vitest'
import type { LiveFrame, LiveServerFrames } from '@/api/liveFrames'
import { createPlatform, type Platform } from '../../../index'
import { signIn, testCaller } from '../../../testCaller'
import { products } from '../../mall/records/goods'
import { liveBalanceOf } from '../../money/recharges'
import { balanceOf } from '../../money/wallet'
import { demoUser, hashPassword, users } from '../../people/records'
import { givenGifts } from '../records/roomActivity'
import { commissionRateOf } from '../records/windows'
import { contentTypes } from './contentTypes'

const SECOND = 1000
const MINUTE = 60 * SECOND

let platform: Platform
let call: ReturnType<typeof testCaller>
let seller: string
let buyer: string
let newcomer: string
beforeEach(async () => {
  platform = createPlatform({ now: new Date(2026, 4, 1, 12).getTime() })
  call = testCaller(platform)
  ;[seller, buyer, newcomer] = (await Promise.all(
    ['13800000001', '13800000002', '13800000003'].map((phone) => signIn(platform, phone)),
  )) as [string, string, string]
})
afterEach(() => platform.close())

/** A phone with its message socket. `takeMessages` returns the messages of one kind that have arrived since the last call. */
function phone(token: string) {
  let frames: LiveFrame[] = []
  const connection = platform.connect({ send: (text) => frames.push(JSON.parse(text)), close: () => {} })
  connection.onMessage(JSON.stringify({ token, senderType: 1 }))
  return {
    send: (kind?: keyof typeof contentTypes, content?: object) =>
      connection.onMessage(JSON.stringify({ msgType: 4, contentType: kind && contentTypes[kind], content })),
    disconnect: () => connection.onClose(),
    takeMessages<K extends keyof LiveServerFrames>(kind: K): (LiveServerFrames[K] & { sender?: string })[] {
      const found = frames.filter(({ contentType }) => contentType === contentTypes[kind])
      frames = frames.filter((frame) => !found.includes(frame))
      return found.map(({ content, name }) => ({
        ...(typeof content === 'string' ? JSON.parse(content) : content),
        ...(name && { sender: name }),
      }))
    },
    raw: () => frames,
  }
}

const form = { liveTitle: '试播', liveClassId: 1, liveStatus: '0', liveCover: '/uploads/cover.png', canBackPlay: 1, data: [] as object[] }

async function goLive(token = seller, data: object[] = []): Promise<number> {
  const { id } = (await call('POST /live/addLive', { ...form, data }, token)).data
  expect((await call('POST /live/startLive', { id }, token)).code).toBe(200)
  return id
}
/** Turns the streamer's camera on. */
const startCamera = (liveId: number) =>
  platform.liveVideo.connect(platform.liveVideo.open(liveId).pushUrl, { send: () => {}, unsentBytes: () => 0, close: () => {} })!
const listRooms = async (token: string): Promise<{ id: number; nickName: string; likeNum: number; pushUrl?: string }[]> =>
  (await call('POST /live/getLiveList', { pageNum: 1, pageSize: 50 }, token)).data
const soldGoods = () => platform.db(products).find((product) => product.status === 1 && commissionRateOf(product) > 0)!

test('the permission to go live is reviewed, and can be requested again after a refusal', async () => {
  const papers = { idCard1: '/1.png', idCard2: '/2.png', name: '拒绝', idNo: '330106199511180027', phone: '13800000002' }
  const status = async () => (await call('POST /live/user/auth', {}, buyer)).data
  expect((await status()).status).toBe('0')
  expect((await call('POST /live/addLive', form, buyer)).code).toBe(500)
  expect((await call('POST /live/user/auth/apply', { ...papers, idNo: '' }, buyer)).code).toBe(500)
  for (const [name, result] of [
    ['拒绝', '3'],
    ['陈默', '2'],
  ] as const) {
    await call('POST /live/user/auth/apply', { ...papers, name }, buyer)
    expect(await status()).toEqual({ ...papers, name, userId: demoUser.buyer, status: '1' })
    expect((await call('POST /live/user/auth/apply', papers, buyer)).code).toBe(500)
    platform.schedule.advance(MINUTE)
    expect((await status()).status).toBe(result)
  }
  await goLive(buyer)
})

test('viewers find a room from its start to its end, even while paused, but never its push address', async () => {
  const { data } = await call('POST /live/addLive', form, seller)
  const find = async (token = buyer) => (await listRooms(token)).find(({ id }) => id === data.id)
  expect([await find(), (await call('POST /live/getMyLiveRoom', undefined, seller)).data]).toEqual([undefined, null])
  expect((await call('POST /live/getMyLive/preview/1/10', undefined, seller)).rows.some(({ id }: { id: number }) => id === data.id)).toBe(
    false,
  )

  expect((await call('POST /live/startLive', { id: data.id }, buyer)).code).toBe(500)
  await call('POST /live/startLive', { id: data.id }, seller)
  startCamera(data.id)
  expect(await find()).toMatchObject({
    userId: demoUser.seller, userName: '林夏', nickName: '林夏', liveTitle: '试播', liveCover: '/uploads/cover.png',
    liveUrl: expect.stringContaining('/'), likeNum: 0, isFollow: 1, fansNum: 11, followNum: 4, shopId: 1,
  }) // prettier-ignore
  expect(JSON.stringify(await listRooms(buyer))).not.toContain(data.pushUrl)
  expect((await call('POST /live/getMyLiveRoom', undefined, seller)).data).toMatchObject({ ...data, liveStatus: 1 })
  expect((await call('POST /live/addLive', form, seller)).code).toBe(500)

  const [viewer] = [phone(buyer), phone(seller)]
  viewer.send('EnterRoom', { liveId: data.id })
  const setStatus = (status: number, token = seller) => call('POST /live/status/modify', { liveId: data.id, status }, token)
  expect((await setStatus(2, buyer)).code).toBe(500)
  await setStatus(2)
  expect([viewer.takeMessages('LivePaused'), !!(await find())]).toEqual([[{ liveId: data.id }], true])
  platform.schedule.advance(3 * MINUTE)
  // "继续直播" ends the pause as well.
  await call('POST /live/startLive', { id: data.id }, seller)
  expect((await call('POST /live/getMyLiveRoom', undefined, seller)).data.liveStatus).toBe(1)
  platform.schedule.advance(27 * MINUTE)

  for (let times = 0; times < 2; times++) expect((await call('POST /live/closeLive', {}, seller)).code).toBe(200)
  expect([viewer.takeMessages('LiveClose').length, await find()]).toEqual([1, undefined])
  expect((await call('POST /live/msg/data', { liveId: data.id }, seller)).data.live).toEqual({
    startTime: '2026-05-01T12:00:00',
    endTime: '2026-05-01T12:30:00',
    pauseTime: 3,
  })
  // A viewer who returns after the end is told that it is over.
  viewer.send('EnterRoom', { liveId: data.id })
  expect(viewer.takeMessages('LiveClose')).toHaveLength(1)
})

test('a live stream without chat or gifts has none in its records', async () => {
  const liveId = await goLive()
  platform.schedule.advance(MINUTE)
  await call('POST /live/closeLive', {}, seller)
  expect((await call(`GET /live/msg/${liveId}/1/20`, undefined, seller)).data).toEqual([])
  expect([platform.db(givenGifts).count({ liveId }), platform.db(givenGifts).count({ liveId: 1 })]).toEqual([0, 6])
})

test('a live stream without video is paused and unlisted, but links still find it', async () => {
  const [viewer, streamer] = [phone(buyer), phone(seller)]
  const id = await goLive()
  const camera = startCamera(id)
  streamer.send('EnterRoom', { liveId: id })
  viewer.send('EnterRoom', { liveId: id })
  const finds = async (token = buyer, liveId?: number) =>
    (await call('POST /live/getLiveList', { pageNum: 1, pageSize: 50, liveId }, token)).data.some((room: { id: number }) => room.id === id)
  const state = async () => [await finds(), (await call('POST /live/getMyLiveRoom', undefined, seller)).data.liveStatus]
  expect([await finds(seller), await finds(seller, id)]).toEqual([false, true])

  platform.schedule.advance(5 * MINUTE)
  camera.onClose()
  platform.schedule.advance(17 * SECOND)
  expect(await state()).toEqual([true, 1])
  platform.schedule.advance(5 * SECOND)
  expect([await state(), await finds(buyer, id), viewer.takeMessages('LivePaused').length]).toEqual([[false, 2], true, 1])

  await call('POST /live/startLive', { id }, seller)
  expect(await state()).toEqual([true, 1])
  platform.schedule.advance(MINUTE)
  expect(await state()).toEqual([false, 2])
  // The phone starts pushing again by itself.
  startCamera(id)
  platform.schedule.advance(5 * SECOND)
  expect([await state(), viewer.takeMessages('LiveStart').length]).toEqual([[true, 1], 1])
  platform.schedule.advance(5 * MINUTE)
  expect(await state()).toEqual([true, 1])
})

test('blocking a viewer ends the live stream for them alone, and nobody gets their messages', async () => {
  const liveId = await goLive()
  const [streamer, viewer, other] = [phone(seller), phone(buyer), phone(newcomer)]
  for (const one of [streamer, viewer, other]) one.send('EnterRoom', { liveId })
  await call('POST /live/addLiveMic', { liveId }, buyer)
  const [application] = (await call('POST /live/liveMic/1/10', { liveId, type: 1 }, seller)).rows
  await call('POST /live/liveMicChoose', { liveId, liveMicId: application.id }, seller)

  await call('POST /live/block', { type: 4, blockId: demoUser.buyer }, seller)
  expect([viewer, streamer, other].map(({ takeMessages }) => takeMessages('LiveClose').length)).toEqual([1, 0, 0])
  expect([(await call('POST /live/getLiveMicList', { liveId }, seller)).data, other.takeMessages('CoHostLeft').length]).toEqual([[], 1])
  expect(streamer.takeMessages('AudienceCount').at(-1)).toMatchObject({ count: 1 })
  for (const again of [false, true]) {
    if (again) viewer.send('EnterRoom', { liveId })
    viewer.send('RoomChat', { liveId, message: '还在吗' })
  }
  expect([streamer.takeMessages('RoomChat'), viewer.takeMessages('LiveClose').length]).toEqual([[], 1])
})

test('chat, likes, pinned goods and orders reach only the people in the room, and are recorded', async () => {
  const { id: prodId, price, pic, skuList } = soldGoods()
  const liveId = await goLive(seller, [{ prodId }])
  const [streamer, viewer, other] = [phone(seller), phone(buyer), phone(newcomer)]
  for (const one of [streamer, viewer]) one.send('EnterRoom', { liveId })
  other.send('EnterRoom', { liveId: (await listRooms(newcomer)).find(({ id }) => id !== liveId)!.id })
  expect(streamer.takeMessages('AudienceCount').at(-1)).toMatchObject({ liveId, count: 1 })

  viewer.send('RoomChat', { liveId, message: '你好' })
  streamer.send('RoomChat', { liveId, message: '欢迎' })
  other.send('RoomChat', { liveId, message: '从别处来的' })
  viewer.send('RoomChat', { liveId, message: '长'.repeat(51) })
  const talk = [
    { liveId, message: '你好', sender: '陈默' },
    { liveId, message: '欢迎', sender: '林夏' },
  ]
  expect([viewer.takeMessages('RoomChat'), streamer.takeMessages('RoomChat')]).toEqual([talk, talk])

  expect(streamer.takeMessages('LikeCount')).toEqual([{ liveId, likeCount: 0 }])
  await call('POST /live/like', { liveId, likeCount: 1 }, buyer)
  await call('POST /live/like', { liveId, likeCount: 3 }, buyer)
  expect(streamer.takeMessages('LikeCount')).toEqual([
    { liveId, likeCount: 1 },
    { liveId, likeCount: 4 },
  ])

  viewer.send('GoodsPin', { liveId, prodId, pic: '/fake.png', price: 0 })
  expect(viewer.takeMessages('GoodsPin')).toEqual([])
  // A viewer who enters is told that no goods are pinned.
  expect(viewer.takeMessages('GoodsUnpin')).toEqual([{ liveId }])
  streamer.send('GoodsPin', { liveId, prodId, pic, price })
  expect(viewer.takeMessages('GoodsPin')).toEqual([{ liveId, prodId, pic, price }])
  const late = phone(newcomer)
  late.send('EnterRoom', { liveId })
  expect(late.takeMessages('GoodsPin')).toHaveLength(1)
  // The streamer opens the page again.
  streamer.takeMessages('GoodsPin')
  streamer.send()
  streamer.send('EnterRoom', { liveId })
  expect(streamer.takeMessages('GoodsPin')).toEqual([{ liveId, prodId, pic, price }])
  streamer.send('GoodsUnpin', { liveId })
  expect(viewer.takeMessages('GoodsUnpin')).toEqual([{ liveId }])
  late.send()
  late.send('EnterRoom', { liveId })
  expect(late.takeMessages('GoodsPin')).toEqual([])
  late.send()
  expect(viewer.takeMessages('AudienceCount').at(-1)).toMatchObject({ count: 1 })
  expect(
    (await call('POST /product/showcase/list/1/10', { userId: demoUser.seller, isShowcase: 1, liveId }, buyer)).data.data,
  ).toMatchObject([{ id: prodId, totalStocks: skuList.reduce((sum, { actualStocks }) => sum + actualStocks, 0) }])

  const [address] = (await call('GET /user/getAddress', undefined, buyer)).rows
  const skuId = skuList.find(({ actualStocks }) => actualStocks > 0)!.id
  const order = { buyList: [{ skuId, num: 1, liveId }], receiverInfo: { confirm_id: address.id } }
  const { orderNumber } = (await call('POST /order/buy', order, buyer)).data
  expect(streamer.takeMessages('OrderPlaced')).toEqual([])
  await call('POST /order/pay/balance', { orderNumber }, buyer)
  expect(streamer.takeMessages('OrderPlaced')).toMatchObject([{ liveId: String(liveId), nickname: '陈默' }])

  await call('POST /live/closeLive', {}, seller)
  const { now, today } = (await call('POST /live/msg/data', { liveId }, seller)).data
  expect(now).toMatchObject({ viewerCount: 2, viewerFansCount: 1, thumbCount: 4, thumbUserCount: 1, orderCount: 1, presentUserCount: 0 })
  expect(Number(now.money)).toBeGreaterThan(0)
  expect(today.viewerCount).toBeGreaterThanOrEqual(2)
  const past = (await call('POST /live/getMyLive/1/10', { time: 7 }, seller)).rows
  expect(past[0]).toMatchObject({ id: liveId, liveTitle: '试播' })
  const chatOf = async (address: string, token: string) =>
    (await call(`GET /live/msg/${address}${liveId}/1/20`, undefined, token)).data?.map(({ content }: { content: string }) => content)
  expect([await chatOf('', seller), await chatOf('my/', buyer), await chatOf('', buyer)]).toEqual([['你好', '欢迎'], ['你好'], undefined])
})

test('deleted goods are no longer pinned for viewers who enter', async () => {
  const { id: prodId } = soldGoods()
  const liveId = await goLive(seller, [{ prodId }])
  const [streamer, viewer] = [phone(seller), phone(buyer)]
  streamer.send('EnterRoom', { liveId })
  streamer.send('GoodsPin', { liveId, prodId })
  platform.db(products).remove(prodId)
  viewer.send('EnterRoom', { liveId })
  expect([viewer.takeMessages('GoodsPin'), viewer.takeMessages('GoodsUnpin')]).toEqual([[], [{ liveId }]])
})

test('a gift is paid once, shown once and recorded for both sides; unpaid gifts are not shown', async () => {
  const liveId = await goLive()
  const [streamer, viewer] = [phone(seller), phone(buyer)]
  streamer.send('EnterRoom', { liveId })
  const gift = (await call('POST /live/gift/list', {}, buyer)).data.find(({ price }: { price: number }) => price === 18)
  const buy = (giftId = gift.id, number = 1) => call('POST /live/gift/buy', { giftId, number }, buyer)
  const show = () => viewer.send('RoomGift', { ...gift, price: 0, liveId, giftId: gift.id, number: 1 })
  const balances = () => [liveBalanceOf(platform, demoUser.buyer), balanceOf(platform, demoUser.seller)]
  const before = balances()

  expect((await buy()).code).toBe(500) // The buyer is not in a room yet.
  viewer.send('EnterRoom', { liveId })
  show()
  expect([(await buy(gift.id, -3)).code, (await buy(5)).code, balances()]).toEqual([500, 500, before])
  expect((await buy()).code).toBe(200)
  show()
  show()
  const shown = [{ ...gift, liveId, giftId: gift.id, number: 1, sender: '陈默' }]
  expect([streamer.takeMessages('RoomGift'), viewer.takeMessages('RoomGift')]).toEqual([shown, shown])
  expect(balances()).toEqual([before[0]! - 1800, before[1]! + 1800])

  const today = { start: '2026-05-01', end: '2026-05-01' }
  const record = { giftName: gift.name, giftNum: 1, giftPrice: 18, createTime: '2026-05-01 12:00:00' }
  const [received, sent] = [
    await call('POST /live/present/receive/1/20', today, seller),
    await call('POST /live/present/send/1/20', today, buyer),
  ]
  expect([received.rows[0], sent.rows[0]]).toMatchObject([
    { ...record, sendUserName: '陈默' },
    { ...record, receiveUserName: '林夏' },
  ])
  expect((await call('POST /live/present/send/data', today, buyer)).data).toContainEqual({
    imgUrl: gift.imgUrl,
    giftName: gift.name,
    num: expect.any(Number),
    giftPrice: 18,
  })
  expect((await call('POST /live/present/send/1/20', { start: '2026-05-02', end: '2026-05-09' }, buyer)).rows).toEqual([])
  // A second gift does not count the giver twice.
  expect((await buy(1)).code).toBe(200)
  expect((await call('POST /live/msg/data', { liveId }, seller)).data.now.presentUserCount).toBe(1)

  platform.db(users).need(demoUser.buyer, '').minorMode = { phone: '13800000002', passwordHash: hashPassword('1234'), age: 12 }
  const refused = await Promise.all([
    buy(),
    call('POST /live/recharge', { amount: 10 }, buyer),
    call('POST /user/ali/recharge', { amount: 10 }, buyer),
  ])
  expect(refused.map(({ msg }) => msg)).toEqual(Array(3).fill('未成年人模式下无法进行打赏、充值等操作'))
})

test('viewers get a seat by application or invitation, and lose it when they leave', async () => {
  const liveId = await goLive()
  const [streamer, viewer, other] = [phone(seller), phone(buyer), phone(newcomer)]
  for (const one of [streamer, viewer, other]) one.send('EnterRoom', { liveId })
  const seats = async (token = seller) => (await call('POST /live/getLiveMicList', { liveId }, token)).data
  const queue = async () => (await call('POST /live/liveMic/1/10', { liveId, type: 1 }, seller)).rows

  for (let taps = 0; taps < 2; taps++) await call('POST /live/addLiveMic', { liveId }, buyer)
  const [application, ...rest] = await queue()
  expect([application.userNickname, rest, streamer.takeMessages('CoHostApplied').length, await seats()]).toEqual(['陈默', [], 1, []])
  const choose = (token: string) => call('POST /live/liveMicChoose', { liveId, liveMicId: application.id }, token)
  expect([(await choose(buyer)).code, (await choose(seller)).code]).toEqual([500, 200])
  // Only the co-host gets the address for their own video.
  const [own, theirs] = [viewer.takeMessages('CoHostJoined')[0]!, other.takeMessages('CoHostJoined')[0]!]
  expect([typeof own.pushUrl, theirs.pushUrl, theirs.liveUrl]).toEqual(['string', undefined, own.liveUrl])
  expect([(await seats(buyer))[0].pushUrl, (await seats())[0].pushUrl, await queue()]).toEqual([own.pushUrl, undefined, []])

  const free = (await call('POST /live/audience/list', { liveId, page: 1, size: 10 }, seller)).data.data
  expect(free).toMatchObject([{ userId: demoUser.newcomer }])
  const invite = async () => {
    await call('POST /live/inviteLiveMic', { liveId, invitedUserId: demoUser.newcomer }, seller)
    expect(viewer.takeMessages('CoHostInvited')).toEqual([])
    return other.takeMessages('CoHostInvited')[0]!.id
  }
  const answer = async (type: number, token = newcomer) => call('POST /live/selfMicAck', { liveMicId: await invite(), type }, token)
  expect((await answer(1, buyer)).code).toBe(500)
  await answer(0)
  expect((await answer(1)).data).toMatchObject({ userId: demoUser.newcomer, pushUrl: expect.any(String) })
  expect(streamer.takeMessages('CoHostInviteResult').map(({ status }) => status)).toEqual([3, 2])
  expect((await call('POST /live/liveMicEnd', { liveId, liveMicId: own.id }, newcomer)).code).toBe(500)
  expect(await seats()).toHaveLength(2)

  // A short connection loss keeps the seat, a long one frees it.
  other.disconnect()
  platform.schedule.advance(5 * SECOND)
  const again = phone(newcomer)
  again.send('EnterRoom', { liveId })
  platform.schedule.advance(MINUTE)
  expect(await seats()).toHaveLength(2)
  again.disconnect()
  platform.schedule.advance(MINUTE)
  expect((await seats()).map(({ userId }: { userId: number }) => userId)).toEqual([demoUser.buyer])
  viewer.send()
  expect([await seats(), streamer.takeMessages('CoHostLeft').length]).toEqual([[], 2])
  expect((await call('POST /live/userLiveMicEnd', { liveMicId: own.id }, buyer)).code).toBe(200)
})

test('simulated rooms are active while somebody watches, and accept a co-host', async () => {
  const room = (await listRooms(buyer))[0]!
  const viewer = phone(buyer)
  platform.schedule.advance(5 * MINUTE)
  expect((await listRooms(buyer))[0]!.likeNum).toBe(room.likeNum)
  viewer.send('EnterRoom', { liveId: room.id })
  await call('POST /live/addLiveMic', { liveId: room.id }, buyer)
  platform.schedule.advance(2 * MINUTE)
  expect(viewer.takeMessages('RoomChat')).toContainEqual({ liveId: room.id, message: '欢迎陈默来到直播间！', sender: room.nickName })
  for (const kind of ['RoomGift', 'LikeCount', 'OrderPlaced', 'GoodsPin'] as const)
    expect(viewer.takeMessages(kind).length, kind).toBeGreaterThan(1)
  expect(viewer.takeMessages('CoHostJoined')).toMatchObject([{ userId: demoUser.buyer }])
  viewer.send()
  platform.schedule.advance(10 * SECOND)
  const { likeNum } = (await listRooms(buyer))[0]!
  platform.schedule.advance(5 * MINUTE)
  expect((await listRooms(buyer))[0]!.likeNum).toBe(likeNum)
})
