import type { SystemNotice } from '@/api/messages'
import { table } from '../../records'
import { senderTypes } from '../../sockets'
import { videos } from '../live/records/videos'
import { moments } from '../people/moments/records'
import { demoUser } from '../people/records'

/** Who takes part in a chat: a user, or one of the three kinds of shops. */
export interface End {
  type: number
  id: number
}

export interface Message {
  id: number
  sender: number
  senderType: number
  receiver: number
  receiverType: number
  /** 1 text, 2 picture, 3 video, 4 voice, 5 order card, 6 goods card. */
  contentType: number
  /** JSON text from the fourth kind on. */
  content: string
  isRead: boolean
  createdAt: number
}

const MINUTE = 60_000
const user = (id: number): End => ({ type: senderTypes.user, id })
const store = (id: number): End => ({ type: senderTypes.store, id })
const takeoutShop = (id: number): End => ({ type: senderTypes.takeoutSeller, id })
const lifeShop = (id: number): End => ({ type: senderTypes.lifeSeller, id })

export const messages = table<Message>('messages', ({ schedule }) => {
  const lines: [from: End, to: End, minutesAgo: number, content: string, isRead?: boolean][] = [
    [user(demoUser.buyer), store(3), 3000, '你好，这款手机有现货吗？', true],
    [store(3), user(demoUser.buyer), 2999, '亲，现货的，下午四点前付款当天发出。', true],
    [user(demoUser.buyer), store(3), 2990, '好的，谢谢', true],
    [user(demoUser.buyer), store(1), 190, '老板，篮球送打气筒吗？', true],
    [store(1), user(demoUser.buyer), 185, '送的，和球一起寄给你。', false],
    [store(1), user(demoUser.buyer), 184, '还有什么需要尽管说～', false],
    [user(5), user(demoUser.buyer), 60, '周末一起去爬山吗？', false],
    [user(6), takeoutShop(1), 75, '番茄牛腩饭可以不放香菜吗？', true],
    [takeoutShop(1), user(6), 73, '可以的，下单时备注一下就好。', true],
    [user(6), takeoutShop(1), 20, '餐已经收到了，味道很好！', false],
    [user(7), takeoutShop(1), 12, '现在还能加一份例汤吗？', false],
    [user(8), lifeShop(1), 1500, '你好，周六下午可以上门保洁吗？', true],
    [lifeShop(1), user(8), 1490, '可以的，两点以后都有空。', true],
    [user(9), lifeShop(1), 35, '擦玻璃要另外加钱吗？', false],
  ]
  return lines.map(([from, to, minutesAgo, content, isRead = false]) => ({
    sender: from.id,
    senderType: from.type,
    receiver: to.id,
    receiverType: to.type,
    contentType: 1,
    content,
    isRead,
    createdAt: schedule.now() - minutesAgo * MINUTE,
  }))
})

/** What others did with a user's videos, posts and comments. */
export interface StoredNotice extends Pick<
  SystemNotice,
  'type' | 'videoId' | 'videoTitle' | 'posterUrl' | 'commentId' | 'oldContent' | 'content'
> {
  id: number
  /** Who is told. */
  userId: number
  actorId: number
  isRead: boolean
  createdAt: number
}

export const systemNotices = table<StoredNotice>('systemNotices', ({ db, schedule }) => {
  const aboutVideo = (videoId: number) => {
    const { title: videoTitle, posterUrl } = db(videos).need(videoId, '')
    return { videoId, videoTitle, posterUrl }
  }
  const aboutMoment = (videoId: number) => ({ videoId, videoTitle: db(moments).need(videoId, '').text })
  type Line = [type: number, actorId: number, hoursAgo: number, more?: Partial<StoredNotice>]
  const notices: [userId: number, lines: Line[]][] = [
    [
      demoUser.seller,
      [
        [1, 5, 1, aboutVideo(1)],
        [2, 6, 3, { ...aboutVideo(1), content: '看饿了，今晚就做！' }],
        [4, 7, 5, aboutVideo(1)],
        [6, 8, 20, { ...aboutVideo(2), oldContent: '几点去人最少？', content: '早上六点，湖是你一个人的。' }],
        [8, 9, 30, { ...aboutMoment(1), content: '拍得真美' }],
        [11, 10, 50],
      ],
    ],
    [
      demoUser.buyer,
      [
        [1, 5, 1, aboutVideo(11)],
        [2, 6, 3, { ...aboutVideo(11), content: '这条路线收藏了！' }],
        [4, 7, 5, aboutVideo(11)],
        [6, demoUser.seller, 20, { ...aboutVideo(1), oldContent: '火候怎么掌握？', content: '小火慢炖一小时就好。' }],
        [8, 9, 30, { ...aboutMoment(3), content: '下次带上我' }],
        [11, 10, 50],
      ],
    ],
  ]
  return notices.flatMap(([userId, lines]) =>
    lines.map(([type, actorId, hoursAgo, more], index) => ({
      type,
      userId,
      actorId,
      isRead: index > 1,
      createdAt: schedule.now() - hoursAgo * 60 * MINUTE,
      ...more,
    })),
  )
})
