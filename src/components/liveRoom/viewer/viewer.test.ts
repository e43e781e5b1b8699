import { expect, onTestFinished, test, vi } from 'vitest'
import { LiveContentType, type LiveServerFrames } from '@/api/liveFrames'
import { closeSocket } from '@/core/messageSocket'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { createPlatform, type Platform } from '~platform/index'
import { isOpen, liveRooms } from '~platform/domains/live/records/liveRooms'
import { coHosts, givenGifts, liveMessages } from '~platform/domains/live/records/roomActivity'
import { roomConnectionsOf } from '~platform/domains/live/rooms/roomConnections'
import { blocks, follows, isFollowing } from '~platform/domains/people/relations'
import { demoUser } from '~platform/domains/people/records'
import { liveBalanceOf } from '~platform/domains/money/recharges'
import { signIn, testCaller } from '~platform/testCaller'
import { touch } from '~test/mountComponent'
import { openPage, type Screen } from '~test/page'
import { deadButtons } from '~test/visibleText'

const PAGE = '/pagesA/live/liveDetailPage/index'
const buyer = demoUser.buyer

const shownRoom = (screen: Screen) => Number(screen.query('.is-top [data-room]:not([inert])')?.dataset.room)
const roomOf = ({ platform }: Screen) => roomConnectionsOf(platform).roomOfUser(buyer)
/** Resolves once the server has the viewer in the room on screen. */
async function waitForEntry(screen: Screen) {
  await vi.waitFor(() => expect(roomOf(screen)).toBe(shownRoom(screen)), 20_000)
  return shownRoom(screen)
}
const listOpenRooms = (platform: Screen['platform']) => {
  const open = platform.db(liveRooms).list(isOpen)
  return open.sort((a, b) => b.startsAt - a.startsAt)
}

function close(platform: Platform, room: ReturnType<typeof listOpenRooms>[number]) {
  room.liveStatus = 3
  roomConnectionsOf(platform).close(room.id)
}

async function swipe(screen: Screen, way: 'up' | 'down') {
  const viewer = screen.query('.is-top .viewer')!
  const places = way === 'up' ? [400, 360, 280, 200] : [200, 280, 360, 400]
  touch(viewer, 'touchstart', [100, places[0]!])
  for (const y of places.slice(1)) touch(viewer, 'touchmove', [100, y])
  touch(viewer, 'touchend', [100, places.at(-1)!])
  await screen.settle()
}

/** A live stream of the demo seller, who has a shop. */
async function openSellersRoom(platform: Platform) {
  const call = testCaller(platform)
  const seller = await signIn(platform, '13800000001')
  const form = { liveTitle: '连麦试试', liveCover: '/a.png', liveClassId: 1, city: '宁波市' }
  const { id } = (await call('POST /live/addLive', form, seller)).data
  await call('POST /live/startLive', { id }, seller)
  return { call, seller, room: platform.db(liveRooms).get(id)! }
}

/** Sends a message to the viewer, whatever room they are in. */
function sendToViewer<Kind extends keyof LiveServerFrames>({ platform }: Screen, kind: Kind, content: LiveServerFrames[Kind], msgType = 4) {
  platform.sockets.sendTo(1, buyer, JSON.stringify({ msgType, contentType: LiveContentType[kind], content, name: '路人' }))
}

test('entering a room likes it once; the viewer is in one room at a time, and in none while another page is open', async () => {
  const screen = await openPage(PAGE)
  const [first, second] = listOpenRooms(screen.platform)
  expect(await waitForEntry(screen)).toBe(first!.id)
  const likes = () => screen.sent.to('/live/like').map(({ body }) => body.liveId)
  await swipe(screen, 'up')
  expect(await waitForEntry(screen)).toBe(second!.id)
  expect(likes()).toEqual([first!.id, second!.id])

  await screen.tap('商品')
  await screen.tap('购物车')
  await vi.waitFor(() => expect(roomOf(screen)).toBeUndefined())
  await screen.back()
  expect(await waitForEntry(screen)).toBe(second!.id)
  expect(likes()).toHaveLength(2)
  // The sheet is still open, so the first press closes it.
  await screen.back()
  expect(screen.route().path).toBe(PAGE)
  await screen.back()
  await vi.waitFor(() => expect(roomOf(screen)).toBeUndefined())
})

