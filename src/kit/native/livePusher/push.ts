/** Encodes a picture and a sound, and sends them as FLV over a WebSocket that is opened anew whenever it is lost. */
import {
  canEncodeAudio,
  MediaStreamAudioTrackSource,
  MkvOutputFormat,
  NullTarget,
  Output,
  Quality,
  VideoSample,
  VideoSampleSource,
  type EncodedPacket,
} from 'mediabunny'
import { pictureHead, picturePacket, soundHeads, soundPackets } from './flv'

const RETRY_MS = 1000
/** Bytes on their way: beyond that the delay would only grow. */
const MOST_WAITING = 1_000_000
/** The server says by these codes that coming again is of no use. */
const finalCodes: Record<number, string> = {
  4404: '推流地址已失效，请重新开播',
  4409: '直播已在其他设备上继续',
  4410: '直播已结束',
}

/** The time of day: so the stream's clock goes on over a lost line and a reloaded page. */
const timeOf = ({ timestamp }: EncodedPacket) => Math.round(timestamp * 1000) % 2 ** 31

/** The packets leave by callbacks; an output only keeps its encoder going. Each has its own, for one would wait for the other. */
const openOutput = () => new Output({ format: new MkvOutputFormat({ appendOnly: true }), target: new NullTarget() })

type Tag = Uint8Array<ArrayBuffer>
type Line = 'open' | 'lost' | { fault: string }

/**
 * One encoder, whose settings never change, works from the first push to the end: a player that gets a new configuration
 * in the middle of a stream may stand still for good.
 */
export class Push {
  private readonly outputs = [openOutput(), openOutput()] as const
  private readonly heads = new Map<'picture' | 'sound', Tag>()
  private socket?: WebSocket
  private url?: string
  private timer?: ReturnType<typeof setTimeout>
  /** Pictures after a gap are of no use before the next whole one. */
  private needsWhole = true

  /** `onLine` hears `open` once a picture is on its way. */
  constructor(private readonly onLine: (line: Line) => void) {}

  private readonly picture = new VideoSampleSource({
    codec: 'avc',
    // The plainest kind of H.264: older browsers write no other.
    fullCodecString: 'avc1.42e01f',
    quality: new Quality({ bitrate: 1_500_000 }),
    latencyMode: 'realtime',
    // Who comes late sees the picture since the last whole one, so the delay grows with this.
    keyFrameInterval: 1,
    onEncodedPacket: (packet, meta) => {
      const record = meta?.decoderConfig?.description
      if (record) this.sendHead('picture', pictureHead(timeOf(packet), new Uint8Array(record as ArrayBuffer)))
      const isWhole = packet.type === 'key'
      if (this.needsWhole && !isWhole) return
      const isSent = this.send(picturePacket(timeOf(packet), packet.data, isWhole))
      if (isSent && this.needsWhole) this.onLine('open')
      this.needsWhole = !isSent
    },
  })

  async begin(microphone: MediaStreamAudioTrack) {
    // Some browsers have no AAC encoder.
    const codec = (await canEncodeAudio('aac')) ? 'aac' : 'opus'
    const sound = new MediaStreamAudioTrackSource(
      microphone,
      {
        codec,
        quality: new Quality({ bitrate: 64_000 }),
        onEncodedPacket: (packet, meta) => {
          const config = meta?.decoderConfig
          if (config) this.sendHead('sound', soundHeads[codec](timeOf(packet), config))
          this.send(soundPackets[codec](timeOf(packet), packet.data))
        },
      },
      { timestampBase: 'unix' },
    )
    sound.errorPromise.catch((reason: unknown) => console.error('The sound of the live has ended', reason))
    const [forPicture, forSound] = this.outputs
    forPicture.addVideoTrack(this.picture)
    forSound.addAudioTrack(sound)
    await Promise.all([forPicture.start(), forSound.start()])
  }

  /** Whether it is connected, or tries to be. */
  get isWanted() {
    return this.url !== undefined
  }

  async show(canvas: OffscreenCanvas) {
    if (this.socket?.readyState !== WebSocket.OPEN) return
    const sample = new VideoSample(canvas, { timestamp: Date.now() / 1000, duration: 0 })
    try {
      await this.picture.add(sample, this.needsWhole ? { keyFrame: true } : undefined)
    } finally {
      sample.close()
    }
  }

  connect(url: string) {
    this.disconnect()
    this.url = url
    this.open(url)
  }

  /** For another network: a line of the one before may stay open there, and lead nowhere. */
  renew() {
    if (!this.url) return
    this.onLine('lost')
    this.connect(this.url)
  }

  disconnect() {
    clearTimeout(this.timer)
    this.url = undefined
    this.socket?.close()
    this.socket = undefined
  }

  async end() {
    this.disconnect()
    await Promise.all(this.outputs.map((output) => output.cancel()))
  }

  private open(url: string) {
    const socket = (this.socket = new WebSocket(url))
    socket.onopen = () => {
      this.needsWhole = true
      for (const head of this.heads.values()) this.send(head)
    }
    socket.onclose = ({ code }) => {
      if (this.socket !== socket) return
      const fault = finalCodes[code]
      if (fault) {
        this.disconnect()
        return this.onLine({ fault })
      }
      this.onLine('lost')
      this.timer = setTimeout(() => this.url && this.open(this.url), RETRY_MS)
    }
  }

  private sendHead(of: 'picture' | 'sound', tag: Tag) {
    this.heads.set(of, tag)
    this.send(tag)
  }

  private send(tag: Tag): boolean {
    if (this.socket?.readyState !== WebSocket.OPEN || this.socket.bufferedAmount > MOST_WAITING) return false
    this.socket.send(tag)
    return true
  }
}
