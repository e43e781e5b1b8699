import { table } from '../../../records'
import { demoUser } from '../../people/records'
import { clipFiles, type ShortVideoClip } from './clips'

/** One live of a user, from its set-up on. Its id is the `liveId` of messages, windows and orders. */
export interface LiveRoom {
  id: number
  userId: number
  liveTitle: string
  liveCover: string
  /** 0 announced, 1 on air, 2 paused, 3 ended. */
  liveStatus: 0 | 1 | 2 | 3
  canBackPlay: boolean
  /** When it begins or began. */
  startsAt: number
  figures: LiveFigures
}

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
const titles: [title: string, clip: ShortVideoClip][] = [
  ['新茶上市，边喝边聊', 'tea'], ['晚饭吃什么', 'cooking'], ['周末好物专场', 'gadgets'], ['一起布置阳台', 'garden'], ['换季美妆答疑', 'makeup'],
] // prettier-ignore

const onAir: [title: string, clip: ShortVideoClip][] = [
  ['春茶开采，现场试喝', 'tea'], ['今晚做三道下饭菜', 'cooking'], ['夜景散步，随便聊聊', 'night'], ['陪猫咪上班', 'cat'], ['跟我一起跳起来', 'dancing'],
] // prettier-ignore

/** The demo seller has gone live every third evening, and has announced two more. Some others are on air. */
export const liveRooms = table<LiveRoom>('liveRooms', ({ schedule }) => [
  ...Array.from({ length: 16 }, (_, at): Omit<LiveRoom, 'id'> => {
    const [liveTitle, clip] = titles[at % titles.length]!
    const viewerCount = at < 14 ? 120 + ((at * 97) % 400) : 0
    const share = (part: number) => Math.round(viewerCount * part)
    return {
      userId: demoUser.seller,
      liveTitle,
      liveCover: clipFiles(clip).posterUrl,
      liveStatus: at < 14 ? 3 : 0,
      canBackPlay: at % 4 !== 3,
      startsAt: schedule.now() - (13 - at) * 3 * DAY - (at < 14 ? 2 * 3600_000 : 0),
      figures: {
        viewerCount,
        viewerFansCount: share(0.3),
        presentUserCount: share(0.04),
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