test('ignores messages of other rooms, and keeps the pinned goods after a visit to their page', async () => {
  const screen = await openPage(PAGE)
  const liveId = await waitForEntry(screen)
  const other = liveId + 1
  const seat = { id: 1, liveId: other, userId: buyer, userNickname: '别处的嘉宾', userPic: '' }
  const goods = { prodId: 5, pic: '/a.png', price: 77 }
  sendToViewer(screen, 'RoomChat', { liveId: other, message: '别处的话' })
  sendToViewer(screen, 'GoodsPin', { liveId: other, ...goods })
  sendToViewer(screen, 'AudienceCount', { liveId: other, count: 8765, avatars: [] }, 5)
  sendToViewer(screen, 'LivePaused', { liveId: other }, 5)
  sendToViewer(screen, 'CoHostJoined', seat)
  sendToViewer(screen, 'CoHostInvited', seat)
  sendToViewer(screen, 'RoomChat', { liveId, message: '这里的话' })
  await screen.see('路人：这里的话')
  sendToViewer(screen, 'OrderPlaced', { liveId, nickname: '买家', prodName: '龙井' })
  await screen.see('买家 下单了 龙井')
  expect(screen.text()).not.toMatch(/别处|8765|77|暂停|邀请你连线/)
  sendToViewer(screen, 'GoodsPin', { liveId, ...goods })
  await screen.see('￥77')
  await screen.tap('收起商品')
  expect([screen.text().includes('￥77'), screen.route().path]).toEqual([false, PAGE])
  sendToViewer(screen, 'GoodsPin', { liveId, ...goods })
  await screen.see('￥77')
  sendToViewer(screen, 'LikeCount', { liveId, likeCount: 9876 })
  await screen.tap('正在讲解的商品，￥77')
  expect(screen.route()).toMatchObject({ path: '/pages/commodity/index', query: { ids: '5', liveId: String(liveId) } })
  // Without a connection, the last known state is shown.
  closeSocket()
  await screen.back()
  expect(screen.text()).toMatch(/9876本场点赞[^]*￥77/)
})

test('shows the viewer’s message once the room has it, and scrolls down to it', async () => {
  const screen = await openPage(PAGE)
  const liveId = await waitForEntry(screen)
  const chat = screen.query('[aria-label=聊天]')!
  chat.scrollTop = -100
  chat.dispatchEvent(new Event('scroll'))
  sendToViewer(screen, 'RoomChat', { liveId, message: '刚来' })
  await screen.see(/\d+条新消息/)
  await screen.tap('说点什么…')
  await screen.tap('发送')
  expect(screen.toasts()).toEqual(['请输入内容'])
  await screen.type('请输入内容', '茶叶怎么保存？')
  await screen.tap('发送')
  await screen.see('陈默：茶叶怎么保存？')
  expect(screen.platform.db(liveMessages).list({ liveId, userId: buyer })).toMatchObject([{ content: '茶叶怎么保存？' }])

  // A message that is still waiting for the connection does not close a sheet that was opened meanwhile.
  closeSocket()
  await screen.tap('说点什么…')
  await screen.type('请输入内容', '谢谢')
  await screen.tap('发送')
  await screen.back()
  await screen.tap('送礼物')
  await screen.see('陈默：谢谢')
  expect(screen.text()).toContain('余额')
})

test('a seller who follows a shared link from a shop’s console can talk in the room', async () => {
  const screen = await openPage('/pagesA/takeoutSeller/index', { as: 'seller' })
  nav.push(PAGE)
  await screen.tap('说点什么…')
  await screen.type('请输入内容', '茶叶怎么保存？')
  await screen.tap('发送')
  await screen.see('林夏：茶叶怎么保存？')
})

