/** Reads what a live room tells, and knows whom it concerns. */
import { LiveContentType, type LiveFrame, type LiveNews } from '@/api/liveFrames'
import { readJsonText } from '@/core/jsonText'
import { isSameId, type Id } from '@/core/reply'

export type Side = 'viewer' | 'streamer'
type Kind = keyof LiveNews
export type NewsHandlers = { [K in Kind]?: (content: LiveNews[K], sender: string) => void }

const kinds = new Map(Object.entries(LiveContentType).map(([kind, code]) => [code as number, kind as Kind]))
/** The server's own notices; everything else comes from people or is about them. */
const notices: readonly Kind[] = ['LiveStart', 'AudienceCount', 'LivePaused']

const coHostNews = ['CoHostJoined', 'CoHostLeft', 'CoHostApplied', 'CoHostInviteResult'] as const satisfies Kind[]
/** What each side takes whatever room it names. All else must be of the room that is shown. */
const fromAnywhere: Record<Side, readonly Kind[]> = {
  viewer: ['LiveStart', 'LiveClose', 'LikeCount'],
  streamer: ['AudienceCount', ...coHostNews],
}

/** Hands a frame to who wants it, unless it is damaged or another room's. */
export function tellNews(
  { msgType, contentType, content, name = '' }: LiveFrame,
  side: Side,
  roomId: Id | undefined,
  handlers: NewsHandlers,
) {
  const kind = kinds.get(Number(contentType))
  if (!kind || Number(msgType) !== (notices.includes(kind) ? 5 : 4)) return
  const read = typeof content === 'string' ? readJsonText(content) : content
  const isObject = typeof read === 'object' && read !== null
  // That a room has closed needs no more words.
  if (!isObject && kind !== 'LiveClose') return
  if (!fromAnywhere[side].includes(kind) && !isSameId((read as { liveId?: Id } | undefined)?.liveId, roomId)) return
  const handle = handlers[kind] as ((content: unknown, sender: string) => void) | undefined
  handle?.(read, name)
}
