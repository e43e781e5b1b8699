import type { LiveFrame, LiveServerFrames } from '@/api/liveFrames'
import type { Platform } from '../../../platform'
import type { Client } from '../../../sockets'
import { isSimulatedAccount, users } from '../../people/records'
import { isFollowing } from '../../people/relations'
import { liveRooms, type LiveRoom } from '../records/liveRooms'
import { liveVisitors, type LiveVisitor } from '../records/roomActivity'
import { contentTypes } from './contentTypes'

type Kind = keyof LiveServerFrames

/** Notices about the room's state, which the server sends with another `msgType`. */
const notices: readonly Kind[] = ['LiveStart', 'AudienceCount', 'LivePaused']
/** These carry their content as an object, the others as JSON text. */
const sentAsObjects: readonly Kind[] = ['LikeCount', 'CoHostJoined', 'CoHostLeft', 'CoHostApplied', 'CoHostInvited', 'CoHostInviteResult']

const toText = <K extends Kind>(kind: K, content: LiveServerFrames[K], name?: string) =>
  JSON.stringify({
    msgType: notices.includes(kind) ? 5 : 4,
    contentType: contentTypes[kind],
    content: sentAsObjects.includes(kind) ? content : JSON.stringify(content),
    name,
  } satisfies LiveFrame)

/** How long a co-host who has lost the connection keeps the seat. */
const RECONNECT_WITHIN = 15_000
const MAX_AVATARS = 10

/** Keeps track of who is in which live room, and sends them messages. */
class RoomConnections {
  private readonly roomIds = new Map<Client, number>()
  private readonly enterHandlers: ((userId: number, liveId: number) => void)[] = []
  private readonly leaveHandlers: ((userId: number, liveId: number) => void)[] = []

  constructor(private readonly platform: Platform) {
    platform.sockets.onDisconnect((client) => {
      const liveId = this.roomIds.get(client)
      if (liveId === undefined) return
      this.roomIds.delete(client)
      this.sendAudienceCount(liveId)
      platform.schedule.after(RECONNECT_WITHIN, () => this.notifyLeft(client.userId, liveId))
    })
  }

  onEnter(handler: (userId: number, liveId: number) => void) {
    this.enterHandlers.push(handler)
  }

  /** Calls the handler when a user has left a room for good. A short connection loss does not count. */
  onLeave(handler: (userId: number, liveId: number) => void) {
    this.leaveHandlers.push(handler)
  }

  enter(client: Client, room: LiveRoom) {
    if (this.roomIds.get(client) === room.id) return this.sendAudienceCount(room.id, client)
    this.leave(client)
    this.roomIds.set(client, room.id)
    if (client.userId !== room.userId) this.recordVisitor(room, client.userId)
    this.sendAudienceCount(room.id)
    for (const handler of this.enterHandlers) handler(client.userId, room.id)
  }

  leave(client: Client) {
    const liveId = this.roomIds.get(client)
    if (liveId === undefined) return
    this.roomIds.delete(client)
    this.sendAudienceCount(liveId)
    this.notifyLeft(client.userId, liveId)
  }

  /** Tells everybody in a room that the live stream is over, and removes them. */
  close(liveId: number) {
    this.broadcast(liveId, 'LiveClose', null)
    const people = new Set<number>()
    for (const [client, roomId] of [...this.roomIds]) if (roomId === liveId && this.roomIds.delete(client)) people.add(client.userId)
    for (const userId of people) this.notifyLeft(userId, liveId)
  }

  /** Removes two users from each other's live streams, after one has blocked the other. Nobody else notices. */
  separateBlockedUsers(one: number, other: number) {
    for (const [client, liveId] of [...this.roomIds]) {
      const streamer = this.platform.db(liveRooms).get(liveId)?.userId
      if (!(client.userId === one && streamer === other) && !(client.userId === other && streamer === one)) continue
      this.sendToClient(client, 'LiveClose', null)
      this.leave(client)
    }
  }

  roomOfClient(client: Client) {
    return this.roomIds.get(client)
  }

  /** The room that a user is in, on any device. */
  roomOfUser(userId: number): number | undefined {
    return [...this.roomIds].findLast(([client]) => client.userId === userId)?.[1]
  }

  isInside(userId: number, liveId: number) {
    return [...this.roomIds].some(([client, roomId]) => roomId === liveId && client.userId === userId)
  }

  /** User ids of the viewers, without the streamer. */
  viewersOf(liveId: number): number[] {
    const streamer = this.platform.db(liveRooms).get(liveId)?.userId
    const ids = [...this.roomIds].flatMap(([{ userId }, roomId]) => (roomId === liveId && userId !== streamer ? [userId] : []))
    return [...new Set(ids)]
  }

  isOccupied(liveId: number) {
    return [...this.roomIds.values()].includes(liveId)
  }

  broadcast<K extends Kind>(liveId: number, kind: K, content: LiveServerFrames[K], name?: string) {
    for (const [client, roomId] of [...this.roomIds]) if (roomId === liveId) this.sendToClient(client, kind, content, name)
  }

  /** For messages whose content depends on the receiver. */
  sendToEach<K extends Kind>(liveId: number, kind: K, contentFor: (userId: number) => LiveServerFrames[K]) {
    for (const [client, roomId] of [...this.roomIds]) if (roomId === liveId) this.sendToClient(client, kind, contentFor(client.userId))
  }

  sendToClient<K extends Kind>(client: Client, kind: K, content: LiveServerFrames[K], name?: string) {
    client.send(toText(kind, content, name))
  }

  /** Sends a message to one user, on all of their devices in the room. */
  sendToUser<K extends Kind>(userId: number, liveId: number, kind: K, content: LiveServerFrames[K]) {
    for (const [client, roomId] of [...this.roomIds])
      if (roomId === liveId && client.userId === userId) this.sendToClient(client, kind, content)
  }

  sendAudienceCount(liveId: number, only?: Client) {
    const { db } = this.platform
    const viewers = this.viewersOf(liveId)
    const { simulatedViewers = 0, userId = 0 } = db(liveRooms).get(liveId) ?? {}
    const simulatedAccounts = simulatedViewers ? db(users).list((user) => isSimulatedAccount(user) && user.id !== userId) : []
    const faces = [...viewers.map((id) => db(users).get(id)), ...simulatedAccounts].slice(0, MAX_AVATARS)
    const audience = { liveId, count: viewers.length + simulatedViewers, avatars: faces.flatMap((user) => (user ? [user.avatar] : [])) }
    if (only) this.sendToClient(only, 'AudienceCount', audience)
    else this.broadcast(liveId, 'AudienceCount', audience)
  }

  /** Counts every viewer once per live stream. */
  recordVisitor({ id: liveId, userId: streamer, figures }: LiveRoom, userId: number): LiveVisitor {
    const visitors = this.platform.db(liveVisitors)
    const existing = visitors.find({ liveId, userId })
    if (existing) return existing
    figures.viewerCount += 1
    if (isFollowing(this.platform, userId, streamer)) figures.viewerFansCount += 1
    return visitors.add({ liveId, userId, hasLiked: false })
  }

  private notifyLeft(userId: number, liveId: number) {
    if (!this.isInside(userId, liveId)) for (const handler of this.leaveHandlers) handler(userId, liveId)
  }
}

const instances = new WeakMap<Platform, RoomConnections>()

/** Returns the platform's room connections, always the same object. */
export function roomConnectionsOf(platform: Platform): RoomConnections {
  const connections = instances.get(platform) ?? new RoomConnections(platform)
  instances.set(platform, connections)
  return connections
}
