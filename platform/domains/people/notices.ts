import type { Platform } from '../../platform'
import { systemNotices, type StoredNotice } from '../messages/records'

/** What a notice is about: see the kinds of `SystemNotice`. */
export const noticeKinds = {
  videoLike: 1, videoComment: 2, videoForward: 3, videoCollect: 4, commentLike: 5, commentReply: 6,
  momentLike: 7, momentComment: 8, momentCommentLike: 9, momentCommentReply: 10, follow: 11,
} as const // prettier-ignore

type News = Omit<StoredNotice, 'id' | 'type' | 'isRead' | 'createdAt'>

/** Tells a user what somebody else has done. Who does the same again is told of once. */
export function tell({ db, schedule }: Platform, kind: keyof typeof noticeKinds, news: News) {
  const { userId, actorId, videoId, oldContent, content } = news
  if (userId === actorId) return
  const type = noticeKinds[kind]
  db(systemNotices).removeAll({ type, userId, actorId, videoId, oldContent, content })
  db(systemNotices).add({ ...news, type, isRead: false, createdAt: schedule.now() })
}
