import type { Platform } from '../../platform'
import { noticeKinds, systemNotices, type StoredNotice } from '../messages/records'

type NewNotice = Omit<StoredNotice, 'id' | 'type' | 'isRead' | 'createdAt'>

/** Notifies a user of what somebody else did. When the same is done again, only the latest notice is kept. */
export function notify({ db, schedule }: Platform, kind: keyof typeof noticeKinds, notice: NewNotice) {
  const { userId, actorId, videoId, oldContent, content } = notice
  if (userId === actorId) return
  const type = noticeKinds[kind]
  db(systemNotices).removeAll({ type, userId, actorId, videoId, oldContent, content })
  db(systemNotices).add({ ...notice, type, isRead: false, createdAt: schedule.now() })
}