test('pays for a gift and announces it, and does not order one that costs more than the balance', async () => {
  let balance: string | number = '9'
  const screen = await openPage(PAGE, {
    before({ reply }) {
      reply('/live/user/balance', () => ({ code: 200, data: balance }))
      const gifts = [{ id: 1, name: '玫瑰', price: '10', imgUrl: '', svgaUrl: '/static/missing.svga' }]
      reply('/live/gift/list', { code: 200, data: gifts })
    },
  })
  const liveId = await waitForEntry(screen)
  await screen.tap('送礼物')
  await screen.see('余额：9')
  await screen.tap('玫瑰')
  await screen.tap('赠送')
  expect(screen.toasts()).toEqual(['余额不足，请充值'])
  expect(screen.sent.to('/live/gift/buy')).toEqual([])

  await screen.back()
  balance = 10
  await screen.tap('送礼物')
  await screen.see('余额：10')
  screen.reply('/live/gift/buy', { code: 900, msg: '礼物已下架' }, { once: true })
  await screen.tap('赠送')
  expect(screen.toasts().at(-1)).toBe('礼物已下架')
  balance = 3
  await screen.tap('赠送')
  expect(screen.toasts().at(-1)).toBe('礼物已送达~')
  await screen.see('余额：3')
  await screen.see('陈默 送出 玫瑰')
  expect(screen.platform.db(givenGifts).list({ liveId })).toMatchObject([{ giverId: buyer, giftId: 1, isShown: true }])
})

test('buys gifts one at a time, and does not pay again for a gift whose reply was lost', async () => {
  const screen = await openPage(PAGE)
  const liveId = await waitForEntry(screen)
  const { platform } = screen
  const given = () => platform.db(givenGifts).list({ liveId, giverId: buyer }).map(({ isShown }) => isShown) // prettier-ignore
  const before = liveBalanceOf(platform, buyer)
  await screen.tap('送礼物')
  await screen.tap('皇冠')
  const give = screen.button('赠送')!
  const arrive = screen.hold('/live/gift/buy', { code: 500, msg: '服务器繁忙' })
  for (let taps = 0; taps < 3; taps++) give.click()
  await arrive()
  expect(screen.toasts()).toContain('服务器繁忙')
  // The purchases queued behind the failed one are not sent.
  expect([screen.sent.to('/live/gift/buy').length, liveBalanceOf(platform, buyer)]).toEqual([1, before])

  for (let taps = 0; taps < 2; taps++) give.click()
  await vi.waitFor(() => expect(given()).toEqual([true, true]))

  // The balance shows that the gift was paid for: at once, or with the next tap if the balance did not load.
  screen.loseReply('/live/gift/buy')
  await screen.tap(give)
  await vi.waitFor(() => expect(given()).toEqual([true, true, true]))
  screen.loseReply('/live/gift/buy')
  screen.fail('/live/user/balance')
  await screen.tap(give)
  expect(given()).toEqual([true, true, true, false])
  screen.reply('/live/user/balance', () => ({ code: 200, data: liveBalanceOf(platform, buyer) / 100 }))
  await screen.tap(give)
  await vi.waitFor(() => expect(given()).toEqual([true, true, true, true]))
  expect([screen.sent.to('/live/gift/buy').length, liveBalanceOf(platform, buyer)]).toEqual([5, before - 4 * 990])
})

test('a viewer applies for a seat, gets it once the streamer agrees, and loses it on leaving the room', async () => {
  const platform = createPlatform()
  const { call, seller, room } = await openSellersRoom(platform)
  const turnCamera = vi.fn()
  const camera = {
    startPreview: async () => {},
    start: async () => true,
    pause() {},
    resume() {},
    stop() {},
    release() {},
    update: turnCamera,
  }
  window.orvaneShell = { permissionState: async () => 'granted', openLivePusher: () => camera }
  onTestFinished(() => void delete window.orvaneShell)

  const screen = await openPage(PAGE, { platform })
  expect(await waitForEntry(screen)).toBe(room.id)
  await screen.tap('连麦')
  await screen.see('0人正在等待')
  await screen.tap('申请连麦')
  await screen.see('1人正在等待')
  expect(screen.text()).toContain('1陈默\n1分钟内\n已申请，等待主播同意')
  const application = platform.db(coHosts).find({ liveId: room.id, userId: buyer })!
  await call('POST /live/liveMicChoose', { liveId: room.id, liveMicId: application.id }, seller)
  await screen.see('您已加入连麦')
  await screen.gone('人正在等待')
  await screen.tap('申请连线')
  expect(screen.toasts().at(-1)).toBe('您已加入连线，请勿重复申请')
  await screen.tap('连麦')
  await screen.tap('翻转镜头')
  await vi.waitFor(() => expect(turnCamera.mock.lastCall).toEqual([{ frontCamera: false }]))
  await screen.back()

  await swipe(screen, 'up')
  await waitForEntry(screen)
  expect(platform.db(coHosts).find({ liveId: room.id, userId: buyer })).toBeUndefined()
  expect(screen.query('[aria-label=聊天]')!.textContent).not.toContain('连麦')
})

