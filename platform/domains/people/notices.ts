import type { Platform } from '../../platform'
import { noticeKinds, systemNotices, type StoredNotice } from '../messages/records'

type News = Omit<StoredNotice, 'id' | 'type' | 'isRead' | 'createdAt'>

/** Tells a user what somebody else has done. Who does the same again is told of once. */
export function tell({ db, schedule }: Platform, kind: keyof typeof noticeKinds, news: News) {
  const { userId, actorId, videoId, oldContent, content } = news
  if (userId === actorId) return
  const type = noticeKinds[kind]
  db(systemNotices).removeAll({ type, userId, actorId, videoId, oldContent, content })
  db(systemNotices).add({ ...news, type, isRead: false, createdAt: schedule.now() })
}
