import { expect, onTestFinished, test, vi } from 'vitest'
import { LiveContentType, type LiveNews } from '@/api/liveFrames'
import { closeSocket } from '@/core/messageSocket'
import { bus } from '@/kit/bus'
import { createPlatform, type Platform } from '~platform/index'
import { isOpen, liveRooms } from '~platform/domains/live/records/lives'
import { coHosts, givenGifts, liveMessages } from '~platform/domains/live/records/roomTalk'
import { stageOf } from '~platform/domains/live/rooms/stage'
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
const roomOf = ({ platform }: Screen) => stageOf(platform).roomOf(buyer)
/** Resolves once the viewer's phone has entered the shown room. */
async function entered(screen: Screen) {
  await vi.waitFor(() => expect(roomOf(screen)).toBe(shownRoom(screen)), 20_000)
  return shownRoom(screen)
}
const onAir = (platform: Screen['platform']) => {
  const open = platform.db(liveRooms).list(isOpen)
  return open.sort((a, b) => b.startsAt - a.startsAt)
}

function close(platform: Platform, room: ReturnType<typeof onAir>[number]) {
  room.liveStatus = 3
  stageOf(platform).close(room.id)
}

async function swipe(screen: Screen, way: 'up' | 'down') {
  const viewer = screen.query('.is-top .viewer')!
  const places = way === 'up' ? [400, 360, 280, 200] : [200, 280, 360, 400]
  touch(viewer, 'touchstart', [100, places[0]!])
  for (const y of places.slice(1)) touch(viewer, 'touchmove', [100, y])
  touch(viewer, 'touchend', [100, places.at(-1)!])
  await screen.settle()
}

/** A live of the demo seller, who has a shop. */
async function openSellersRoom(platform: Platform) {
  const call = testCaller(platform)
  const seller = await signIn(platform, '13800000001')
  const form = { liveTitle: '连麦试试', liveCover: '/a.png', liveClassId: 1, city: '宁波市' }
  const { id } = (await call('POST /live/addLive', form, seller)).data
  await call('POST /live/startLive', { id }, seller)
  return { call, seller, room: platform.db(liveRooms).get(id)! }
}

/** Reaches the viewer's phone, whatever room it is in. */
function tell<Kind extends keyof LiveNews>({ platform }: Screen, kind: Kind, content: LiveNews[Kind], msgType = 4) {
  platform.sockets.sendTo(1, buyer, JSON.stringify({ msgType, contentType: LiveContentType[kind], content, name: '路人' }))
}

test('the viewer is in one room at a time, likes it once, and in none behind another page', async () => {
  const screen = await openPage(PAGE)
  const [first, second] = onAir(screen.platform)
  expect(await entered(screen)).toBe(first!.id)
  const likes = () => screen.sent.to('/live/like').map(({ body }) => body.liveId)
  await swipe(screen, 'up')
  expect(await entered(screen)).toBe(second!.id)
  expect(likes()).toEqual([first!.id, second!.id])

  await screen.tap('商品')
  await screen.tap('购物车')
  await vi.waitFor(() => expect(roomOf(screen)).toBeUndefined())
  await screen.back()
  expect(await entered(screen)).toBe(second!.id)
  expect(likes()).toHaveLength(2)
  // The sheet was open all the while: the first key closes it.
  await screen.back()
  expect(screen.route().path).toBe(PAGE)
  await screen.back()
  await vi.waitFor(() => expect(roomOf(screen)).toBeUndefined())
})