test('dismissing an invitation declines it, and the next one can be accepted', async () => {
  window.orvaneShell = { requestPermission: async () => 'granted' }
  onTestFinished(() => void delete window.orvaneShell)
  const screen = await openPage(PAGE)
  const liveId = await waitForEntry(screen)
  const invite = () => {
    const invitation = screen.platform.db(coHosts).add({ liveId, userId: buyer, state: 'invited', createdAt: 0 })
    sendToViewer(screen, 'CoHostInvited', { id: invitation.id, liveId, userId: buyer, userNickname: '陈默', userPic: '' })
    return invitation
  }
  const invitation = invite()
  await screen.see('主播邀请你连线')
  await screen.back()
  expect(screen.toasts()).toContain('已拒绝连麦邀请')
  expect(screen.platform.db(coHosts).get(invitation.id)).toBeUndefined()
  await screen.gone('主播邀请你连线')
  screen.fail('/live/selfMicAck', { once: true })
  const second = invite()
  await screen.tap('接受')
  expect(screen.text()).toContain('主播邀请你连线')
  // The viewer has the seat although the reply was lost, and must be able to leave it.
  screen.loseReply('/live/selfMicAck')
  await screen.tap('接受')
  expect(second.state).toBe('seated')
  await screen.gone('主播邀请你连线')
  await screen.tap('连麦')
  await screen.tap('断开连接')
  await screen.see('您已退出连麦')
  expect(screen.platform.db(coHosts).get(second.id)).toBeUndefined()

  // The invitation also closes when declining fails.
  invite()
  await screen.see('主播邀请你连线')
  screen.fail('/live/selfMicAck', { once: true })
  await screen.back()
  await screen.gone('主播邀请你连线')
})

test('going back while an invitation is being accepted keeps the viewer off the air', async () => {
  window.orvaneShell = { requestPermission: async () => 'granted' }
  onTestFinished(() => void delete window.orvaneShell)
  const screen = await openPage(PAGE)
  const liveId = await waitForEntry(screen)
  const invitation = screen.platform.db(coHosts).add({ liveId, userId: buyer, state: 'invited', createdAt: 0 })
  sendToViewer(screen, 'CoHostInvited', { id: invitation.id, liveId, userId: buyer, userNickname: '陈默', userPic: '' })
  await screen.see('主播邀请你连线')
  const arrive = screen.hold('/live/selfMicAck')
  await screen.tap('接受')
  const refuseLate = async (_: unknown, askPlatform: () => Promise<Response>) => {
    void arrive()
    await vi.waitFor(() => expect(invitation.state).toBe('seated'))
    return askPlatform()
  }
  screen.reply('/live/selfMicAck', refuseLate, { once: true })
  await screen.back()
  await vi.waitFor(() => expect(screen.platform.db(coHosts).get(invitation.id)).toBeUndefined())
  expect(screen.query('.my-camera')).toBeNull()
})

test.each([
  ['NetworkError', '直播连接超时，请检查网络后重试', 2],
  ['Error', '直播已在其他设备上继续', 1],
])(
  'tells guests why nobody sees them, and restarts the camera by itself only after a lost connection: %s',
  async (name, message, starts) => {
    vi.useFakeTimers()
    const start = vi.fn(async () => true).mockRejectedValueOnce(Object.assign(new Error(message), { name }))
    const camera = { start, startPreview: async () => {}, pause() {}, resume() {}, stop() {}, release() {}, update() {} }
    window.orvaneShell = { openLivePusher: () => camera }
    onTestFinished(() => void delete window.orvaneShell)
    const screen = await openPage(PAGE)
    const liveId = await waitForEntry(screen)
    const { id } = screen.platform.db(coHosts).add({ liveId, userId: buyer, state: 'seated', createdAt: 0 })
    sendToViewer(screen, 'CoHostJoined', { id, liveId, userId: buyer, userNickname: '陈默', userPic: '' })
    await screen.see(message)
    await screen.wait(60_000)
    expect([start.mock.calls.length, screen.text().includes(message)]).toEqual([starts, starts === 1])
    // The other camera may work.
    await screen.tap('连麦')
    await screen.tap('翻转镜头')
    expect([start.mock.calls.length, screen.text().includes(message)]).toEqual([2, false])
  },
)

