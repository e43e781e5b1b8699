import { table } from '../../../records'
import { demoUser } from '../../people/records'
import { clipFiles, type ShortVideoClip } from './clips'

/** One live of a user, from its set-up on. Its id is the `liveId` of messages, windows and orders. */
export interface LiveRoom {
  id: number
  userId: number
  liveTitle: string
  liveCover: string
  /** 0 not begun, 1 on air, 2 paused, 3 ended. */
  liveStatus: 0 | 1 | 2 | 3
  /** Told to followers beforehand. Other rooms that have not begun are being set up, and only their owner knows of them. */
  isAnnounced?: boolean
  canBackPlay: boolean
  /** Where the streamer is, if they tell. */
  city?: string
  /** When it begins or began. */
  startsAt: number
  endedAt?: number
  pausedAt?: number
  /** All earlier pauses together, in milliseconds. */
  pausedFor?: number
  /** What the live was when its streamer vanished; it pauses since then, and is listed nowhere. */
  leftAs?: 1 | 2
  /** The goods that the streamer is talking about. */
  pinnedId?: number
  /** Of the platform's own rooms, which show a film in place of a camera. */
  film?: ShortVideoClip
  /** Viewers beside those who have a connection. */
  crowd?: number
  figures: LiveFigures
}

export const isOpen = ({ liveStatus }: LiveRoom) => liveStatus === 1 || liveStatus === 2

/** Who came, and what they did. */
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

/** How many people have given something in the demo seller's lives: the oldest first. */
export const demoGivers = (at: number) => 3 + ((at * 5) % 7)

const onAir: [title: string, clip: ShortVideoClip][] = [
  ['春茶开采，现场试喝', 'tea'], ['今晚做三道下饭菜', 'cooking'], ['夜景散步，随便聊聊', 'night'], ['陪猫咪上班', 'cat'], ['跟我一起跳起来', 'dancing'],
] // prettier-ignore

const PAST_LIVES = 14

/** Those that were over from the start; demo records of other tables tell of no others. */
export const isPastDemoLive = ({ id }: LiveRoom) => id <= PAST_LIVES

/** The demo seller has gone live every third evening, and has announced two more. Some others are on air. */
export const liveRooms = table<LiveRoom>('liveRooms', ({ schedule }) => [
  ...Array.from({ length: PAST_LIVES + 2 }, (_, at): Omit<LiveRoom, 'id'> => {
    const [liveTitle, clip] = titles[at % titles.length]!
    const viewerCount = at < PAST_LIVES ? 120 + ((at * 97) % 400) : 0
    const share = (part: number) => Math.round(viewerCount * part)
    const startsAt = schedule.now() - (PAST_LIVES - 1 - at) * 3 * DAY - (at < PAST_LIVES ? 2 * HOUR : 0)
    return {
      userId: demoUser.seller,
      liveTitle,
      liveCover: clipFiles(clip).posterUrl,
      ...(at < PAST_LIVES ? { liveStatus: 3, endedAt: startsAt + HOUR + at * 60_000 } : { liveStatus: 0, isAnnounced: true }),
      canBackPlay: at % 4 !== 3,
      startsAt,
      figures: {
        viewerCount,
        viewerFansCount: share(0.3),
        presentUserCount: at < PAST_LIVES ? demoGivers(at) : 0,
        thumbUserCount: share(0.5),
        thumbCount: share(6),
        productClickCount: share(0.4),
      },
    }
  }),
  ...onAir.map(([liveTitle, clip], at): Omit<LiveRoom, 'id'> => {
    const viewerCount = 900 * (at + 1) ** 2
    return {
      userId: 5 + at,
      liveTitle,
      liveCover: clipFiles(clip).posterUrl,
      liveStatus: 1,
      canBackPlay: true,
      startsAt: schedule.now() - (at + 1) * 600_000,
      film: clip,
      crowd: viewerCount / 3,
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
