import type { LiveFrame, LiveNews } from '@/api/liveFrames'
import type { Platform } from '../../../platform'
import type { Client } from '../../../sockets'
import { isNeighbour, users } from '../../people/records'
import { isFollowing } from '../../people/relations'
import { liveRooms, type LiveRoom } from '../records/lives'
import { liveVisitors, type LiveVisitor } from '../records/roomTalk'
import { contentTypes } from './contentTypes'

type Kind = keyof LiveNews

/** The server's own notices about a room's state. */
const notices: readonly Kind[] = ['LiveStart', 'AudienceCount', 'LivePaused']
/** These hold their content as it is, the others as JSON text. */
const bare: readonly Kind[] = ['LikeCount', 'CoHostJoined', 'CoHostLeft', 'CoHostApplied', 'CoHostInvited', 'CoHostInviteResult']

const toText = <K extends Kind>(kind: K, content: LiveNews[K], name?: string) =>
  JSON.stringify({
    msgType: notices.includes(kind) ? 5 : 4,
    contentType: contentTypes[kind],
    content: bare.includes(kind) ? content : JSON.stringify(content),
    name,
  } satisfies LiveFrame)

/** How long a seat waits for somebody whose line is lost. */
const COMES_BACK_WITHIN = 15_000
const SHOWN_FACES = 10

/** Who is in which room now, and what they are told. */
class Stage {
  private readonly places = new Map<Client, number>()
  private readonly enterHandlers: ((userId: number, liveId: number) => void)[] = []
  private readonly leaveHandlers: ((userId: number, liveId: number) => void)[] = []

  constructor(private readonly platform: Platform) {
    platform.sockets.onLeave((client) => {
      const liveId = this.places.get(client)
      if (liveId === undefined) return
      this.places.delete(client)
      this.tellAudience(liveId)
      platform.schedule.after(COMES_BACK_WITHIN, () => this.noteLeft(client.userId, liveId))
    })
  }

  onEnter(handler: (userId: number, liveId: number) => void) {
    this.enterHandlers.push(handler)
  }

  /** Hears who has left a room for good; a short loss of the line does not count. */
  onLeave(handler: (userId: number, liveId: number) => void) {
    this.leaveHandlers.push(handler)
  }

  enter(client: Client, room: LiveRoom) {
    if (this.places.get(client) === room.id) return this.tellAudience(room.id, client)
    this.leave(client)
    this.places.set(client, room.id)
    if (client.userId !== room.userId) this.noteVisitor(room, client.userId)
    this.tellAudience(room.id)
    for (const handler of this.enterHandlers) handler(client.userId, room.id)
  }

  leave(client: Client) {
    const liveId = this.places.get(client)
    if (liveId === undefined) return
    this.places.delete(client)
    this.tellAudience(liveId)
    this.noteLeft(client.userId, liveId)
  }

  /** Tells a room that it is over, and lets everybody go. */
  close(liveId: number) {
    this.tell(liveId, 'LiveClose', null)
    const people = new Set<number>()
    for (const [client, place] of [...this.places]) if (place === liveId && this.places.delete(client)) people.add(client.userId)
    for (const userId of people) this.noteLeft(userId, liveId)
  }

  /** One of the two has blocked the other: neither stays in the other's live. To them alone it is over. */
  part(one: number, other: number) {
    for (const [client, liveId] of [...this.places]) {
      const streamer = this.platform.db(liveRooms).get(liveId)?.userId
      if (!(client.userId === one && streamer === other) && !(client.userId === other && streamer === one)) continue
      this.tellOne(client, 'LiveClose', null)
      this.leave(client)
    }
  }

  placeOf(client: Client) {
    return this.places.get(client)
  }

  /** Where a user is, on whatever device. */
  roomOf(userId: number): number | undefined {
    return [...this.places].findLast(([client]) => client.userId === userId)?.[1]
  }

  isInside(userId: number, liveId: number) {
    return [...this.places].some(([client, place]) => place === liveId && client.userId === userId)
  }

  /** Their users' ids, without the streamer. */
  viewersOf(liveId: number): number[] {
    const streamer = this.platform.db(liveRooms).get(liveId)?.userId
    const ids = [...this.places].flatMap(([{ userId }, place]) => (place === liveId && userId !== streamer ? [userId] : []))
    return [...new Set(ids)]
  }

  isWatched(liveId: number) {
    return [...this.places.values()].includes(liveId)
  }

  tell<K extends Kind>(liveId: number, kind: K, content: LiveNews[K], name?: string) {
    for (const [client, place] of [...this.places]) if (place === liveId) this.tellOne(client, kind, content, name)
  }

  /** For news in which somebody finds more than the others. */
  tellEach<K extends Kind>(liveId: number, kind: K, contentFor: (userId: number) => LiveNews[K]) {
    for (const [client, place] of [...this.places]) if (place === liveId) this.tellOne(client, kind, contentFor(client.userId))
  }

  tellOne<K extends Kind>(client: Client, kind: K, content: LiveNews[K], name?: string) {
    client.send(toText(kind, content, name))
  }

  /** All devices of one person in a room. */
  tellPerson<K extends Kind>(userId: number, liveId: number, kind: K, content: LiveNews[K]) {
    for (const [client, place] of [...this.places]) if (place === liveId && client.userId === userId) this.tellOne(client, kind, content)
  }

  tellAudience(liveId: number, only?: Client) {
    const { db } = this.platform
    const viewers = this.viewersOf(liveId)
    const { crowd = 0, userId = 0 } = db(liveRooms).get(liveId) ?? {}
    const neighbours = crowd ? db(users).list((user) => isNeighbour(user) && user.id !== userId) : []
    const faces = [...viewers.map((id) => db(users).get(id)), ...neighbours].slice(0, SHOWN_FACES)
    const news = { liveId, count: viewers.length + crowd, avatars: faces.flatMap((user) => (user ? [user.avatar] : [])) }
    if (only) this.tellOne(only, 'AudienceCount', news)
    else this.tell(liveId, 'AudienceCount', news)
  }

  /** Counts everybody once a live. */
  noteVisitor({ id: liveId, userId: streamer, figures }: LiveRoom, userId: number): LiveVisitor {
    const visitors = this.platform.db(liveVisitors)
    const known = visitors.find({ liveId, userId })
    if (known) return known
    figures.viewerCount += 1
    if (isFollowing(this.platform, userId, streamer)) figures.viewerFansCount += 1
    return visitors.add({ liveId, userId, hasLiked: false })
  }

  private noteLeft(userId: number, liveId: number) {
    if (!this.isInside(userId, liveId)) for (const handler of this.leaveHandlers) handler(userId, liveId)
  }
}

const stages = new WeakMap<Platform, Stage>()

/** The one stage of a platform. */
export function stageOf(platform: Platform): Stage {
  const stage = stages.get(platform) ?? new Stage(platform)
  stages.set(platform, stage)
  return stage
}
