/** Makes a video small enough for an upload, on the phone itself. Its library is large: import this file when it is needed. */
import {
  ALL_FORMATS,
  BlobSource,
  BufferTarget,
  canEncodeVideo,
  Conversion,
  ConversionCanceledError,
  getFirstEncodableAudioCodec,
  Input,
  Mp4OutputFormat,
  Output,
  Quality,
  type ConversionAudioOptions,
  type ConversionOptions,
  type InputAudioTrack,
} from 'mediabunny'

/** `unreadable`: no video, or damaged. `codec`: the browser can't read its picture, or can't write one. */
export type ShrinkFailure = 'unreadable' | 'codec' | 'too long' | 'canceled'
export type Shrunk = { video: Blob; seconds: number } | { failure: ShrinkFailure }

interface Wishes {
  maxBytes: number
  /** Hears how much is done, from 0 to 1. */
  onProgress?: (part: number) => void
  signal?: AbortSignal
}

const SOUND_BITRATE = 40_000
/** The longer a video, the fewer bits a second it may have: a smaller picture then shows more than blocks. */
const sizes = [
  { bitrate: 1_800_000, shortSide: 720, frameRate: 30 },
  { bitrate: 700_000, shortSide: 540, frameRate: 24 },
  { bitrate: 330_000, shortSide: 432, frameRate: 20 },
  { bitrate: 150_000, shortSide: 360, frameRate: 15 },
  { bitrate: 60_000, shortSide: 270, frameRate: 12 },
]
/** How much of the room is aimed at: an encoder may miss its rate. */
const AIM = 0.88
const KEY_FRAME_SECONDS = 10
/** Of a long video this much is written first: whether it keeps its rate must not turn out after minutes. */
const SAMPLE_SECONDS = KEY_FRAME_SECONDS
const LONG_SECONDS = 90

/**
 * AAC plays everywhere, but not every browser writes it: one that doesn't keeps the sound as it is where there is room.
 * With much room every browser does. iPhones before iOS 26 write no sound at all: what is not kept there is lost.
 */
async function planSound(sound: InputAudioTrack | null, room: number): Promise<{ audio?: ConversionAudioOptions; bitrate: number }> {
  if (!sound) return { bitrate: 0 }
  const spoken = { numberOfChannels: 1, sampleRate: 48_000, quality: new Quality({ bitrate: SOUND_BITRATE }) }
  const codec = await getFirstEncodableAudioCodec(['aac', 'opus'], spoken)
  const { averageBitrate } = await sound.computePacketStats(200)
  const mostKept = codec ? room / (codec === 'aac' ? 12 : 6) : Math.min(room / 2, room - sizes.at(-1)!.bitrate)
  if ((await sound.getCodec()) === 'aac' && averageBitrate < mostKept) return { bitrate: averageBitrate }
  return codec ? { audio: { ...spoken, codec, forceTranscode: true }, bitrate: SOUND_BITRATE } : { audio: { discard: true }, bitrate: 0 }
}

/** Writes the video anew. Rejects with a `ConversionCanceledError` when it is given up; undefined when the browser can't. */
async function convert(
  input: Input,
  options: Pick<ConversionOptions, 'video' | 'audio' | 'trim'>,
  { onProgress, signal }: Pick<Wishes, 'onProgress' | 'signal'>,
): Promise<ArrayBuffer | undefined> {
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target: new BufferTarget() })
  // The notes of the phone tell where the video was taken.
  const conversion = await Conversion.init({ input, output, tracks: 'primary', tags: {}, ...options })
  if (!conversion.isValid || !conversion.utilizedTracks.some((track) => track.isVideoTrack())) return undefined
  if (onProgress) conversion.onProgress = onProgress
  const cancel = () => void conversion.cancel()
  signal?.addEventListener('abort', cancel)
  if (signal?.aborted) cancel()
  try {
    await conversion.execute()
  } finally {
    signal?.removeEventListener('abort', cancel)
  }
  return output.target.buffer ?? undefined
}

async function shrink(input: Input, file: Blob, { maxBytes, onProgress, signal }: Wishes): Promise<Shrunk> {
  const picture = await input.getPrimaryVideoTrack().catch(() => null)
  if (!picture) return { failure: 'unreadable' }
  const seconds = await input.computeDuration()
  if (file.size <= maxBytes) return { video: file, seconds }
  if (!(await picture.canDecode()) || !(await canEncodeVideo('avc'))) return { failure: 'codec' }

  const [width, height] = [await picture.getDisplayWidth(), await picture.getDisplayHeight()]
  const room = (maxBytes * 8 * AIM) / seconds
  const sound = await planSound(await input.getPrimaryAudioTrack(), room)
  const bitrate = Math.floor(room - sound.bitrate)

  const fitting = sizes.filter((size) => size.bitrate <= bitrate)
  for (const size of fitting) {
    const scale = Math.min(1, size.shortSide / Math.min(width, height))
    const even = (length: number) => Math.round((length * scale) / 2) * 2
    const write = (rate: number, trim?: ConversionOptions['trim']) => {
      const quality = new Quality({ bitrate: Math.floor(rate) })
      const shape = { width: even(width), height: even(height), fit: 'fill', frameRate: size.frameRate } as const
      const video = { ...shape, codec: 'avc', quality, keyFrameInterval: KEY_FRAME_SECONDS, forceTranscode: true } as const
      return convert(input, { video, audio: sound.audio, trim }, { signal, onProgress: trim ? undefined : onProgress })
    }

    let rate = bitrate
    if (seconds > LONG_SECONDS) {
      const middle = seconds / 2
      const sample = await write(rate, { start: middle, end: middle + SAMPLE_SECONDS })
      if (!sample) return { failure: 'codec' }
      const excess = ((sample.byteLength / SAMPLE_SECONDS) * seconds) / (maxBytes * 0.95)
      // A lively picture: a smaller one needs less, and the smallest a lower rate.
      if (excess > 1.1 && size !== fitting.at(-1)) continue
      if (excess > 1) rate /= excess * excess
    }
    const buffer = await write(rate)
    if (!buffer) return { failure: 'codec' }
    if (buffer.byteLength <= maxBytes) return { video: new Blob([buffer], { type: 'video/mp4' }), seconds }
  }
  return { failure: 'too long' }
}

export async function shrinkVideo(file: Blob, wishes: Wishes): Promise<Shrunk> {
  const input = new Input({ source: new BlobSource(file), formats: ALL_FORMATS })
  try {
    return await shrink(input, file, wishes)
  } catch (reason) {
    if (reason instanceof ConversionCanceledError) return { failure: 'canceled' }
    throw reason
  } finally {
    input.dispose()
  }
}
