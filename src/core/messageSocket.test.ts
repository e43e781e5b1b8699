import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { effectScope } from 'vue'
import {
  closeSocket,
  openSocket,
  sendFrame,
  setSocketRole,
  stopSocket,
  useFrames,
  useReconnect,
  type Frame,
  type SocketRole,
} from './messageSocket'
import { globalStore } from './store'
import * as tokens from './tokens'

const URL = 'ws://message.test/QM-MSG'

class FakeSocket extends EventTarget {
  static readonly OPEN = 1
  static all: FakeSocket[] = []
  readyState = 0
  frames: string[] = []
  constructor(readonly url: string) {
    super()
    FakeSocket.all.push(this)
  }
  send(text: string) {
    this.frames.push(text)
  }
  accept() {
    this.readyState = 1
    this.dispatchEvent(new Event('open'))
  }
  receive(data: string) {
    this.dispatchEvent(new MessageEvent('message', { data }))
  }
  close() {
    if (this.readyState === 3) return
    this.readyState = 3
    setTimeout(() => this.dispatchEvent(new Event('close')), 50)
  }
  break() {
    this.readyState = 3
    this.dispatchEvent(new Event('error'))
    this.dispatchEvent(new Event('close'))
  }
}
const latest = () => FakeSocket.all.at(-1)!

