/** Encodes picture and sound, and sends them as FLV over a WebSocket that reconnects when it is lost. */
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
import { pictureHeader, picturePacket, soundHeaders, soundPackets } from './flv'

const RETRY_MS = 1000
/** If more bytes than this are unsent, packets are dropped, because the delay would only grow. */
const MAX_BUFFERED_BYTES = 1_000_000
const REPLACED = 4409
/** Close codes after which reconnecting is useless. */
const finalCloseCodes: Record<number, string> = {
  4404: '推流地址已失效，请重新开播',
  [REPLACED]: '直播已在其他设备上继续',
  4410: '直播已结束',
}

/** Uses the time of day, so that the stream's clock goes on after a lost connection or a reload. */
const timeOf = ({ timestamp }: EncodedPacket) => Math.round(timestamp * 1000) % 2 ** 31

/**
 * An output only keeps its encoder running; the packets are sent from callbacks. Picture and sound have one each, because in a
 * shared output one would wait for the other.
 */
const openOutput = () => new Output({ format: new MkvOutputFormat({ appendOnly: true }), target: new NullTarget() })

type Tag = Uint8Array<ArrayBuffer>
type ConnectionState = 'open' | 'lost' | { error: string; isReplaced: boolean }

/**
 * Keeps one encoder with fixed settings from the first push to the end: a player may freeze for good when the configuration
 * changes in the middle of a stream.
 */
export class Push {
  private readonly outputs = [openOutput(), openOutput()] as const
  private readonly headers = new Map<'picture' | 'sound', Tag>()
  private socket?: WebSocket
  private url?: string
  private timer?: ReturnType<typeof setTimeout>
  /** After a gap, pictures are useless until the next key frame. */
  private needsKeyFrame = true

  /** `onConnectionState` receives `open` once a picture has been sent. */
  constructor(private readonly onConnectionState: (state: ConnectionState) => void) {}

  private readonly picture = new VideoSampleSource({
    codec: 'avc',
    // The baseline profile of H.264: older browsers can't encode any other.
    fullCodecString: 'avc1.42e01f',
    quality: new Quality({ bitrate: 1_500_000 }),
    latencyMode: 'realtime',
    // Seconds between key frames. A new viewer starts at the latest one, so the delay grows with this.
    keyFrameInterval: 1,
    onEncodedPacket: (packet, meta) => {
      const record = meta?.decoderConfig?.description
      if (record) this.sendHeader('picture', pictureHeader(timeOf(packet), new Uint8Array(record as ArrayBuffer)))
      const isKeyFrame = packet.type === 'key'
      if (this.needsKeyFrame && !isKeyFrame) return
      const isSent = this.send(picturePacket(timeOf(packet), packet.data, isKeyFrame))
      if (isSent && this.needsKeyFrame) this.onConnectionState('open')
      this.needsKeyFrame = !isSent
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
          if (config) this.sendHeader('sound', soundHeaders[codec](timeOf(packet), config))
          this.send(soundPackets[codec](timeOf(packet), packet.data))
        },
      },
      { timestampBase: 'unix' },
    )
    sound.errorPromise.catch((reason: unknown) => console.error('The audio of the live stream has stopped:', reason))
    const [forPicture, forSound] = this.outputs
    forPicture.addVideoTrack(this.picture)
    forSound.addAudioTrack(sound)
    await Promise.all([forPicture.start(), forSound.start()])
  }

  /** Whether this is connected, or trying to connect. */
  get isActive() {
    return this.url !== undefined
  }

  async sendFrame(canvas: OffscreenCanvas) {
    if (this.socket?.readyState !== WebSocket.OPEN) return
    const sample = new VideoSample(canvas, { timestamp: Date.now() / 1000, duration: 0 })
    try {
      await this.picture.add(sample, this.needsKeyFrame ? { keyFrame: true } : undefined)
    } finally {
      sample.close()
    }
  }

  connect(url: string) {
    this.disconnect()
    this.url = url
    this.open(url)
  }

  /** Reconnects after a change of network: the old connection may still seem open, but leads nowhere. */
  reconnect() {
    if (!this.url) return
    this.onConnectionState('lost')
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
      this.needsKeyFrame = true
      for (const header of this.headers.values()) this.send(header)
    }
    socket.onclose = ({ code }) => {
      if (this.socket !== socket) return
      const error = finalCloseCodes[code]
      if (error) {
        this.disconnect()
        return this.onConnectionState({ error, isReplaced: code === REPLACED })
      }
      this.onConnectionState('lost')
      this.timer = setTimeout(() => this.url && this.open(this.url), RETRY_MS)
    }
  }

  private sendHeader(of: 'picture' | 'sound', tag: Tag) {
    this.headers.set(of, tag)
    this.send(tag)
  }

  private send(tag: Tag): boolean {
    if (this.socket?.readyState !== WebSocket.OPEN || this.socket.bufferedAmount > MAX_BUFFERED_BYTES) return false
    this.socket.send(tag)
    return true
  }
}