test('a swipe resumes playback that the device has paused, but the end of a live stream does not', async () => {
  const screen = await openPage(PAGE)
  await waitForEntry(screen)
  screen.query<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')!.pause()
  await screen.settle()
  expect(screen.query('.halted')).not.toBeNull()
  await swipe(screen, 'up')
  expect(screen.query('.halted')).toBeNull()

  // The live stream that replaces an ended one does not play by itself.
  const id = await waitForEntry(screen)
  screen.query<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')!.pause()
  close(
    screen.platform,
    listOpenRooms(screen.platform).find((room) => room.id === id)!,
  )
  await vi.waitFor(() => expect(roomOf(screen)).not.toBe(id))
  await screen.settle()
  expect(screen.query('.halted')).not.toBeNull()
})

test('a closed or blocked room is replaced by the next one, or by the previous one at the end of the list', async () => {
  const screen = await openPage(PAGE)
  const { platform } = screen
  const rooms = listOpenRooms(platform)
  await waitForEntry(screen)
  await screen.tap('说点什么…')
  await screen.type('请输入内容', '只对第一位主播说')
  close(platform, rooms[0]!)
  await vi.waitFor(() => expect(roomOf(screen)).toBe(rooms[1]!.id))
  expect(screen.toasts().at(-1)).toMatch(/.+ 直播已关闭/)
  await screen.tap('说点什么…')
  expect(screen.text()).not.toContain('只对第一位主播说')
  await screen.back()

  for (const room of rooms.slice(2)) {
    await swipe(screen, 'up')
    expect(await waitForEntry(screen)).toBe(room.id)
  }
  await screen.tap('更多')
  await screen.tap('屏蔽')
  expect(platform.db(blocks).find({ userId: buyer, type: 3 })?.blockedId).toBe(rooms.at(-1)!.id)
  expect(await waitForEntry(screen)).toBe(rooms.at(-2)!.id)

  // The other rooms have ended too, which the viewer only learns on entering them.
  for (const room of rooms) room.liveStatus = 3
  close(platform, rooms.at(-2)!)
  await screen.see('暂时没有直播')
  expect(roomOf(screen)).toBeUndefined()
  rooms[0]!.liveStatus = 1
  bus.emit('netWorkStatusChange', true)
  expect(await waitForEntry(screen)).toBe(rooms[0]!.id)
})

test('unfollowing and blocking do not affect the next room when the live stream ends meanwhile', async () => {
  const platform = createPlatform()
  const [first, second, third] = listOpenRooms(platform)
  for (const { userId } of [first!, second!])
    if (!isFollowing(platform, buyer, userId))
      platform.db(follows).add({ userId: buyer, followedId: userId, createdAt: platform.schedule.now() })
  const screen = await openPage(PAGE, { platform })
  await waitForEntry(screen)
  await screen.tap(screen.query('.is-top [data-room]:not([inert]) [aria-label$=的名片]')!)
  await screen.tap('已关注')
  close(platform, first!)
  await vi.waitFor(() => expect(roomOf(screen)).toBe(second!.id))
  await screen.tap('确定')
  expect([first!, second!].map(({ userId }) => isFollowing(platform, buyer, userId))).toEqual([false, true])

  const arrive = screen.hold('/live/block')
  await screen.tap('更多')
  await screen.tap('屏蔽')
  close(platform, second!)
  await vi.waitFor(() => expect(roomOf(screen)).toBe(third!.id))
  await arrive()
  expect([screen.toasts().at(-1), shownRoom(screen)]).toEqual(['屏蔽成功', third!.id])
})

test('a live stream that ended while the phone slept is removed, and no other room with it', async () => {
  const screen = await openPage(PAGE)
  const { platform } = screen
  const [first, second] = listOpenRooms(platform)
  await waitForEntry(screen)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  const setHidden = async (isHidden: boolean) => {
    Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
    await vi.advanceTimersByTimeAsync(100)
  }
  await setHidden(true)
  first!.liveStatus = 3
  vi.setSystemTime(Date.now() + 61_000)
  await setHidden(false)
  await vi.advanceTimersByTimeAsync(5000)
  expect(screen.toasts().filter((text) => text.includes('直播已关闭'))).toHaveLength(1)
  expect([shownRoom(screen), roomOf(screen)]).toEqual([second!.id, second!.id])
})

