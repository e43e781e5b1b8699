/**
 * Shrinks a video on the phone itself, so that it can be uploaded. The library behind this is large: import this file only when
 * it is needed.
 */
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

/** `unreadable`: not a video, or damaged. `codec`: the browser can't decode this video, or can't encode any. */
export type ShrinkFailure = 'unreadable' | 'codec' | 'too long' | 'canceled'
export type ShrinkResult = { video: Blob; seconds: number } | { failure: ShrinkFailure }

interface ShrinkOptions {
  maxBytes: number
  /** Called with the finished part, from 0 to 1. */
  onProgress?: (part: number) => void
  signal?: AbortSignal
}

const SOUND_BITRATE = 40_000
/** The longer the video, the lower the bitrate it can have, and the smaller the picture that still looks good with it. */
const sizes = [
  { bitrate: 1_800_000, shortSide: 720, frameRate: 30 },
  { bitrate: 700_000, shortSide: 540, frameRate: 24 },
  { bitrate: 330_000, shortSide: 432, frameRate: 20 },
  { bitrate: 150_000, shortSide: 360, frameRate: 15 },
  { bitrate: 60_000, shortSide: 270, frameRate: 12 },
]
/** The share of the allowed size to aim for, as an encoder may exceed its bitrate. */
const TARGET_SHARE = 0.88
const KEY_FRAME_SECONDS = 10
/** Of a long video, this much is encoded first as a sample, to find out early whether the encoder keeps its bitrate. */
const SAMPLE_SECONDS = KEY_FRAME_SECONDS
const LONG_SECONDS = 90

/**
 * AAC plays everywhere, but not every browser can write it. An AAC track that is small enough, or leaves the largest picture its
 * bitrate, is kept as it is. It may be larger where the browser can't write AAC. Any other sound is encoded again, as AAC or else
 * as Opus. iPhones before iOS 26 can write neither, so it is dropped there.
 */
export async function planSound(
  sound: Pick<InputAudioTrack, 'computePacketStats' | 'getCodec'> | null,
  bitrateBudget: number,
): Promise<{ audio?: ConversionAudioOptions; bitrate: number }> {
  if (!sound) return { bitrate: 0 }
  const speechSettings = { numberOfChannels: 1, sampleRate: 48_000, quality: new Quality({ bitrate: SOUND_BITRATE }) }
  const codec = await getFirstEncodableAudioCodec(['aac', 'opus'], speechSettings)
  const { averageBitrate } = await sound.computePacketStats(200)
  const maxKeptBitrate = codec
    ? Math.max(bitrateBudget / (codec === 'aac' ? 12 : 6), bitrateBudget - sizes[0]!.bitrate)
    : Math.min(bitrateBudget / 2, bitrateBudget - sizes.at(-1)!.bitrate)
  if ((await sound.getCodec()) === 'aac' && averageBitrate < maxKeptBitrate) return { bitrate: averageBitrate }
  return codec
    ? { audio: { ...speechSettings, codec, forceTranscode: true }, bitrate: SOUND_BITRATE }
    : { audio: { discard: true }, bitrate: 0 }
}

/** Encodes the video again. Rejects with a `ConversionCanceledError` when cancelled; undefined when the browser can't do it. */
async function convert(
  input: Input,
  options: Pick<ConversionOptions, 'video' | 'audio' | 'trim'>,
  { onProgress, signal }: Pick<ShrinkOptions, 'onProgress' | 'signal'>,
): Promise<ArrayBuffer | undefined> {
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target: new BufferTarget() })
  // Empty `tags` drop the phone's metadata, which tells where the video was taken.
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

async function shrink(input: Input, file: Blob, { maxBytes, onProgress, signal }: ShrinkOptions): Promise<ShrinkResult> {
  const picture = await input.getPrimaryVideoTrack().catch(() => null)
  if (!picture) return { failure: 'unreadable' }
  const seconds = await input.computeDuration()
  if (file.size <= maxBytes) return { video: file, seconds }
  if (!(await picture.canDecode()) || !(await canEncodeVideo('avc'))) return { failure: 'codec' }

  const [width, height] = [await picture.getDisplayWidth(), await picture.getDisplayHeight()]
  const bitrateBudget = (maxBytes * 8 * TARGET_SHARE) / seconds
  const sound = await planSound(await input.getPrimaryAudioTrack(), bitrateBudget)
  const bitrate = Math.floor(bitrateBudget - sound.bitrate)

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
      // The sample is too large: try a smaller picture or, for a small excess or at the smallest size, a lower bitrate.
      if (excess > 1.1 && size !== fitting.at(-1)) continue
      if (excess > 1) rate /= excess * excess
    }
    const buffer = await write(rate)
    if (!buffer) return { failure: 'codec' }
    if (buffer.byteLength <= maxBytes) return { video: new Blob([buffer], { type: 'video/mp4' }), seconds }
  }
  return { failure: 'too long' }
}

export async function shrinkVideo(file: Blob, options: ShrinkOptions): Promise<ShrinkResult> {
  const input = new Input({ source: new BlobSource(file), formats: ALL_FORMATS })
  try {
    return await shrink(input, file, options)
  } catch (reason) {
    if (reason instanceof ConversionCanceledError) return { failure: 'canceled' }
    throw reason
  } finally {
    input.dispose()
  }
}