test('news of another room changes nothing; goods on show stay so behind their own page', async () => {
  const screen = await openPage(PAGE)
  const liveId = await entered(screen)
  const other = liveId + 1
  const seat = { id: 1, liveId: other, userId: buyer, userNickname: '别处的嘉宾', userPic: '' }
  const goods = { prodId: 5, pic: '/a.png', price: 77 }
  tell(screen, 'RoomChat', { liveId: other, message: '别处的话' })
  tell(screen, 'GoodsPin', { liveId: other, ...goods })
  tell(screen, 'AudienceCount', { liveId: other, count: 8765, avatars: [] }, 5)
  tell(screen, 'LivePaused', { liveId: other }, 5)
  tell(screen, 'CoHostJoined', seat)
  tell(screen, 'CoHostInvited', seat)
  tell(screen, 'RoomChat', { liveId, message: '这里的话' })
  await screen.see('路人：这里的话')
  tell(screen, 'OrderPlaced', { liveId, nickname: '买家', prodName: '龙井' })
  await screen.see('买家 下单了 龙井')
  expect(screen.text()).not.toMatch(/别处|8765|77|暂停|邀请你连线/)
  tell(screen, 'GoodsPin', { liveId, ...goods })
  await screen.see('￥77')
  await screen.tap('收起商品')
  expect([screen.text().includes('￥77'), screen.route().path]).toEqual([false, PAGE])
  tell(screen, 'GoodsPin', { liveId, ...goods })
  await screen.see('￥77')
  tell(screen, 'LikeCount', { liveId, likeCount: 9876 })
  await screen.tap('正在讲解的商品，￥77')
  expect(screen.route()).toMatchObject({ path: '/pages/commodity/index', query: { ids: '5', liveId: String(liveId) } })
  // Until the room tells how things stand now.
  closeSocket()
  await screen.back()
  expect(screen.text()).toMatch(/9876本场点赞[^]*￥77/)
})

test('what the viewer says shows once the room has it, also to who was reading further up', async () => {
  const screen = await openPage(PAGE)
  const liveId = await entered(screen)
  const chat = screen.query('[aria-label=聊天]')!
  chat.scrollTop = -100
  chat.dispatchEvent(new Event('scroll'))
  tell(screen, 'RoomChat', { liveId, message: '刚来' })
  await screen.see(/\d+条新消息/)
  await screen.tap('说点什么…')
  await screen.tap('发送')
  expect(screen.toasts()).toEqual(['请输入内容'])
  await screen.type('请输入内容', '茶叶怎么保存？')
  await screen.tap('发送')
  await screen.see('陈默：茶叶怎么保存？')
  expect(screen.platform.db(liveMessages).list({ liveId, userId: buyer })).toMatchObject([{ content: '茶叶怎么保存？' }])

  // Words that wait for the line leave alone what is opened meanwhile.
  closeSocket()
  await screen.tap('说点什么…')
  await screen.type('请输入内容', '谢谢')
  await screen.tap('发送')
  await screen.back()
  await screen.tap('送礼物')
  await screen.see('陈默：谢谢')
  expect(screen.text()).toContain('余额')
})

