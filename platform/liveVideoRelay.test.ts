import { expect, test } from 'vitest'
import { closeCodes, LiveVideoRelay } from './liveVideoRelay'

const tag = (kind: 8 | 9, ...body: number[]) => {
  const bytes = Buffer.alloc(11 + 8 + 4)
  bytes[0] = kind
  bytes.writeUIntBE(8, 1, 3)
  bytes.set(body, 11)
  return bytes
}
const videoHeader = tag(9, 0x17, 0, 0, 0, 0, 1)
const audioHeader = tag(8, 0x90, 1)
const keyFrame = (mark: number) => tag(9, 0x17, 1, 0, 0, 0, mark)
const change = (mark: number) => tag(9, 0x27, 1, 0, 0, 0, mark)
const audioFrame = (mark: number) => tag(8, 0x91, 0, 0, 0, 0, mark)

class FakeConnection {
  received: Buffer[] = []
  isSlow = false
  end?: number
  send = (bytes: Buffer) => this.received.push(bytes)
  unsentBytes = () => (this.isSlow ? 10_000_000 : 0)
  close = (code: number) => (this.end = code)
  /** Returns the bytes received since the last call. */
  take = () => Buffer.concat(this.received.splice(0))
}

function goLive() {
  const pictures = new LiveVideoRelay()
  const { pushUrl, liveUrl } = pictures.open(7)
  const join = (url: string) => {
    const connection = new FakeConnection()
    return { connection, end: pictures.connect(url, connection) }
  }
  const push = (...tags: Buffer[]) => tags.forEach((bytes) => streamer.end!.onMessage(bytes))
  const streamer = join(pushUrl)
  return { pictures, pushUrl, liveUrl, join, push, streamer }
}

test('a late viewer starts at the last keyframe, and then receives the same stream as everybody else', () => {
  const { push, join, liveUrl } = goLive()
  const { connection: early } = join(liveUrl)
  push(videoHeader, audioHeader, keyFrame(1), change(2), keyFrame(3), audioFrame(4), change(5))
  const { connection: late } = join(liveUrl)
  expect(late.take().subarray(13)).toEqual(Buffer.concat([videoHeader, audioHeader, keyFrame(3), audioFrame(4), change(5)]))
  expect(early.take().subarray(13)).toEqual(
    Buffer.concat([videoHeader, audioHeader, keyFrame(1), change(2), keyFrame(3), audioFrame(4), change(5)]),
  )
  push(change(6))
  expect([early.take(), late.take()]).toEqual([change(6), change(6)])
})

test('a slow viewer resumes at the next keyframe', () => {
  const { push, join, liveUrl } = goLive()
  push(videoHeader, keyFrame(1))
  const { connection } = join(liveUrl)
  connection.take()
  connection.isSlow = true
  push(change(2), keyFrame(3))
  connection.isSlow = false
  push(change(4), audioFrame(5), keyFrame(6), change(7))
  expect(connection.take()).toEqual(Buffer.concat([keyFrame(6), change(7)]))
})

test('viewers keep watching when the streamer reconnects, and are disconnected when the video format changes', () => {
  const { push, join, liveUrl, pushUrl, streamer } = goLive()
  push(videoHeader, keyFrame(1))
  const { connection } = join(liveUrl)
  connection.take()
  streamer.end!.onClose()
  const again = join(pushUrl)
  again.end!.onMessage(videoHeader)
  again.end!.onMessage(keyFrame(2))
  expect(connection.take()).toEqual(keyFrame(2))
  again.end!.onMessage(tag(9, 0x17, 0, 0, 0, 0, 99))
  expect(connection.end).toBeGreaterThan(0)
  expect(join(liveUrl).connection.take()).not.toContain(keyFrame(2))
})

test('accepts video only from the latest connection to the push address, and none after the room is closed', () => {
  const { pictures, join, push, liveUrl, pushUrl, streamer } = goLive()
  const { connection: viewer, end } = join(liveUrl)
  viewer.take()
  end!.onMessage(keyFrame(1))
  expect(viewer.take()).toHaveLength(0)
  expect(join(pushUrl.slice(0, -1)).connection.end).toBe(closeCodes.unknownAddress)

  const second = join(pushUrl)
  expect(streamer.connection.end).toBe(closeCodes.takenOver)
  streamer.end!.onClose()
  push(videoHeader, keyFrame(2))
  expect(viewer.take()).toHaveLength(0)
  expect(pictures.isOnAir(7)).toBe(true)

  pictures.close(7)
  expect([second.connection.end, viewer.end]).toEqual([closeCodes.ended, closeCodes.ended])
  expect(pictures.isOnAir(7)).toBe(false)
  expect(join(liveUrl).connection.end).toBe(closeCodes.unknownAddress)
  expect(pictures.open(7).pushUrl).not.toBe(pushUrl)
})
