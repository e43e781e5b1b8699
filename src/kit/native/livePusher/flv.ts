/** Writes FLV as live streams carry it: one tag per packet, with its time in milliseconds. */
type Bytes = Uint8Array<ArrayBuffer>

function writeTag(kind: 8 | 9, ms: number, ...parts: (readonly number[] | Uint8Array)[]): Bytes {
  const HEADER_SIZE = 11
  const size = parts.reduce((sum, { length }) => sum + length, 0)
  const bytes = new Uint8Array(HEADER_SIZE + size + 4)
  const view = new DataView(bytes.buffer)
  view.setUint32(0, (kind << 24) | size)
  // The upper 8 bits of the time come after its lower 24.
  view.setUint32(4, ((ms & 0xffffff) << 8) | (ms >>> 24))
  let at = HEADER_SIZE
  for (const part of parts) {
    bytes.set(part, at)
    at += part.length
  }
  view.setUint32(at, HEADER_SIZE + size)
  return bytes
}

const letters = (text: string) => [...new TextEncoder().encode(text)]
const OPUS = letters('Opus')
const OPUS_HEAD = letters('OpusHead')

/** `record` is the H.264 decoder configuration, in the format of MP4 files. */
export const pictureHeader = (ms: number, record: Uint8Array) => writeTag(9, ms, [0x17, 0, 0, 0, 0], record)
export const picturePacket = (ms: number, data: Uint8Array, isKeyFrame: boolean) =>
  writeTag(9, ms, [isKeyFrame ? 0x17 : 0x27, 1, 0, 0, 0], data)

export const soundHeaders = {
  aac: (ms: number, { description }: AudioDecoderConfig) => writeTag(8, ms, [0xaf, 0], new Uint8Array(description as ArrayBuffer)),
  opus: (ms: number, { numberOfChannels, sampleRate }: AudioDecoderConfig) =>
    writeTag(8, ms, [0x90, ...OPUS], OPUS_HEAD, [
      1, numberOfChannels, 0x38, 1, sampleRate & 255, (sampleRate >> 8) & 255, sampleRate >> 16, 0, 0, 0, 0,
    ]), // prettier-ignore
}
export const soundPackets = {
  aac: (ms: number, data: Uint8Array) => writeTag(8, ms, [0xaf, 1], data),
  opus: (ms: number, data: Uint8Array) => writeTag(8, ms, [0x91, ...OPUS], data),
}