test('a shared link opens its room even while the streamer pauses, and says when the live stream is over', async () => {
  const platform = createPlatform()
  const rooms = listOpenRooms(platform)
  const paused = rooms.at(-1)!
  paused.liveStatus = 2
  let restoreNetwork = () => {}
  const screen = await openPage(`${PAGE}?ids=${paused.id}`, { platform, before: ({ cut }) => (restoreNetwork = cut()) })
  await screen.see('加载失败，点击重试')
  restoreNetwork()
  bus.emit('netWorkStatusChange', true)
  expect(await waitForEntry(screen)).toBe(paused.id)
  await screen.see('直播暂停中，请稍候')
  expect(screen.sent.to('/live/like').map(({ body }) => body.liveId)).toEqual([paused.id])
  sendToViewer(screen, 'LiveStart', { liveId: paused.id }, 5)
  await screen.gone('直播暂停中，请稍候')
  expect(screen.toasts().at(-1)).toBe('直播已恢复')

  const late = await openPage(`${PAGE}?ids=1`)
  await late.see('直播已结束')
  expect(late.sent.to('/live/like')).toEqual([])
  await late.tap('看看其他直播')
  expect(await waitForEntry(late)).toBe(listOpenRooms(late.platform)[0]!.id)
})

test('loads more rooms below, and does not move the viewer when new rooms open', async () => {
  const platform = createPlatform()
  const { id: _, ...first } = listOpenRooms(platform)[0]!
  const open = (later: number) => platform.db(liveRooms).add({ ...first, startsAt: first.startsAt + later })
  for (const later of [-1, -2, -3, -4, -5, -6, -7, -8]) open(later)
  const rooms = listOpenRooms(platform)
  const shared = rooms[8]!
  const screen = await openPage(`${PAGE}?ids=${shared.id}`, { platform })
  expect(await waitForEntry(screen)).toBe(shared.id)
  open(1)
  shared.liveStatus = 3
  roomConnectionsOf(platform).close(shared.id)
  await vi.waitFor(() => expect(roomOf(screen)).toBe(rooms[9]!.id))
  for (const room of rooms.slice(10)) {
    await swipe(screen, 'up')
    expect(await waitForEntry(screen)).toBe(room.id)
  }
  expect(new Set(screen.sent.to('/live/like').map(({ body }) => body.liveId))).toEqual(new Set(rooms.slice(8).map(({ id }) => id)))
})

test.each([false, true])('the streamer keeps playing on an iPhone when a guest joins (low power mode: %s)', async (savesPower) => {
  onTestFinished(() => void vi.restoreAllMocks())
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  const videos = () => [...document.querySelectorAll<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')]
  const { play } = HTMLMediaElement.prototype
  let isTapped = false
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(function (this: HTMLMediaElement) {
    if (savesPower && !isTapped && this.closest('.seats')) return Promise.reject(new DOMException('', 'NotAllowedError'))
    const begun = play.call(this)
    for (const other of videos()) if (other !== this && !this.muted && !other.muted && !other.paused) other.pause()
    return begun
  })
  const platform = createPlatform()
  const room = listOpenRooms(platform).find(({ id }) => platform.db(coHosts).count({ liveId: id, state: 'seated' }) === 1)!
  const screen = await openPage(`${PAGE}?ids=${room.id}`, { platform })
  await vi.waitFor(() => expect(videos().map(({ paused, muted }) => [paused, muted])).toEqual([[false, false], [savesPower, true]])) // prettier-ignore
  expect(screen.query('.halted')).toBeNull()
  isTapped = true
  await screen.tap(screen.query('.is-top .viewer')!)
  await vi.waitFor(() => expect(videos().map(({ paused }) => paused)).toEqual([false, false]))
})

test('a tap swaps a guest’s picture with the streamer’s, and a long press shows the guest’s card', async () => {
  const platform = createPlatform()
  const room = listOpenRooms(platform).find(({ id }) => platform.db(coHosts).count({ liveId: id, state: 'seated' }) === 1)!
  const screen = await openPage(`${PAGE}?ids=${room.id}`, { platform })
  const { userId: guest } = platform.db(coHosts).find({ liveId: room.id })!
  platform.db(follows).removeAll({ userId: buyer, followedId: guest })
  const fans = platform.db(follows).count({ followedId: guest })
  const seat = () => screen.query('.is-top [data-room]:not([inert]) [aria-label$=的画面]')!
  const name = seat().textContent!
  const videoSource = () => screen.query<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')!.src
  const streamerSource = videoSource()
  seat().dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }))
  await screen.see(`${fans} 粉丝`)
  expect(screen.query('section h2')?.textContent).toBe(name)
  await screen.tap(screen.query('section > button')!)
  await screen.see(`${fans + 1} 粉丝`)
  await screen.back()
  await screen.tap(seat())
  // The tap that ends a long press is ignored.
  if (!screen.text().includes('当前画面')) await screen.tap(seat())
  await screen.see(`当前画面：${name}`)
  expect(videoSource()).not.toBe(streamerSource)
  await screen.tap('点击返回主播直播画面')
  expect(videoSource()).toBe(streamerSource)
})

