/*
 * Tests LiveVideoRelay from outside, through fake connections that stand for one streamer and
 * several viewers. goLive opens room 7 and connects the streamer; tags pushed there should turn up
 * in the viewers' records. Each take clears a record, so an expectation covers just the bytes
 * since the previous one. Between them the tests cover joining late, falling behind, reconnecting,
 * and who may push until the room is closed.
 */
import { expect, test } from 'vitest'
import { closeCodes, LiveVideoRelay } from './liveVideoRelay'

/**
 * Builds a tag of 23 bytes with a fixed body size of 8, written as a three-byte number after the
 * kind. A shorter body leaves zeros behind it, so every tag has the same length whatever it
 * carries.
 */
const tag = (kind: 8 | 9, ...body: number[]) => {
  const bytes = Buffer.alloc(11 + 8 + 4)
  bytes[0] = kind
  bytes.writeUIntBE(8, 1, 3)
  bytes.set(body, 11)
  return bytes
}
const videoHeader = tag(9, 0x17, 0, 0, 0, 0, 1)
const audioHeader = tag(8, 0x90, 1)
/**
 * Differs from videoHeader in its second body byte, 1 instead of 0. The mark goes into the body so
 * that an expectation can name exactly which frame arrived.
 */
const keyFrame = (mark: number) => tag(9, 0x17, 1, 0, 0, 0, mark)
const deltaFrame = (mark: number) => tag(9, 0x27, 1, 0, 0, 0, mark)
const audioFrame = (mark: number) => tag(8, 0x91, 0, 0, 0, 0, mark)

class FakeConnection {
  received: Buffer[] = []
  isSlow = false
  closeCode?: number
  send = (bytes: Buffer) => this.received.push(bytes)
  /**
   * Reports a large backlog on demand, so a test can make a viewer slow without sending that much
   * data.
   */
  unsentBytes = () => (this.isSlow ? 10_000_000 : 0)
  close = (code: number) => (this.closeCode = code)
  /** Returns the bytes received since the last call. */
  take = () => Buffer.concat(this.received.splice(0))
}

function goLive() {
  const relay = new LiveVideoRelay()
  const { pushUrl, liveUrl } = relay.open(7)
  const join = (url: string) => {
    const connection = new FakeConnection()
    return { connection, handlers: relay.connect(url, connection) }
  }
  // Sends through the first streamer's handlers even after another connection has taken over,
  // which the last test relies on.
  const push = (...tags: Buffer[]) => tags.forEach((bytes) => streamer.handlers!.onMessage(bytes))
  const streamer = join(pushUrl)
  return { relay, pushUrl, liveUrl, join, push, streamer }
}

test('a late viewer starts at the last keyframe, and then receives the same stream as everybody else', () => {
  const { push, join, liveUrl } = goLive()
  const { connection: early } = join(liveUrl)
  push(videoHeader, audioHeader, keyFrame(1), deltaFrame(2), keyFrame(3), audioFrame(4), deltaFrame(5))
  const { connection: late } = join(liveUrl)
  // The first 13 bytes, the FLV file header with its leading size field, are skipped. keyFrame(1)
  // and deltaFrame(2) must be absent, as keyFrame(3) makes them needless for decoding.
  expect(late.take().subarray(13)).toEqual(Buffer.concat([videoHeader, audioHeader, keyFrame(3), audioFrame(4), deltaFrame(5)]))
  expect(early.take().subarray(13)).toEqual(
    Buffer.concat([videoHeader, audioHeader, keyFrame(1), deltaFrame(2), keyFrame(3), audioFrame(4), deltaFrame(5)]),
  )
  push(deltaFrame(6))
  expect([early.take(), late.take()]).toEqual([deltaFrame(6), deltaFrame(6)])
})

test('a slow viewer resumes at the next keyframe', () => {
  const { push, join, liveUrl } = goLive()
  push(videoHeader, keyFrame(1))
  const { connection } = join(liveUrl)
  // Throws away what came on joining, so the final expectation holds just what follows.
  connection.take()
  connection.isSlow = true
  push(deltaFrame(2), keyFrame(3))
  connection.isSlow = false
  // The connection is fast again, but deltaFrame(4) builds on frames this viewer never got.
  // Nothing may arrive before keyFrame(6), not even the audio.
  push(deltaFrame(4), audioFrame(5), keyFrame(6), deltaFrame(7))
  expect(connection.take()).toEqual(Buffer.concat([keyFrame(6), deltaFrame(7)]))
})

test('viewers keep watching when the streamer reconnects, and are disconnected when the video format changes', () => {
  const { push, join, liveUrl, pushUrl, streamer } = goLive()
  push(videoHeader, keyFrame(1))
  const { connection } = join(liveUrl)
  connection.take()
  streamer.handlers!.onClose()
  const again = join(pushUrl)
  again.handlers!.onMessage(videoHeader)
  again.handlers!.onMessage(keyFrame(2))
  // The header sent again after reconnecting is the same as before, so the viewer must not receive
  // it a second time.
  expect(connection.take()).toEqual(keyFrame(2))
  again.handlers!.onMessage(tag(9, 0x17, 0, 0, 0, 0, 99))
  // Any positive code passes; what counts is that the relay ended the connection, since closeCode
  // is undefined until then.
  expect(connection.closeCode).toBeGreaterThan(0)
  expect(join(liveUrl).connection.take()).not.toContain(keyFrame(2))
})

test('accepts video only from the latest connection to the push address, and none after the room is closed', () => {
  const { relay, join, push, liveUrl, pushUrl, streamer } = goLive()
  const { connection: viewer, handlers } = join(liveUrl)
  viewer.take()
  // A viewer's handlers accept the call, yet the frame must reach nobody: watching gives no right
  // to push.
  handlers!.onMessage(keyFrame(1))
  expect(viewer.take()).toHaveLength(0)
  // One character less than the push address is already an unknown address.
  expect(join(pushUrl.slice(0, -1)).connection.closeCode).toBe(closeCodes.unknownAddress)

  const second = join(pushUrl)
  expect(streamer.connection.closeCode).toBe(closeCodes.takenOver)
  // The replaced connection closes late. The room must stay on air, because the second connection
  // is now the one that pushes.
  streamer.handlers!.onClose()
  push(videoHeader, keyFrame(2))
  expect(viewer.take()).toHaveLength(0)
  expect(relay.isOnAir(7)).toBe(true)

  relay.close(7)
  expect([second.connection.closeCode, viewer.closeCode]).toEqual([closeCodes.ended, closeCodes.ended])
  expect(relay.isOnAir(7)).toBe(false)
  expect(join(liveUrl).connection.closeCode).toBe(closeCodes.unknownAddress)
  // Opening the same room again gives a new push address, so whoever kept the old one can't push
  // into the next live.
  expect(relay.open(7).pushUrl).not.toBe(pushUrl)
})
