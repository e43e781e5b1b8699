/** Relays live video from the streamer to all viewers, as FLV with one tag per message. */
import { randomBytes } from 'node:crypto'
import { addresses } from './addresses'

/** A room's id, or the name of a co-host's seat, such as "seat-7". */
export type Channel = number | string

export interface LiveAddresses {
  /** Anybody who knows this address can push video, so only the owner may receive it. */
  pushUrl: string
  /** The address for viewers. */
  liveUrl: string
}

/** The connection of a streamer or viewer, independent of the transport. */
export interface VideoConnection {
  send(bytes: Buffer): void
  /** Number of bytes that are not sent yet. */
  unsentBytes(): number
  close(code: number, reason: string): void
}

interface ConnectionHandlers {
  onMessage(tag: Buffer): void
  onClose(): void
}

/** Close codes after which a streamer gives up. After any other code it reconnects. */
export const closeCodes = { unknownAddress: 4404, takenOver: 4409, ended: 4410 } as const

const FLV_HEADER = Buffer.from([0x46, 0x4c, 0x56, 1, 5, 0, 0, 0, 9, 0, 0, 0, 0])
const [AUDIO, VIDEO] = [8, 9]
/** Unsent bytes above which a viewer is skipped until the next keyframe. */
const MAX_UNSENT_BYTES = 1_000_000
/** Limit for the bytes kept in `recent`: more than any stream sends between two keyframes. */
const MAX_RECENT_BYTES = 16_000_000

const isTag = (tag: Buffer) => tag.length > 16 && (tag[0] === AUDIO || tag[0] === VIDEO) && tag.readUIntBE(1, 3) === tag.length - 15
/** Whether a tag is a sequence header, which tells players how to decode the tags after it. */
const isSequenceHeader = (tag: Buffer) =>
  tag[0] === VIDEO ? tag[12] === 0 : (tag[11]! >> 4 === 10 && tag[12] === 0) || (tag[11]! >> 4 === 9 && (tag[11]! & 15) === 0)
const isKeyFrame = (tag: Buffer) => tag[0] === VIDEO && tag[11]! >> 4 === 1
/** Compares two headers without their timestamps. */
const isSameHeader = (one: Buffer, other: Buffer) => one.subarray(11).equals(other.subarray(11))

/** Relays one stream to its viewers. */
class ChannelRelay {
  readonly pushKey = randomBytes(18).toString('base64url')
  readonly liveKey = randomBytes(9).toString('base64url')
  streamer?: VideoConnection
  private readonly headers = new Map<number, Buffer>()
  /** Tags since the last keyframe, so that new viewers see a picture at once. */
  private recent: Buffer[] = []
  private recentSize = 0
  /** `isBehind` is true while a viewer waits for the next keyframe. */
  private readonly viewers = new Map<VideoConnection, { isBehind: boolean }>()

  push(connection: VideoConnection): ConnectionHandlers {
    this.streamer?.close(closeCodes.takenOver, 'Another connection has taken over')
    this.streamer = connection
    return {
      onMessage: (tag) => this.streamer === connection && isTag(tag) && this.handleTag(tag),
      onClose: () => {
        if (this.streamer === connection) this.streamer = undefined
      },
    }
  }

  watch(connection: VideoConnection): ConnectionHandlers {
    connection.send(Buffer.concat([FLV_HEADER, ...this.headers.values(), ...this.recent]))
    this.viewers.set(connection, { isBehind: !this.recent.length })
    return { onMessage: () => {}, onClose: () => this.viewers.delete(connection) }
  }

  end(code: number, reason: string) {
    for (const connection of [this.streamer, ...this.viewers.keys()]) connection?.close(code, reason)
    this.streamer = undefined
    this.viewers.clear()
  }

  private handleTag(tag: Buffer) {
    if (isSequenceHeader(tag)) return this.handleHeader(tag)
    if (isKeyFrame(tag) || this.recentSize > MAX_RECENT_BYTES) {
      this.recent = []
      this.recentSize = 0
    }
    if (this.recent.length || isKeyFrame(tag)) {
      this.recent.push(tag)
      this.recentSize += tag.length
    }
    for (const [connection, viewer] of this.viewers) {
      const isSlow = connection.unsentBytes() > MAX_UNSENT_BYTES
      viewer.isBehind = isSlow || (viewer.isBehind && !isKeyFrame(tag))
      if (!viewer.isBehind) connection.send(tag)
    }
  }

  /**
   * Streamers repeat their headers after each reconnect. Players can't switch to a different header, so viewers are disconnected
   * and have to connect again.
   */
  private handleHeader(tag: Buffer) {
    const known = this.headers.get(tag[0]!)
    if (known && isSameHeader(known, tag)) return
    this.headers.set(tag[0]!, tag)
    if (!known) for (const connection of this.viewers.keys()) connection.send(tag)
    else {
      this.recent = []
      for (const connection of this.viewers.keys()) connection.close(1012, 'The video format has changed')
      this.viewers.clear()
    }
  }
}

export class LiveVideoRelay {
  private readonly relays = new Map<Channel, ChannelRelay>()

  /** Returns a channel's addresses, as paths on the platform's host. They stay the same until the channel is closed. */
  open(channel: Channel): LiveAddresses {
    const relay = this.relays.get(channel) ?? new ChannelRelay()
    this.relays.set(channel, relay)
    return { pushUrl: `${addresses.liveVideo}/push/${relay.pushKey}`, liveUrl: `${addresses.liveVideo}/${relay.liveKey}.flv` }
  }

  /** Whether a streamer is connected. */
  isOnAir(channel: Channel): boolean {
    return !!this.relays.get(channel)?.streamer
  }

  /** Disconnects the streamer and all viewers. The channel's addresses stop working. */
  close(channel: Channel) {
    this.relays.get(channel)?.end(closeCodes.ended, 'The stream has ended')
    this.relays.delete(channel)
  }

  closeAll() {
    for (const channel of [...this.relays.keys()]) this.close(channel)
  }

  /** Adds a streamer or a viewer, depending on the path. Closes the connection if the path is unknown. */
  connect(path: string, connection: VideoConnection): ConnectionHandlers | undefined {
    for (const relay of this.relays.values()) {
      if (path === `${addresses.liveVideo}/push/${relay.pushKey}`) return relay.push(connection)
      if (path === `${addresses.liveVideo}/${relay.liveKey}.flv`) return relay.watch(connection)
    }
    connection.close(closeCodes.unknownAddress, 'Unknown address')
    return undefined
  }
}