test('searches the goods of the live stream, and passes the live stream on to the goods page', async () => {
  const screen = await openPage(PAGE)
  const liveId = await waitForEntry(screen)
  await screen.tap('商品')
  const names = () => screen.queryAll('section .row b').map(({ textContent }) => textContent!)
  const [first] = names()
  await screen.tap('搜商品')
  expect(names()).toEqual([])
  await screen.type('搜商品', first!.slice(0, 2))
  await screen.tap('搜索')
  expect(names()[0]).toBe(first)
  expect(screen.sent.to('/product/showcase/list/*').map(({ body }) => body.keywords)).toEqual([undefined, first!.slice(0, 2)])
  await screen.tap(first!)
  expect(screen.route()).toMatchObject({ path: '/pages/commodity/index', query: { liveId: String(liveId) } })
})

test('the viewer follows the streamer in the room and unfollows them on their card', async () => {
  const screen = await openPage(PAGE)
  const { platform } = screen
  const room = listOpenRooms(platform).find(({ userId }) => !isFollowing(platform, buyer, userId))!
  while (shownRoom(screen) !== room.id) await swipe(screen, 'up')
  await screen.tap('关注')
  expect(isFollowing(platform, buyer, room.userId)).toBe(true)
  await screen.tap(screen.query('.is-top [data-room]:not([inert]) [aria-label$=的名片]')!)
  const showsFans = () => screen.see(`${platform.db(follows).count({ followedId: room.userId })} 粉丝`)
  await showsFans()
  await screen.tap('已关注')
  await screen.tap('确定')
  expect(isFollowing(platform, buyer, room.userId)).toBe(false)
  await showsFans()
  expect(screen.toasts()).toEqual(expect.arrayContaining(['关注成功', '已取消关注']))
})

test('the room and the streamer’s card show the right figures, and all links out of the room work', async () => {
  const platform = createPlatform()
  const { room } = await openSellersRoom(platform)
  room.simulatedViewers = 40
  room.figures.thumbCount = 344
  const screen = await openPage(PAGE, { platform })
  await waitForEntry(screen)
  await screen.see(/林夏\s*345本场点赞\s*41观看\s*宁波市/)
  await screen.tap('林夏的名片')
  await screen.see(/林夏\s*11 粉丝\s*4 关注\s*TA的店铺\s*11个粉丝\s*进店\s*已关注/)
  await screen.back()

  for (const [sheet, way, path, query] of [
    ['林夏的名片', '林夏的主页', '/pagesA/otherMainPage/index', { userId: '1' }],
    ['林夏的名片', '进店', '/pages/shop/product', { shopId: '1' }],
    ['商品', '订单', '/pagesA/orderList/index', {}],
    ['商品', '购物车', '/pages/shoppingCart/unTarbarIndex', {}],
    ['更多', '举报', '/pagesA/live/report/index', { live_id: String(room.id), type: '3' }],
    ['送礼物', '充值', '/pagesA/expenditure/rechargeLiveGift', {}],
  ] as const) {
    await screen.tap(sheet)
    expect(deadButtons(), sheet).toEqual([])
    await screen.tap(way)
    expect(screen.route()).toEqual({ path, query })
    await screen.back()
    // The sheet may still be open.
    if (screen.query('[role=dialog]')) await screen.back()
  }
})
