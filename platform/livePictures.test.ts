/*
 * Tests LivePictures without a network: small hand-made FLV tags go in through the streamer's
 * line, and fake lines record what the relay sends or closes. goLive opens channel 7 and connects
 * the streamer; viewers join with liveUrl. Since take empties a line's record, each look shows
 * just what came after the one before, and the order of looks is part of each test.
 */
import { expect, test } from 'vitest'
import { lineEnds, LivePictures } from './livePictures'

/**
 * Makes 23 bytes: 11 of tag header, 8 of body and 4 at the end. The length field says 8 because
 * the relay drops a tag unless that field equals its size less 15.
 */
const tag = (kind: 8 | 9, ...body: number[]) => {
  const bytes = Buffer.alloc(11 + 8 + 4)
  bytes[0] = kind
  bytes.writeUIntBE(8, 1, 3)
  bytes.set(body, 11)
  return bytes
}
/**
 * The second body byte decides: 0 makes this a head, 1 makes it a picture. In `change`, 0x27 has
 * the high half 2 rather than 1, so it isn't whole. The mark in a tag's body tells otherwise equal
 * tags apart.
 */
const pictureHead = tag(9, 0x17, 0, 0, 0, 0, 1)
const soundHead = tag(8, 0x90, 1)
const whole = (mark: number) => tag(9, 0x17, 1, 0, 0, 0, mark)
const change = (mark: number) => tag(9, 0x27, 1, 0, 0, 0, mark)
const sound = (mark: number) => tag(8, 0x91, 0, 0, 0, 0, mark)

class Line {
  got: Buffer[] = []
  isSlow = false
  end?: number
  send = (bytes: Buffer) => this.got.push(bytes)
  /**
   * Ten million is well over the relay's limit of one million waiting bytes.
   */
  waiting = () => (this.isSlow ? 10_000_000 : 0)
  close = (code: number) => (this.end = code)
  /** What has come since the last look. */
  take = () => Buffer.concat(this.got.splice(0))
}

function goLive() {
  const pictures = new LivePictures()
  const { pushUrl, liveUrl } = pictures.open(7)
  const join = (url: string) => {
    const line = new Line()
    return { line, end: pictures.connect(url, line) }
  }
  // Uses streamer before its declaration, which works because push is first called after goLive
  // has returned.
  const push = (...tags: Buffer[]) => tags.forEach((bytes) => streamer.end!.receive(bytes))
  const streamer = join(pushUrl)
  return { pictures, pushUrl, liveUrl, join, push, streamer }
}

test('who comes late begins with the last whole picture, and all then see the same', () => {
  const { push, join, liveUrl } = goLive()
  const { line: early } = join(liveUrl)
  push(pictureHead, soundHead, whole(1), change(2), whole(3), sound(4), change(5))
  const { line: late } = join(liveUrl)
  // Cuts off the 13 bytes of FLV head that each viewer gets on joining.
  expect(late.take().subarray(13)).toEqual(Buffer.concat([pictureHead, soundHead, whole(3), sound(4), change(5)]))
  expect(early.take().subarray(13)).toEqual(Buffer.concat([pictureHead, soundHead, whole(1), change(2), whole(3), sound(4), change(5)]))
  push(change(6))
  expect([early.take(), late.take()]).toEqual([change(6), change(6)])
})

test('a slow viewer goes on with the next whole picture', () => {
  const { push, join, liveUrl } = goLive()
  push(pictureHead, whole(1))
  const { line } = join(liveUrl)
  line.take()
  line.isSlow = true
  // Even whole(3) is withheld while the line is slow. Once it is quick again, change(4) and
  // sound(5) still wait for whole(6).
  push(change(2), whole(3))
  line.isSlow = false
  push(change(4), sound(5), whole(6), change(7))
  expect(line.take()).toEqual(Buffer.concat([whole(6), change(7)]))
})

test('after a lost line the same stream goes on, and another one begins anew for all', () => {
  const { push, join, liveUrl, pushUrl, streamer } = goLive()
  push(pictureHead, whole(1))
  const { line } = join(liveUrl)
  line.take()
  streamer.end!.closed()
  const again = join(pushUrl)
  again.end!.receive(pictureHead)
  again.end!.receive(whole(2))
  // The repeated head equals the known one, so it isn't passed on and the viewer sees just the new
  // picture.
  expect(line.take()).toEqual(whole(2))
  // The last byte, 99 instead of 1, makes this another head, which closes the lines of all
  // viewers.
  again.end!.receive(tag(9, 0x17, 0, 0, 0, 0, 99))
  expect(line.end).toBeGreaterThan(0)
  expect(join(liveUrl).line.take()).not.toContain(whole(2))
})

test('only the push address pushes, one line at a time, and nothing counts once the room is closed', () => {
  const { pictures, join, push, liveUrl, pushUrl, streamer } = goLive()
  const { line: viewer, end } = join(liveUrl)
  viewer.take()
  end!.receive(whole(1))
  expect(viewer.take()).toHaveLength(0)
  expect(join(pushUrl.slice(0, -1)).line.end).toBe(lineEnds.unknownAddress)

  const second = join(pushUrl)
  expect(streamer.line.end).toBe(lineEnds.takenOver)
  // The old line reports its end after the takeover. That must not remove the new pusher, as
  // isOnAir confirms below.
  streamer.end!.closed()
  push(pictureHead, whole(2))
  expect(viewer.take()).toHaveLength(0)
  expect(pictures.isOnAir(7)).toBe(true)

  pictures.close(7)
  expect([second.line.end, viewer.end]).toEqual([lineEnds.over, lineEnds.over])
  expect(pictures.isOnAir(7)).toBe(false)
  expect(join(liveUrl).line.end).toBe(lineEnds.unknownAddress)
  expect(pictures.open(7).pushUrl).not.toBe(pushUrl)
})