function openAccepted() {
  const opened = openSocket(URL, tokens.getToken())
  latest().accept()
  return opened
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  FakeSocket.all = []
  localStorage.clear()
  tokens.saveToken('user')
  setSocketRole('')
})
afterEach(() => {
  stopSocket()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.each<[SocketRole, (token: string) => void, number]>([
  ['', tokens.saveToken, 1],
  ['store', tokens.saveStoreToken, 2],
  ['takeoutSeller', tokens.saveTakeoutSellerToken, 5],
  ['lifeServicesSeller', tokens.saveLifeServicesSellerToken, 6],
])('the role "%s" logs in with its own token', async (role, save, senderType) => {
  save('own')
  setSocketRole(role)
  await openAccepted()
  vi.advanceTimersByTime(99)
  expect(latest().frames).toEqual([])
  vi.advanceTimersByTime(1)
  expect(latest().frames).toEqual([`{"token":"own","senderType":${senderType}}`])
})

test('never connects without a token', async () => {
  tokens.saveToken('')
  await expect(openSocket(URL, '')).rejects.toThrow('Token 无效')
  await expect(sendFrame('hello')).rejects.toThrow()
  closeSocket()
  vi.advanceTimersByTime(60_000)
  expect(FakeSocket.all).toEqual([])
})

test.each([
  ['without another frame', null, 15_000],
  ['with a frame after 7 s', 7000, 17_000],
])('sends the first heartbeat at the right time: %s', async (_, frameAt, heartbeatAt) => {
  await openAccepted()
  const heartbeats = () => latest().frames.filter((frame) => frame === '').length
  if (frameAt) {
    vi.advanceTimersByTime(frameAt)
    latest().receive('{}')
  }
  vi.advanceTimersByTime(heartbeatAt - (frameAt ?? 0) - 1)
  expect(heartbeats()).toBe(0)
  vi.advanceTimersByTime(1)
  expect(heartbeats()).toBe(1)
  vi.advanceTimersByTime(10_000)
  expect(heartbeats()).toBe(2)
})

test('reconnects once, a second after losing the connection, and keeps its listeners', async () => {
  const heard = vi.fn()
  bus.on('receiveMsg', heard)
  await openAccepted()
  latest().break()
  vi.advanceTimersByTime(999)
  expect(FakeSocket.all).toHaveLength(1)
  vi.advanceTimersByTime(60_000)
  expect(FakeSocket.all).toHaveLength(2)
  latest().accept()
  latest().receive('news')
  expect(heard.mock.calls).toEqual([['news']])
  bus.off('receiveMsg', heard)
})

test('tries again every second while the server refuses the connection', () => {
  void openSocket(URL, 'user')
  for (let count = 1; count <= 5; count += 1) {
    expect(FakeSocket.all).toHaveLength(count)
    latest().break()
    vi.advanceTimersByTime(1000)
  }
})

test('reloads missed data after each accepted login, but only once while logins are refused', async () => {
  const load = vi.fn()
  const scope = effectScope()
  scope.run(() => useReconnect(load))
  // On a slow connection, the refusal arrives late too.
  const refuse = async () => {
    latest().accept()
    await vi.advanceTimersByTimeAsync(700)
    latest().break()
    await vi.advanceTimersByTimeAsync(1000)
  }
  void openSocket(URL, 'user')
  for (let count = 0; count < 3; count += 1) await refuse()
  expect(load).toHaveBeenCalledTimes(1)
  latest().accept()
  await vi.advanceTimersByTimeAsync(5000)
  expect(load).toHaveBeenCalledTimes(2)
  scope.stop()
})

test('reconnects as the new role after a role change', async () => {
  await openAccepted()
  tokens.saveStoreToken('store')
  closeSocket()
  setSocketRole('store')
  vi.advanceTimersByTime(1000)
  latest().accept()
  vi.advanceTimersByTime(100)
  expect(latest().frames).toEqual(['{"token":"store","senderType":2}'])
  expect(FakeSocket.all).toHaveLength(2)
})

test('sends a frame after a planned reconnect, unless the role has changed', async () => {
  tokens.saveStoreToken('store')
  await openAccepted()
  vi.advanceTimersByTime(100)
  closeSocket()
  const sent = sendFrame('to the shop')
  vi.advanceTimersByTime(1000)
  latest().accept()
  vi.advanceTimersByTime(100)
  await sent
  expect(latest().frames).toEqual(['{"token":"user","senderType":1}', 'to the shop'])

  closeSocket()
  const late = sendFrame('for the user')
  setSocketRole('store')
  vi.advanceTimersByTime(1000)
  latest().accept()
  vi.advanceTimersByTime(100)
  await expect(late).rejects.toThrow('连接已断开')
  expect(latest().frames).toEqual(['{"token":"store","senderType":2}'])
})

test('rejects a waiting frame if the connection does not come back in time', async () => {
  await openAccepted()
  vi.advanceTimersByTime(100)
  closeSocket()
  const [refused, silent] = [sendFrame('1'), vi.fn()]
  vi.advanceTimersByTime(1000)
  latest().break()
  await expect(refused).rejects.toThrow('连接已断开')

  closeSocket()
  sendFrame('2').catch(silent)
  await vi.advanceTimersByTimeAsync(5000)
  expect(silent).toHaveBeenCalled()
})

test('stays closed for a role without a token until the role changes', async () => {
  await openAccepted()
  setSocketRole('takeoutSeller')
  closeSocket()
  vi.advanceTimersByTime(10_000)
  expect(FakeSocket.all).toHaveLength(1)
  setSocketRole('')
  closeSocket()
  vi.advanceTimersByTime(1000)
  latest().accept()
  vi.advanceTimersByTime(100)
  expect(latest().frames).toEqual(['{"token":"user","senderType":1}'])
})

test('a second connection replaces the first', async () => {
  const heard = vi.fn()
  bus.on('receiveMsg', heard)
  await openAccepted()
  const first = latest()
  await openAccepted()
  first.receive('old')
  latest().receive('new')
  vi.advanceTimersByTime(5000)
  expect(heard.mock.calls).toEqual([['new']])
  expect([first.readyState, FakeSocket.all.length]).toEqual([3, 2])
  bus.off('receiveMsg', heard)
})

test('stays closed after a logout in a seller console', async () => {
  tokens.saveTakeoutSellerToken('seller')
  setSocketRole('takeoutSeller')
  await openAccepted()
  globalStore.logOut()
  vi.advanceTimersByTime(60_000)
  expect([FakeSocket.all.length, latest().readyState]).toEqual([1, 3])
})

test('passes frames to listeners by type until they unmount, and skips damaged frames', async () => {
  const [chats, rooms] = [vi.fn<(frame: Frame) => void>(), vi.fn<(frame: Frame) => void>()]
  const [chatScope, roomScope] = [effectScope(), effectScope()]
  chatScope.run(() => useFrames([1], chats))
  roomScope.run(() => useFrames([4, 5], rooms))
  await openAccepted()
  for (const text of [
    '{"msgType":4,"contentType":5}',
    '{"msgType":"1"}',
    '{',
    'null',
    '7',
    '{"sender":3}',
    '{"msgType":2}',
    '{"msgType":5}',
  ])
    latest().receive(text)
  roomScope.stop()
  latest().receive('{"msgType":4}')
  chatScope.stop()
  expect(chats.mock.calls).toEqual([[{ msgType: '1' }], [{ sender: 3 }]])
  expect(rooms.mock.calls).toEqual([[{ msgType: 4, contentType: 5 }], [{ msgType: 5 }]])
})
