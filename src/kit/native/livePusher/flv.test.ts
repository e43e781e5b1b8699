import { expect, test } from 'vitest'
import { soundHeaders, soundPackets } from './flv'

/** Reads an audio tag field by field, as a player does. */
function readSound(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer)
  const text = (at: number, length: number) => new TextDecoder().decode(bytes.subarray(at, at + length))
  const size = view.getUint32(0) & 0xffffff
  const format = bytes[11]! >> 4
  const tag = {
    kind: bytes[0],
    ms: ((bytes[7]! << 24) | (view.getUint32(4) >>> 8)) >>> 0,
    stream: view.getUint32(7) & 0xffffff,
    sizeBehind: view.getUint32(11 + size),
    length: bytes.length,
    format,
  }
  if (format === 10) {
    const [rate, bits, channels] = [(bytes[11]! >> 2) & 3, (bytes[11]! >> 1) & 1, bytes[11]! & 1]
    return { ...tag, rate, bits, channels, packet: bytes[12], data: [...bytes.subarray(13, 11 + size)] }
  }
  const packet = bytes[11]! & 15
  const known = { ...tag, packet, codec: text(12, 4) }
  if (packet) return { ...known, data: [...bytes.subarray(16, 11 + size)] }
  return {
    ...known,
    name: text(16, 8),
    version: bytes[24],
    channels: bytes[25],
    skippedSamples: view.getUint16(26, true),
    sampleRate: view.getUint32(28, true),
    gain: view.getInt16(32, true),
    mapping: bytes[34],
  }
}

/** FLV stores the upper 8 bits of a time separately. */
const ms = 0x12345678
const tagOf = (size: number) => ({ kind: 8, ms, stream: 0, sizeBehind: 11 + size, length: 15 + size })

test('tells players the format of AAC sound', () => {
  const aac = { format: 10, rate: 3, bits: 1, channels: 1 }
  const description = new Uint8Array([0x11, 0x90]).buffer
  const head = soundHeaders.aac(ms, { codec: 'mp4a.40.2', numberOfChannels: 2, sampleRate: 48000, description })
  expect(readSound(head)).toEqual({ ...tagOf(4), ...aac, packet: 0, data: [0x11, 0x90] })
  expect(readSound(soundPackets.aac(ms, new Uint8Array([7, 8, 9])))).toEqual({ ...tagOf(5), ...aac, packet: 1, data: [7, 8, 9] })
})

test.each([
  [1, 48000],
  [2, 24000],
])('tells players the format of Opus sound with %i channel(s) at %i Hz', (channels, sampleRate) => {
  const opus = { format: 9, codec: 'Opus' }
  expect(readSound(soundHeaders.opus(ms, { codec: 'opus', numberOfChannels: channels, sampleRate }))).toEqual({
    ...tagOf(24),
    ...opus,
    packet: 0,
    name: 'OpusHead',
    version: 1,
    channels,
    skippedSamples: 312,
    sampleRate,
    gain: 0,
    mapping: 0,
  })
  expect(readSound(soundPackets.opus(ms, new Uint8Array([7, 8])))).toEqual({ ...tagOf(7), ...opus, packet: 1, data: [7, 8] })
})
