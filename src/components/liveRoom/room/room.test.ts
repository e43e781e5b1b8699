import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowRef } from 'vue'
import { LiveContentType, type LiveServerFrames } from '@/api/liveFrames'
import type { CoHostRecord } from '@/api/liveCoHosts'
import { closeSocket, openSocket, stopSocket } from '@/core/messageSocket'
import { globalStore } from '@/core/store'
import { saveToken } from '@/core/tokens'
import { createPlatform } from '~platform/index'
import { signIn, testCaller } from '~platform/testCaller'
import { createNetwork } from '~test/network'
import { waitingTime } from './coHosts'
import { useGiftQueue } from './giftQueue'
import { dispatchRoomMessage, type Side } from './roomMessages'
import { emptyScene, updateScene, showLarge, type Picture } from './scene'
import { useLiveRoom, type ShownRoom } from './useLiveRoom'

const makeSeat = (id: number, userId = id): CoHostRecord => ({ id, liveId: 7, userId, userNickname: `P${id}`, userPic: '' })

const anywhere: Record<Side, (keyof LiveServerFrames)[]> = {
  viewer: ['LiveStart', 'LiveClose', 'LikeCount'],
  streamer: ['AudienceCount', 'CoHostJoined', 'CoHostLeft', 'CoHostApplied', 'CoHostInviteResult'],
}
const notices = ['LiveStart', 'AudienceCount', 'LivePaused']

test.each(['viewer', 'streamer'] as const)('the %s accepts all messages of the current room, and only some from other rooms', (side) => {
  const handled: string[] = []
  const kinds = Object.keys(LiveContentType).filter((kind) => kind !== 'EnterRoom') as (keyof LiveServerFrames)[]
  const handlers = Object.fromEntries(kinds.map((kind) => [kind, () => handled.push(kind)]))
  const dispatch = (content: unknown, wrongType = false) => {
    handled.length = 0
    for (const kind of kinds) {
      const msgType = notices.includes(kind) === wrongType ? 4 : 5
      dispatchRoomMessage({ msgType, contentType: LiveContentType[kind], content }, side, 7, handlers)
    }
    return [...handled].sort()
  }
  expect(dispatch('{"liveId":"7"}')).toEqual([...kinds].sort())
  expect(dispatch({ liveId: 7 })).toEqual([...kinds].sort())
  expect(dispatch({ liveId: 8 })).toEqual(anywhere[side].sort())
  expect(dispatch({ liveId: 7 }, true)).toEqual([])
  // `LiveClose` counts even when its content can't be read.
  expect(dispatch('{"liveId":')).toEqual(['LiveClose'].filter(() => side === 'viewer'))
})

test.each([
  ['2026-05-01 11:59:31', '1分钟内'],
  ['2026-05-01 11:58:30', '1分钟前'],
  ['2026-05-01 09:55:00', '125分钟前'],
  ['2026-05-01 12:30:00', '1分钟内'],
  [undefined, '1分钟内'],
])('an application made at %s shows "%s"', (createTime, text) => {
  expect(waitingTime(createTime, new Date(2026, 4, 1, 12).getTime())).toBe(text)
})

test('enlarging a co-host swaps two pictures for the viewer, keeps the seats for the streamer, and ends when the co-host leaves', () => {
  const [a, b] = [makeSeat(1), makeSeat(2)]
  const names = ({ big, small }: { big: Picture; small: readonly Picture[] }) =>
    [big, ...small].map((picture) => (picture === 'streamer' ? 'S' : picture.userNickname)).join(' ')
  const steps = (side: Side) => {
    const begun = updateScene(emptyScene, [a, b], side)
    const first = showLarge(begun, a, side)
    const second = showLarge(first, b, side)
    const reread = updateScene(second, [makeSeat(1), makeSeat(2)], side)
    return [begun, first, second, reread, updateScene(reread, [a], side), showLarge(second, side === 'viewer' ? 'streamer' : b, side)].map(
      names,
    )
  }
  expect(steps('viewer')).toEqual(['S P1 P2', 'P1 S P2', 'P2 S P1', 'P2 P1 S', 'S P1', 'S P2 P1'])
  expect(steps('streamer')).toEqual(['S P1 P2', 'P1 P1 P2', 'P2 P1 P2', 'P2 P1 P2', 'S P1', 'S P1 P2'])
})

test('plays gifts one after another, and skips those that fail or never end', () => {
  vi.useFakeTimers()
  const isShown = shallowRef(true)
  const queue = effectScope().run(() => useGiftQueue(() => isShown.value))!
  const playing = () => queue.playing.value?.svgaUrl
  for (const name of ['a', 'b', 'c', 'd', 'e']) queue.add(name)
  const first = queue.playing.value!
  expect([playing(), queue.next()?.svgaUrl]).toEqual(['a', 'b'])
  queue.end(first)
  queue.end(first)
  expect(playing()).toBe('b')
  vi.advanceTimersByTime(20_000)
  expect(playing()).toBe('c')
  isShown.value = false
  queue.end(queue.playing.value!)
  expect(playing()).toBe(undefined)
  isShown.value = true
  queue.add('f')
  expect(playing()).toBe('f')
  vi.useRealTimers()
})

