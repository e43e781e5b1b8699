import { table } from '../../../records'
import { demoUser } from '../../people/records'
import { clipFiles, type ShortVideoClip } from './clips'

/** A live stream, from its creation on. Its id is the `liveId` of messages, windows and orders. */
export interface LiveRoom {
  id: number
  userId: number
  liveTitle: string
  liveCover: string
  /** 0 not begun, 1 on air, 2 paused, 3 ended. */
  liveStatus: 0 | 1 | 2 | 3
  /** Announced to followers in advance. Other rooms that have not begun are visible only to their owner. */
  isAnnounced?: boolean
  canBackPlay: boolean
  /** The streamer's city, if they share it. */
  city?: string
  /** When it begins or began. */
  startsAt: number
  endedAt?: number
  pausedAt?: number
  /** All earlier pauses together, in milliseconds. */
  pausedFor?: number
  /** The `liveStatus` before the streamer's video was lost. Until it returns, the live stream is paused and not listed. */
  statusBeforeLoss?: 1 | 2
  /** The goods that the streamer has pinned. */
  pinnedId?: number
  /** Simulated rooms play this clip instead of a camera. */
  clip?: ShortVideoClip
  /** The number of simulated viewers, besides the connected ones. */
  simulatedViewers?: number
  figures: LiveFigures
}

export const isOpen = ({ liveStatus }: LiveRoom) => liveStatus === 1 || liveStatus === 2

/** Counts of viewers, and of what they did. */
export interface LiveFigures {
  viewerCount: number
  viewerFansCount: number
  presentUserCount: number
  thumbUserCount: number
  thumbCount: number
  productClickCount: number
}

const DAY = 24 * 3600_000
const HOUR = 3600_000
const titles: [title: string, clip: ShortVideoClip][] = [
  ['新茶上市，边喝边聊', 'tea'], ['晚饭吃什么', 'cooking'], ['周末好物专场', 'gadgets'], ['一起布置阳台', 'garden'], ['换季美妆答疑', 'makeup'],
] // prettier-ignore

/** How many people gave gifts in a past live stream of the demo seller, where 0 is the oldest. */
export const demoGiverCount = (at: number) => 3 + ((at * 5) % 7)

const simulatedStreams: [title: string, clip: ShortVideoClip][] = [
  ['春茶开采，现场试喝', 'tea'], ['今晚做三道下饭菜', 'cooking'], ['夜景散步，随便聊聊', 'night'], ['陪猫咪上班', 'cat'], ['跟我一起跳起来', 'dancing'],
] // prettier-ignore

const PAST_STREAMS = 14

/** Live streams that had ended before the platform started. Only these have demo records in other tables. */
export const isPastDemoStream = ({ id }: LiveRoom) => id <= PAST_STREAMS

/** The demo seller went live every three days, and has announced two more live streams. Simulated streamers are on air. */
export const liveRooms = table<LiveRoom>('liveRooms', ({ schedule }) => [
  ...Array.from({ length: PAST_STREAMS + 2 }, (_, at): Omit<LiveRoom, 'id'> => {
    const [liveTitle, clip] = titles[at % titles.length]!
    const viewerCount = at < PAST_STREAMS ? 120 + ((at * 97) % 400) : 0
    const share = (part: number) => Math.round(viewerCount * part)
    const startsAt = schedule.now() - (PAST_STREAMS - 1 - at) * 3 * DAY - (at < PAST_STREAMS ? 2 * HOUR : 0)
    return {
      userId: demoUser.seller,
      liveTitle,
      liveCover: clipFiles(clip).posterUrl,
      ...(at < PAST_STREAMS ? { liveStatus: 3, endedAt: startsAt + HOUR + at * 60_000 } : { liveStatus: 0, isAnnounced: true }),
      canBackPlay: at % 4 !== 3,
      startsAt,
      figures: {
        viewerCount,
        viewerFansCount: share(0.3),
        presentUserCount: at < PAST_STREAMS ? demoGiverCount(at) : 0,
        thumbUserCount: share(0.5),
        thumbCount: share(6),
        productClickCount: share(0.4),
      },
    }
  }),
  ...simulatedStreams.map(([liveTitle, clip], at): Omit<LiveRoom, 'id'> => {
    const viewerCount = 900 * (at + 1) ** 2
    return {
      userId: 5 + at,
      liveTitle,
      liveCover: clipFiles(clip).posterUrl,
      liveStatus: 1,
      canBackPlay: true,
      startsAt: schedule.now() - (at + 1) * 600_000,
      clip,
      simulatedViewers: viewerCount / 3,
      figures: {
        viewerCount,
        viewerFansCount: viewerCount / 3,
        presentUserCount: 12,
        thumbUserCount: viewerCount / 2,
        thumbCount: viewerCount * 4,
        productClickCount: viewerCount / 5,
      },
    }
  }),
])
