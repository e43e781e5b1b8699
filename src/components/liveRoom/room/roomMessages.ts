/** Reads the messages of live rooms and passes them to the handlers of the room on screen. */
import { LiveContentType, type LiveFrame, type LiveServerFrames } from '@/api/liveFrames'
import { readJsonText } from '@/core/jsonText'
import { isSameId, type Id } from '@/core/reply'

export type Side = 'viewer' | 'streamer'
type Kind = keyof LiveServerFrames
export type RoomMessageHandlers = { [K in Kind]?: (content: LiveServerFrames[K], sender: string) => void }

const kinds = new Map(Object.entries(LiveContentType).map(([kind, code]) => [code as number, kind as Kind]))
/** Sent by the server itself (`msgType` 5). All others come from people or are about them (`msgType` 4). */
const serverNotices: readonly Kind[] = ['LiveStart', 'AudienceCount', 'LivePaused']

const coHostMessages = ['CoHostJoined', 'CoHostLeft', 'CoHostApplied', 'CoHostInviteResult'] as const satisfies Kind[]
/** Messages that each side accepts from any room. All others must name the room on screen. */
const acceptedFromAnyRoom: Record<Side, readonly Kind[]> = {
  viewer: ['LiveStart', 'LiveClose', 'LikeCount'],
  streamer: ['AudienceCount', ...coHostMessages],
}

/** Calls the handler for a message, unless the message is malformed or belongs to another room. */
export function dispatchRoomMessage(
  { msgType, contentType, content, name = '' }: LiveFrame,
  side: Side,
  roomId: Id | undefined,
  handlers: RoomMessageHandlers,
) {
  const kind = kinds.get(Number(contentType))
  if (!kind || Number(msgType) !== (serverNotices.includes(kind) ? 5 : 4)) return
  const parsed = typeof content === 'string' ? readJsonText(content) : content
  const isObject = typeof parsed === 'object' && parsed !== null
  // `LiveClose` needs no content.
  if (!isObject && kind !== 'LiveClose') return
  if (!acceptedFromAnyRoom[side].includes(kind) && !isSameId((parsed as { liveId?: Id } | undefined)?.liveId, roomId)) return
  const handle = handlers[kind] as ((content: unknown, sender: string) => void) | undefined
  handle?.(parsed, name)
}
