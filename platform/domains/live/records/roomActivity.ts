import { table } from '../../../records'
import { demoUser } from '../../people/records'
import { demoGiverCount, isPastDemoStream, liveRooms } from './liveRooms'

/** One for each user and live stream. */
export interface LiveVisitor {
  id: number
  liveId: number
  userId: number
  hasLiked: boolean
}

export interface LiveMessage {
  id: number
  liveId: number
  userId: number
  content: string
  createdAt: number
}

/** A gift that viewers can buy. */
export interface LiveGift {
  id: number
  name: string
  imgUrl: string
  /** Yuan. */
  price: number
  svgaUrl: string
}

export interface GivenGift {
  id: number
  liveId: number
  giftId: number
  number: number
  giverId: number
  receiverId: number
  /** Whether the room has seen the gift. */
  isShown: boolean
  createdAt: number
}

/** A viewer who joins the streamer on screen, from the application or invitation until they leave the seat. */
export interface CoHost {
  id: number
  liveId: number
  userId: number
  state: 'applied' | 'invited' | 'seated'
  createdAt: number
}

const gift = (id: number, file: string, name: string, price: number): LiveGift => ({
  id,
  name,
  price,
  imgUrl: `/static/demo/gifts/${file}.png`,
  svgaUrl: `/static/demo/gifts/${file}.svga`,
})

export const liveGifts: readonly LiveGift[] = [
  gift(1, 'roses', '玫瑰', 1),
  gift(2, 'crown', '皇冠', 9.9),
  gift(3, 'car', '跑车', 18),
  gift(4, 'rocket', '火箭', 66),
  gift(5, 'castle', '城堡', 188),
]

const MINUTE = 60_000
const FIRST_SIMULATED_USER = 4
const simulatedUserId = (at: number) => FIRST_SIMULATED_USER + (at % 10)

/** Chat messages of simulated viewers, which fit every room. */
export const chatLines = [
  '来啦来啦', '主播好！', '今天讲什么呀？', '画面好清楚', '第一次来，先关注了', '这个怎么买？', '已经下单了', '上次买的很好用', '哈哈哈哈',
  '声音再大一点点', '有优惠吗？', '学到了', '这也太好看了吧', '讲慢一点，记不住', '支持支持', '我也想要', '明天还播吗？', '晚上好呀大家',
] // prettier-ignore

export const liveVisitors = table<LiveVisitor>('liveVisitors')

/** The chat of the demo seller's past live streams, in which the demo buyer took part. */
export const liveMessages = table<LiveMessage>('liveMessages', ({ db }) =>
  db(liveRooms)
    .list(isPastDemoStream)
    .flatMap(({ id: liveId, startsAt }, live) =>
      Array.from({ length: 24 + live }, (_, at) => {
        const userId = at % 6 === 5 ? demoUser.seller : at % 9 === 4 ? demoUser.buyer : simulatedUserId(at * 3 + live)
        const content =
          userId === demoUser.seller
            ? ['欢迎新来的朋友！', '大家慢慢看，有问题打在公屏上'][Math.floor(at / 6) % 2]!
            : chatLines[(at * 5 + live) % chatLines.length]!
        return { liveId, userId, content, createdAt: startsAt + (at + 1) * 2 * MINUTE }
      }),
    ),
)

export const givenGifts = table<GivenGift>('givenGifts', ({ db }) =>
  db(liveRooms)
    .list(isPastDemoStream)
    .flatMap(({ id: liveId, startsAt }, live) => {
      const givers = demoGiverCount(live)
      return Array.from({ length: givers * 2 }, (_, at) => ({
        liveId,
        giftId: liveGifts[(at + live) % 4]!.id,
        number: 1 + (at % 3 === 2 ? 1 : 0),
        giverId: at % givers ? simulatedUserId((at % givers) + live) : demoUser.buyer,
        receiverId: demoUser.seller,
        isShown: true,
        createdAt: startsAt + (at + 2) * 3 * MINUTE,
      }))
    }),
)

/** Some simulated rooms have co-hosts. */
export const coHosts = table<CoHost>('coHosts', ({ db, schedule }) =>
  db(liveRooms)
    .list(({ clip }) => clip)
    .flatMap(({ id: liveId, userId }, room) =>
      Array.from({ length: room % 3 }, (_, at) => ({
        liveId,
        userId: simulatedUserId(userId + at),
        state: 'seated' as const,
        createdAt: schedule.now() - 5 * MINUTE,
      })),
    ),
)
