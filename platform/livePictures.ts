/** Live pictures on their way from who pushes them to all who watch: FLV, one tag a message. */
import { randomBytes } from 'node:crypto'
import { addresses } from './addresses'

/** A room by its id, or a seat beside the streamer by a name of its own, such as "seat-7". */
export type Channel = number | string

export interface LiveAddresses {
  /** Whoever knows it can push: only the owner may get it. */
  pushUrl: string
  /** For everyone who may watch. */
  liveUrl: string
}

/** The connection of somebody who pushes or watches, whatever carries it. */
export interface PictureLine {
  send(bytes: Buffer): void
  /** How many bytes are still on their way. */
  waiting(): number
  close(code: number, reason: string): void
}

interface PictureEnd {
  receive(tag: Buffer): void
  closed(): void
}

/** Why a line is closed for good. Pushers give up on these; after any other end they come again. */
export const lineEnds = { unknownAddress: 4404, takenOver: 4409, over: 4410 } as const

const FLV_HEAD = Buffer.from([0x46, 0x4c, 0x56, 1, 5, 0, 0, 0, 9, 0, 0, 0, 0])
const [SOUND, PICTURE] = [8, 9]
/** A viewer who is this far behind, in bytes, gets nothing before the next whole picture. */
const MOST_WAITING = 1_000_000
/** More than any stream has between two whole pictures. */
const MOST_KEPT = 16_000_000

const isTag = (tag: Buffer) => tag.length > 16 && (tag[0] === SOUND || tag[0] === PICTURE) && tag.readUIntBE(1, 3) === tag.length - 15
/** How what follows is to be decoded. */
const isHead = (tag: Buffer) =>
  tag[0] === PICTURE ? tag[12] === 0 : (tag[11]! >> 4 === 10 && tag[12] === 0) || (tag[11]! >> 4 === 9 && (tag[11]! & 15) === 0)
const isWhole = (tag: Buffer) => tag[0] === PICTURE && tag[11]! >> 4 === 1
/** Without the tag's time. */
const isSameHead = (one: Buffer, other: Buffer) => one.subarray(11).equals(other.subarray(11))

/** One stream. */
class Relay {
  readonly pushKey = randomBytes(18).toString('base64url')
  readonly liveKey = randomBytes(9).toString('base64url')
  pusher?: PictureLine
  private readonly heads = new Map<number, Buffer>()
  /** Since the last whole picture, so that who comes late sees one at once. */
  private recent: Buffer[] = []
  private recentSize = 0
  /** Everyone who watches, and whether they wait for the next whole picture. */
  private readonly viewers = new Map<PictureLine, { isBehind: boolean }>()

  push(line: PictureLine): PictureEnd {
    this.pusher?.close(lineEnds.takenOver, 'Somebody else pushes now')
    this.pusher = line
    return {
      receive: (tag) => this.pusher === line && isTag(tag) && this.take(tag),
      closed: () => {
        if (this.pusher === line) this.pusher = undefined
      },
    }
  }

  watch(line: PictureLine): PictureEnd {
    line.send(Buffer.concat([FLV_HEAD, ...this.heads.values(), ...this.recent]))
    this.viewers.set(line, { isBehind: !this.recent.length })
    return { receive: () => {}, closed: () => this.viewers.delete(line) }
  }

  end(code: number, reason: string) {
    for (const line of [this.pusher, ...this.viewers.keys()]) line?.close(code, reason)
    this.pusher = undefined
    this.viewers.clear()
  }

  private take(tag: Buffer) {
    if (isHead(tag)) return this.takeHead(tag)
    if (isWhole(tag) || this.recentSize > MOST_KEPT) {
      this.recent = []
      this.recentSize = 0
    }
    if (this.recent.length || isWhole(tag)) {
      this.recent.push(tag)
      this.recentSize += tag.length
    }
    for (const [line, viewer] of this.viewers) {
      const isSlow = line.waiting() > MOST_WAITING
      viewer.isBehind = isSlow || (viewer.isBehind && !isWhole(tag))
      if (!viewer.isBehind) line.send(tag)
    }
  }

  /** A pusher says it anew after each lost line. Only players that begin with it can take another one. */
  private takeHead(tag: Buffer) {
    const known = this.heads.get(tag[0]!)
    if (known && isSameHead(known, tag)) return
    this.heads.set(tag[0]!, tag)
    if (!known) for (const line of this.viewers.keys()) line.send(tag)
    else {
      this.recent = []
      for (const line of this.viewers.keys()) line.close(1012, 'Another stream begins')
      this.viewers.clear()
    }
  }
}

export class LivePictures {
  private readonly relays = new Map<Channel, Relay>()

  /** The addresses of a channel, below the platform's own host; they stay the same until it is closed. */
  open(channel: Channel): LiveAddresses {
    const relay = this.relays.get(channel) ?? new Relay()
    this.relays.set(channel, relay)
    return { pushUrl: `${addresses.livePictures}/push/${relay.pushKey}`, liveUrl: `${addresses.livePictures}/${relay.liveKey}.flv` }
  }

  /** Whether somebody is pushing a picture now. */
  isOnAir(channel: Channel): boolean {
    return !!this.relays.get(channel)?.pusher
  }

  /** Ends the push and lets the viewers go. Its addresses count no more. */
  close(channel: Channel) {
    this.relays.get(channel)?.end(lineEnds.over, 'The live is over')
    this.relays.delete(channel)
  }

  closeAll() {
    for (const channel of [...this.relays.keys()]) this.close(channel)
  }

  /** Takes the line of somebody who has come to one of the addresses. */
  connect(path: string, line: PictureLine): PictureEnd | undefined {
    for (const relay of this.relays.values()) {
      if (path === `${addresses.livePictures}/push/${relay.pushKey}`) return relay.push(line)
      if (path === `${addresses.livePictures}/${relay.liveKey}.flv`) return relay.watch(line)
    }
    line.close(lineEnds.unknownAddress, 'Nothing is here')
    return undefined
  }
}
