import type { SystemNotice } from '@/api/messages'
import { table } from '../../records'
import { senderTypes } from '../../sockets'
import { videoComments, videos } from '../live/records/videos'
import { momentComments, moments } from '../people/moments/records'
import { reactions } from '../people/reactions'
import { demoUser } from '../people/records'
import { follows } from '../people/relations'

/** A participant of a chat: a user, or a shop of the mall, of takeout or of the life services. */
export interface ChatParticipant {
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
  /** JSON text for types 4 to 6. */
  content: string
  isRead: boolean
  createdAt: number
}

const MINUTE = 60_000
const user = (id: number): ChatParticipant => ({ type: senderTypes.user, id })
const store = (id: number): ChatParticipant => ({ type: senderTypes.store, id })
const takeoutShop = (id: number): ChatParticipant => ({ type: senderTypes.takeoutSeller, id })
const lifeShop = (id: number): ChatParticipant => ({ type: senderTypes.lifeSeller, id })

export const messages = table<Message>('messages', ({ schedule }) => {
  const lines: [from: ChatParticipant, to: ChatParticipant, minutesAgo: number, content: string, isRead?: boolean][] = [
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

/** What somebody else did with a user's video, post or comment. */
export interface StoredNotice extends Pick<
  SystemNotice,
  'type' | 'videoId' | 'videoTitle' | 'posterUrl' | 'commentId' | 'oldContent' | 'content'
> {
  id: number
  /** The user who gets the notice. */
  userId: number
  actorId: number
  isRead: boolean
  createdAt: number
}

/** The codes of `SystemNotice.type`. */
export const noticeKinds = {
  videoLike: 1, videoComment: 2, videoForward: 3, videoCollect: 4, commentLike: 5, commentReply: 6,
  momentLike: 7, momentComment: 8, momentCommentLike: 9, momentCommentReply: 10, follow: 11,
} as const // prettier-ignore

interface DemoNotice extends Omit<StoredNotice, 'id' | 'type' | 'userId' | 'isRead'> {
  kind: keyof typeof noticeKinds
}

/** Notices for the demo accounts. They match existing likes, comments and follows. */
export const systemNotices = table<StoredNotice>('systemNotices', ({ db }) => {
  const aboutVideo = (videoId: number) => {
    const { title: videoTitle, posterUrl } = db(videos).need(videoId, '')
    return { videoId, videoTitle, posterUrl }
  }
  const by = ({ userId: actorId, createdAt }: Pick<StoredNotice, 'userId' | 'createdAt'>) => ({ actorId, createdAt })

  function demoNoticesFor(userId: number): DemoNotice[] {
    const ownVideoId = db(videos).find({ userId })?.id
    const post = db(moments).find({ userId })
    const likes = db(reactions).list(({ kind, targetId }) => targetId === ownVideoId && (kind === 'videoLike' || kind === 'videoCollect'))
    const comments = db(videoComments).list(({ videoId, threadId }) => videoId === ownVideoId && !threadId)
    const answers = db(videoComments).list(({ videoId, answeredUserId }) => videoId !== ownVideoId && answeredUserId === userId)
    const remarks = db(momentComments).list(({ momentId, threadId }) => momentId === post?.id && !threadId)
    return [
      ...likes.map((like) => ({ kind: like.kind as 'videoLike' | 'videoCollect', ...aboutVideo(like.targetId), ...by(like) })),
      ...comments.slice(0, 1).map((comment) => ({
        kind: 'videoComment' as const,
        ...aboutVideo(comment.videoId),
        ...by(comment),
        commentId: comment.id,
        content: comment.content,
      })),
      ...answers.slice(0, 1).map((answer) => ({
        kind: 'commentReply' as const,
        ...aboutVideo(answer.videoId),
        ...by(answer),
        commentId: answer.id,
        oldContent: db(videoComments).get(answer.threadId)?.content,
        content: answer.content,
      })),
      ...remarks.slice(0, 1).map((remark) => ({
        kind: 'momentComment' as const,
        videoId: remark.momentId,
        videoTitle: post?.text,
        ...by(remark),
        commentId: remark.id,
        content: remark.text,
      })),
      ...db(follows)
        .list({ followedId: userId })
        .slice(0, 1)
        .map((follow) => ({ kind: 'follow' as const, ...by(follow) })),
    ]
  }

  return [demoUser.seller, demoUser.buyer].flatMap((userId) =>
    demoNoticesFor(userId).map(({ kind, ...news }, index) => ({ ...news, type: noticeKinds[kind], userId, isRead: index > 1 })),
  )
})
