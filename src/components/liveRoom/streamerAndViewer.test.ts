import { expect, onTestFinished, test, vi } from 'vitest'
import { isOpen, liveRooms, type LiveRoom } from '~platform/domains/live/records/liveRooms'
import { coHosts } from '~platform/domains/live/records/roomActivity'
import { contentTypes } from '~platform/domains/live/rooms/contentTypes'
import { roomConnectionsOf } from '~platform/domains/live/rooms/roomConnections'
import { products } from '~platform/domains/mall/records/goods'
import { follows } from '~platform/domains/people/relations'
import { demoUser, users } from '~platform/domains/people/records'
import { createPlatform, type Platform } from '~platform/index'
import { signIn, testCaller } from '~platform/testCaller'
import { openPage, type Screen } from '~test/page'

/** Resolves once the server has the viewer in the room. */
const waitForEntry = (platform: Platform, liveId: number) =>
  vi.waitFor(() => expect(roomConnectionsOf(platform).roomOfUser(demoUser.buyer)).toBe(liveId), 20_000)

/**
 * A live stream of the demo seller with two products, watched by the demo buyer. The streamer acts over a connection of their
 * own.
 */
async function watch() {
  const platform = createPlatform()
  const call = testCaller(platform)
  const seller = await signIn(platform, '13800000001')
  const goods = platform.db(products).list({ status: 1 }).slice(3, 5)
  const data = goods.map(({ id, shopId }) => ({ prodId: id, businessId: shopId }))
  const form = { liveTitle: '春茶开采', liveCover: '/a.png', liveClassId: 1, city: '宁波市', data }
  const { id: liveId } = (await call('POST /live/addLive', form, seller)).data as { id: number }
  await call('POST /live/startLive', { id: liveId }, seller)
  platform.db(follows).removeAll({ userId: demoUser.buyer, followedId: demoUser.seller })

  const connection = platform.connect({ send() {}, close() {} })
  connection.onMessage(JSON.stringify({ token: seller, senderType: 1 }))
  const sendAsStreamer = (kind: keyof typeof contentTypes, content: object = {}) =>
    connection.onMessage(JSON.stringify({ msgType: 4, contentType: contentTypes[kind], content: { liveId, ...content } }))
  sendAsStreamer('EnterRoom')
  const screen = await openPage(`/pagesA/live/liveDetailPage/index?ids=${liveId}`, { platform })
  await waitForEntry(platform, liveId)
  return {
    screen,
    platform,
    liveId,
    goods,
    sendAsStreamer,
    callAsStreamer: (address: string, body?: object) => call(address, body, seller),
  }
}

test('what the streamer says, shows and does reaches the viewer’s screen', async () => {
  const { screen, liveId, goods, sendAsStreamer, callAsStreamer } = await watch()
  expect(screen.text()).toMatch(/林夏\s*1本场点赞[^]*宁波市/)
  sendAsStreamer('RoomChat', { message: '欢迎来茶山' })
  await screen.see('林夏：欢迎来茶山')

  const [first, second] = goods
  sendAsStreamer('GoodsPin', { prodId: first!.id })
  await screen.see(`￥${first!.price}`)
  sendAsStreamer('GoodsPin', { prodId: second!.id })
  await screen.tap(`正在讲解的商品，￥${second!.price}`)
  expect(screen.route().query).toEqual({ ids: `${second!.id}`, liveId: `${liveId}` })
  await screen.back()
  sendAsStreamer('GoodsUnpin')
  await screen.gone('正在讲解')

  await callAsStreamer('POST /live/status/modify', { liveId, status: 2 })
  await screen.see('直播暂停中，请稍候')
  await callAsStreamer('POST /live/status/modify', { liveId, status: 1 })
  sendAsStreamer('LiveStart')
  await screen.gone('直播暂停中，请稍候')
  await callAsStreamer('POST /live/closeLive')
  await vi.waitFor(() => expect(screen.toasts().at(-1)).toMatch(/林夏.*直播已关闭/))
})

test('following the streamer from the room follows them and nobody else', async () => {
  const { screen, platform } = await watch()
  const before = platform.db(follows).list({ userId: demoUser.buyer })
  await screen.tap('关注')
  await screen.gone(/^关注$/m)
  const added = platform.db(follows).list({ userId: demoUser.buyer }).slice(before.length)
  expect(added).toMatchObject([{ followedId: demoUser.seller }])
})

/** The small picture next to the large one. */
const smallPicture = (screen: Screen) => screen.query('.is-top [data-room]:not([inert]) [aria-label$=的画面]')!

test('announces a co-host by name, and does not mistake them for the viewer', async () => {
  const platform = createPlatform()
  const hasOneGuest = ({ id }: LiveRoom) => platform.db(coHosts).count({ liveId: id, state: 'seated' }) === 1
  const room = platform.db(liveRooms).find((room) => isOpen(room) && hasOneGuest(room))!
  const screen = await openPage(`/pagesA/live/liveDetailPage/index?ids=${room.id}`, { platform })
  await waitForEntry(platform, room.id)
  await screen.tap(smallPicture(screen))
  await screen.see('当前画面')
  // The streamer and the co-host have swapped places.
  expect(smallPicture(screen).textContent).toBe(platform.db(users).get(room.userId)!.nickName)
  const content = { id: 77, liveId: room.id, userId: 9, userNickname: '周宁', userPic: '' }
  platform.sockets.sendTo(1, demoUser.buyer, JSON.stringify({ msgType: 4, contentType: contentTypes.CoHostJoined, content, name: '周宁' }))
  await screen.see(/周宁.*已加入连麦/s)
  expect(screen.toasts()).toEqual([])
})

test.each([
  ['美颜', '滤镜'],
  ['直播设置', '直播封面'],
])('before a live stream starts, "%s" opens its panel, and the back key closes it', async (name, shown) => {
  window.orvaneShell = { permissionState: async () => 'granted', requestPermission: async () => 'granted' }
  onTestFinished(() => void delete window.orvaneShell)
  const screen = await openPage('/pagesA/live/publish/publish?mode=live', { as: 'seller' })
  await screen.tap(name)
  await screen.see(shown)
  await screen.back()
  await screen.gone(shown)
})