afterEach(() => {
  stopSocket()
  vi.unstubAllGlobals()
})

const wait = (check: () => void) => vi.waitFor(check, { timeout: 20_000, interval: 20 })

test('follows a viewer through chat, a seat, a lost connection, other rooms and the end of the live stream', async () => {
  const platform = createPlatform()
  const network = createNetwork(platform)
  vi.stubGlobal('fetch', network.fetch)
  vi.stubGlobal('WebSocket', network.Socket)
  const call = testCaller(platform)
  const [seller, buyer, newcomer] = await Promise.all(['13800000001', '13800000002', '13800000003'].map((phone) => signIn(platform, phone)))
  const { data: live } = await call('POST /live/addLive', { liveTitle: '试播', liveClassId: 1, liveCover: '/c.png', data: [] }, seller)
  await call('POST /live/startLive', { id: live.id }, seller)
  const streamer = platform.connect({ send: () => {}, close: () => {} })
  streamer.onMessage(JSON.stringify({ token: seller, senderType: 1 }))
  const send = (contentType: number, content: object) => streamer.onMessage(JSON.stringify({ msgType: 4, contentType, content }))
  send(LiveContentType.EnterRoom, { liveId: live.id })
  const countAudience = async () => (await call('POST /live/audience/list', { liveId: live.id, page: 1, size: 9 }, seller)).data.data.length

  saveToken(buyer!)
  globalStore.user.setUserInfo((await call('GET /user/getInfo', undefined, buyer)).data ?? { userId: 2 })
  await openSocket('ws://platform.test', buyer!)
  const shown = shallowRef<ShownRoom | undefined>({ id: live.id, liveTitle: '试播', likeNum: 3 })
  const scope = effectScope()
  const closed = vi.fn()
  const room = scope.run(() => useLiveRoom({ side: 'viewer', room: () => shown.value, onClosed: closed }))!
  const lines = () => room.lines.value.map(({ type, nickName, message }) => `${type}|${nickName}|${message}`)

  await wait(() => expect(room.audience.value.count).toBe(1))
  expect(await room.sendMessage(' ')).toBe(false)
  expect(await room.sendMessage('你好')).toBe(true)
  for (let count = 1; count <= 40; count++) send(LiveContentType.RoomChat, { liveId: live.id, message: String(count) })
  await wait(() => expect(lines()).toHaveLength(42))
  expect(lines().slice(0, 3)).toEqual(['liveTitle||试播', 'chat|陈默|你好', 'chat|林夏|1'])
  expect(shown.value!.likeNum).toBe(1)

  // The viewer has a seat once the list contains it, and it comes with the push address.
  await call('POST /live/inviteLiveMic', { liveId: live.id, invitedUserId: 2 }, seller)
  await wait(() => expect(room.coHosts.invitation.value).toBeDefined())
  const answered = room.coHosts.accept()
  expect(room.coHosts.mySeat.value).toBe(undefined)
  await answered
  await wait(() => expect(room.coHosts.mySeat.value?.pushUrl).toBeTruthy())

  closeSocket()
  send(LiveContentType.RoomChat, { liveId: live.id, message: '掉线了' })
  await wait(() => {
    send(LiveContentType.RoomChat, { liveId: live.id, message: '回来了吗' })
    expect(lines().at(-1)).toBe('chat|林夏|回来了吗')
  })
  expect([lines().includes('chat|林夏|掉线了'), room.coHosts.mySeat.value?.userId]).toEqual([false, 2])

  // Moves on to the next room: late replies about the last one are ignored, and the viewer's seat there is given up.
  const arrive = network.hold('/live/getLiveMicList', { code: 200, data: [makeSeat(1, 2)] })
  const refreshed = room.coHosts.refresh()
  const [next] = (await call('POST /live/getLiveList', { pageNum: 1, pageSize: 9 }, newcomer)).data.filter(
    ({ id }: ShownRoom) => id !== live.id,
  )
  room.gifts.add('/gift.svga')
  shown.value = next
  expect([room.gifts.playing.value, room.coHosts.mySeat.value]).toEqual([undefined, undefined])
  send(LiveContentType.RoomChat, { liveId: live.id, message: '还在吗' })
  await wait(() => expect(room.audience.value.count).toBeGreaterThan(1))
  await wait(async () => expect((await call('POST /live/getLiveMicList', { liveId: live.id }, seller)).data).toEqual([]))
  arrive()
  await refreshed
  expect(room.coHosts.mySeat.value).toBe(undefined)
  expect(lines().filter((line) => line.includes('林夏'))).toEqual([])

  shown.value = { id: live.id }
  await wait(async () => expect(await countAudience()).toBe(1))
  // Leaves and enters twice before the next connection is open.
  closeSocket()
  for (const room of [undefined, { id: live.id }, undefined, { id: live.id }]) {
    shown.value = room
    await nextTick()
  }
  await wait(() => {
    send(LiveContentType.RoomChat, { liveId: live.id, message: '又见面了' })
    expect(lines().at(-1)).toBe('chat|林夏|又见面了')
  })
  await call('POST /live/closeLive', {}, seller)
  await wait(() => expect(closed).toHaveBeenCalledOnce())
  scope.stop()
  platform.close()
})