test('a gift is paid for, announced and thanked; one that is too dear is not asked for', async () => {
  let balance: string | number = '9'
  const screen = await openPage(PAGE, {
    before({ reply }) {
      reply('/live/user/balance', () => ({ code: 200, data: balance }))
      const gifts = [{ id: 1, name: '玫瑰', price: '10', imgUrl: '', svgaUrl: '/static/missing.svga' }]
      reply('/live/gift/list', { code: 200, data: gifts })
    },
  })
  const liveId = await entered(screen)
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

test('gifts are bought one by one; one whose reply was lost is shown to the room, and not paid for again', async () => {
  const screen = await openPage(PAGE)
  const liveId = await entered(screen)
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
  // Those that waited behind it are not sent.
  expect([screen.sent.to('/live/gift/buy').length, liveBalanceOf(platform, buyer)]).toEqual([1, before])

  for (let taps = 0; taps < 2; taps++) give.click()
  await vi.waitFor(() => expect(given()).toEqual([true, true]))

  // The balance tells that it has arrived: at once, or with the next tap.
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

test('a seat is asked for, taken once the streamer agrees, and given back with the room', async () => {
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
  expect(await entered(screen)).toBe(room.id)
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
  await entered(screen)
  expect(platform.db(coHosts).find({ liveId: room.id, userId: buyer })).toBeUndefined()
  expect(screen.query('[aria-label=聊天]')!.textContent).not.toContain('连麦')
})

test('who puts an invitation away declines it, and takes the next one', async () => {
  window.orvaneShell = { requestPermission: async () => 'granted' }
  onTestFinished(() => void delete window.orvaneShell)
  const screen = await openPage(PAGE)
  const liveId = await entered(screen)
  const invite = () => {
    const invitation = screen.platform.db(coHosts).add({ liveId, userId: buyer, state: 'invited', createdAt: 0 })
    tell(screen, 'CoHostInvited', { id: invitation.id, liveId, userId: buyer, userNickname: '陈默', userPic: '' })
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
  // The viewer sits there, whatever has become of the reply, and needs the way out.
  screen.loseReply('/live/selfMicAck')
  await screen.tap('接受')
  expect(second.state).toBe('seated')
  await screen.gone('主播邀请你连线')
  await screen.tap('连麦')
  await screen.tap('断开连接')
  await screen.see('您已退出连麦')
  expect(screen.platform.db(coHosts).get(second.id)).toBeUndefined()

  // Without a line, too.
  invite()
  await screen.see('主播邀请你连线')
  screen.fail('/live/selfMicAck', { once: true })
  await screen.back()
  await screen.gone('主播邀请你连线')
})

test('who goes back while the acceptance is on its way is not shown', async () => {
  window.orvaneShell = { requestPermission: async () => 'granted' }
  onTestFinished(() => void delete window.orvaneShell)
  const screen = await openPage(PAGE)
  const liveId = await entered(screen)
  const invitation = screen.platform.db(coHosts).add({ liveId, userId: buyer, state: 'invited', createdAt: 0 })
  tell(screen, 'CoHostInvited', { id: invitation.id, liveId, userId: buyer, userNickname: '陈默', userPic: '' })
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
])('a guest reads why nobody sees them, and only after a lost line the camera begins again: %s', async (name, message, starts) => {
  vi.useFakeTimers()
  const start = vi.fn(async () => true).mockRejectedValueOnce(Object.assign(new Error(message), { name }))
  const camera = { start, startPreview: async () => {}, pause() {}, resume() {}, stop() {}, release() {}, update() {} }
  window.orvaneShell = { openLivePusher: () => camera }
  onTestFinished(() => void delete window.orvaneShell)
  const screen = await openPage(PAGE)
  const liveId = await entered(screen)
  const { id } = screen.platform.db(coHosts).add({ liveId, userId: buyer, state: 'seated', createdAt: 0 })
  tell(screen, 'CoHostJoined', { id, liveId, userId: buyer, userNickname: '陈默', userPic: '' })
  await screen.see(message)
  await screen.wait(60_000)
  expect([start.mock.calls.length, screen.text().includes(message)]).toEqual([starts, starts === 1])
  // The other camera may work.
  await screen.tap('连麦')
  await screen.tap('翻转镜头')
  expect([start.mock.calls.length, screen.text().includes(message)]).toEqual([2, false])
})

test('a live that the phone has paused leaves the next one playing', async () => {
  const screen = await openPage(PAGE)
  await entered(screen)
  screen.query<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')!.pause()
  await screen.settle()
  expect(screen.query('.halted')).not.toBeNull()
  await swipe(screen, 'up')
  expect(screen.query('.halted')).toBeNull()

  // One that takes the place of a live that has ended does not sound by itself.
  const id = await entered(screen)
  screen.query<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')!.pause()
  close(
    screen.platform,
    onAir(screen.platform).find((room) => room.id === id)!,
  )
  await vi.waitFor(() => expect(roomOf(screen)).not.toBe(id))
  await screen.settle()
  expect(screen.query('.halted')).not.toBeNull()
})

test('a room that closes or is blocked gives way to its neighbour, the last one to the one before', async () => {
  const screen = await openPage(PAGE)
  const { platform } = screen
  const rooms = onAir(platform)
  await entered(screen)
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
    expect(await entered(screen)).toBe(room.id)
  }
  await screen.tap('更多')
  await screen.tap('屏蔽')
  expect(platform.db(blocks).find({ userId: buyer, type: 3 })?.blockedId).toBe(rooms.at(-1)!.id)
  expect(await entered(screen)).toBe(rooms.at(-2)!.id)

  // Who enters a room that has ended meanwhile hears of it there.
  for (const room of rooms) room.liveStatus = 3
  close(platform, rooms.at(-2)!)
  await screen.see('暂时没有直播')
  expect(roomOf(screen)).toBeUndefined()
  rooms[0]!.liveStatus = 1
  bus.emit('netWorkStatusChange', true)
  expect(await entered(screen)).toBe(rooms[0]!.id)
})

test('what is decided about one live leaves the next alone, which has come up meanwhile', async () => {
  const platform = createPlatform()
  const [first, second, third] = onAir(platform)
  for (const { userId } of [first!, second!])
    if (!isFollowing(platform, buyer, userId))
      platform.db(follows).add({ userId: buyer, followedId: userId, createdAt: platform.schedule.now() })
  const screen = await openPage(PAGE, { platform })
  await entered(screen)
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

test('a live that has ended while the phone slept costs no other room', async () => {
  const screen = await openPage(PAGE)
  const { platform } = screen
  const [first, second] = onAir(platform)
  await entered(screen)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  const turn = async (isHidden: boolean) => {
    Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
    await vi.advanceTimersByTimeAsync(100)
  }
  await turn(true)
  first!.liveStatus = 3
  vi.setSystemTime(Date.now() + 61_000)
  await turn(false)
  await vi.advanceTimersByTimeAsync(5000)
  expect(screen.toasts().filter((text) => text.includes('直播已关闭'))).toHaveLength(1)
  expect([shownRoom(screen), roomOf(screen)]).toEqual([second!.id, second!.id])
})

test('a shared link leads to its room, though the streamer pauses; one that is over says so', async () => {
  const platform = createPlatform()
  const rooms = onAir(platform)
  const paused = rooms.at(-1)!
  paused.liveStatus = 2
  let mend = () => {}
  const screen = await openPage(`${PAGE}?ids=${paused.id}`, { platform, before: ({ cut }) => (mend = cut()) })
  await screen.see('加载失败，点击重试')
  mend()
  bus.emit('netWorkStatusChange', true)
  expect(await entered(screen)).toBe(paused.id)
  await screen.see('直播暂停中，请稍候')
  expect(screen.sent.to('/live/like').map(({ body }) => body.liveId)).toEqual([paused.id])
  tell(screen, 'LiveStart', { liveId: paused.id }, 5)
  await screen.gone('直播暂停中，请稍候')
  expect(screen.toasts().at(-1)).toBe('直播已恢复')

  const late = await openPage(`${PAGE}?ids=1`)
  await late.see('直播已结束')
  expect(late.sent.to('/live/like')).toEqual([])
  await late.tap('看看其他直播')
  expect(await entered(late)).toBe(onAir(late.platform)[0]!.id)
})

test('more rooms come below; what has opened meanwhile pushes nobody out of the room', async () => {
  const platform = createPlatform()
  const { id: _, ...first } = onAir(platform)[0]!
  const open = (later: number) => platform.db(liveRooms).add({ ...first, startsAt: first.startsAt + later })
  for (const later of [-1, -2, -3, -4, -5, -6, -7, -8]) open(later)
  const rooms = onAir(platform)
  const shared = rooms[8]!
  const screen = await openPage(`${PAGE}?ids=${shared.id}`, { platform })
  expect(await entered(screen)).toBe(shared.id)
  open(1)
  shared.liveStatus = 3
  stageOf(platform).close(shared.id)
  await vi.waitFor(() => expect(roomOf(screen)).toBe(rooms[9]!.id))
  for (const room of rooms.slice(10)) {
    await swipe(screen, 'up')
    expect(await entered(screen)).toBe(room.id)
  }
  expect(new Set(screen.sent.to('/live/like').map(({ body }) => body.liveId))).toEqual(new Set(rooms.slice(8).map(({ id }) => id)))
})

test.each([false, true])(
  'an iPhone pauses a film for another with sound, and lets none play by itself to save power (%s): the streamer goes on when a guest comes',
  async (savesPower) => {
    onTestFinished(() => void vi.restoreAllMocks())
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
    const films = () => [...document.querySelectorAll<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')]
    const { play } = HTMLMediaElement.prototype
    let isTapped = false
    vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(function (this: HTMLMediaElement) {
      if (savesPower && !isTapped && this.closest('.seats')) return Promise.reject(new DOMException('', 'NotAllowedError'))
      const begun = play.call(this)
      for (const other of films()) if (other !== this && !this.muted && !other.muted && !other.paused) other.pause()
      return begun
    })
    const platform = createPlatform()
    const room = onAir(platform).find(({ id }) => platform.db(coHosts).count({ liveId: id, state: 'seated' }) === 1)!
    const screen = await openPage(`${PAGE}?ids=${room.id}`, { platform })
    await vi.waitFor(() => expect(films().map(({ paused, muted }) => [paused, muted])).toEqual([[false, false], [savesPower, true]])) // prettier-ignore
    expect(screen.query('.halted')).toBeNull()
    isTapped = true
    await screen.tap(screen.query('.is-top .viewer')!)
    await vi.waitFor(() => expect(films().map(({ paused }) => paused)).toEqual([false, false]))
  },
)

test('a guest’s picture changes places with the streamer’s; a long press shows who it is', async () => {
  const platform = createPlatform()
  const room = onAir(platform).find(({ id }) => platform.db(coHosts).count({ liveId: id, state: 'seated' }) === 1)!
  const screen = await openPage(`${PAGE}?ids=${room.id}`, { platform })
  const { userId: guest } = platform.db(coHosts).find({ liveId: room.id })!
  platform.db(follows).removeAll({ userId: buyer, followedId: guest })
  const fans = platform.db(follows).count({ followedId: guest })
  const seat = () => screen.query('.is-top [data-room]:not([inert]) [aria-label$=的画面]')!
  const name = seat().textContent!
  const film = () => screen.query<HTMLVideoElement>('.is-top [data-room]:not([inert]) video')!.src
  const streamersFilm = film()
  seat().dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }))
  await screen.see(`${fans} 粉丝`)
  expect(screen.query('section h2')?.textContent).toBe(name)
  await screen.tap(screen.query('section > button')!)
  await screen.see(`${fans + 1} 粉丝`)
  await screen.back()
  await screen.tap(seat())
  // The release of the long press is no tap.
  if (!screen.text().includes('当前画面')) await screen.tap(seat())
  await screen.see(`当前画面：${name}`)
  expect(film()).not.toBe(streamersFilm)
  await screen.tap('点击返回主播直播画面')
  expect(film()).toBe(streamersFilm)
})

test('the goods of the live are searched; a purchase names the live', async () => {
  const screen = await openPage(PAGE)
  const liveId = await entered(screen)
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

test('the streamer is followed from the room, and no longer from the card', async () => {
  const screen = await openPage(PAGE)
  const { platform } = screen
  const room = onAir(platform).find(({ userId }) => !isFollowing(platform, buyer, userId))!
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

test('a room and its streamer’s card tell their own figures, and each way out of it leads on', async () => {
  const platform = createPlatform()
  const { room } = await openSellersRoom(platform)
  room.crowd = 40
  room.figures.thumbCount = 344
  const screen = await openPage(PAGE, { platform })
  await entered(screen)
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
