import { table } from '../../../records'
import { demoUser } from '../../people/records'
import { demoGivers, isPastDemoLive, liveRooms } from './lives'

/** Somebody who has been in a live. */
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

/** What can be given in a room. */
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
  /** The room has seen it. */
  isShown: boolean
  createdAt: number
}

/** A place beside the streamer, from the wish for it to its end. */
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
const FIRST_NEIGHBOUR = 4
const neighbour = (at: number) => FIRST_NEIGHBOUR + (at % 10)

/** What people say in any room. */
export const chatLines = [
  '来啦来啦', '主播好！', '今天讲什么呀？', '画面好清楚', '第一次来，先关注了', '这个怎么买？', '已经下单了', '上次买的很好用', '哈哈哈哈',
  '声音再大一点点', '有优惠吗？', '学到了', '这也太好看了吧', '讲慢一点，记不住', '支持支持', '我也想要', '明天还播吗？', '晚上好呀大家',
] // prettier-ignore

export const liveVisitors = table<LiveVisitor>('liveVisitors')

/** The demo seller's past lives were talked about; the streamer and the demo buyer had their say. */
export const liveMessages = table<LiveMessage>('liveMessages', ({ db }) =>
  db(liveRooms)
    .list(isPastDemoLive)
    .flatMap(({ id: liveId, startsAt }, live) =>
      Array.from({ length: 24 + live }, (_, at) => {
        const userId = at % 6 === 5 ? demoUser.seller : at % 9 === 4 ? demoUser.buyer : neighbour(at * 3 + live)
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
    .list(isPastDemoLive)
    .flatMap(({ id: liveId, startsAt }, live) => {
      const givers = demoGivers(live)
      return Array.from({ length: givers * 2 }, (_, at) => ({
        liveId,
        giftId: liveGifts[(at + live) % 4]!.id,
        number: 1 + (at % 3 === 2 ? 1 : 0),
        giverId: at % givers ? neighbour((at % givers) + live) : demoUser.buyer,
        receiverId: demoUser.seller,
        isShown: true,
        createdAt: startsAt + (at + 2) * 3 * MINUTE,
      }))
    }),
)

/** Some of the platform's own rooms have guests. */
export const coHosts = table<CoHost>('coHosts', ({ db, schedule }) =>
  db(liveRooms)
    .list(({ film }) => film)
    .flatMap(({ id: liveId, userId }, room) =>
      Array.from({ length: room % 3 }, (_, at) => ({
        liveId,
        userId: neighbour(userId + at),
        state: 'seated' as const,
        createdAt: schedule.now() - 5 * MINUTE,
      })),
    ),
)
