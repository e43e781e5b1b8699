import type { ShortVideo } from '@/api/shortVideos'
import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { formatTime } from '../../../times'
import { users, type User } from '../../people/records'
import { countReactions, hasReacted } from '../../people/reactions'
import { hasBlockBetween, areFriends, isBlocked, isFollowing } from '../../people/relations'
import { videoComments, videos, type VideoCommentRecord, type VideoRecord } from '../records/videos'

export const [IN_REVIEW, APPROVED, REFUSED, UPLOADING] = [0, 1, 2, 3] as const

/** The videos and comments that a viewer may see, in the form in which they are sent. */
export function videosFor(platform: Platform, viewer: User) {
  const { db, schedule } = platform

  const isInAudience: Record<VideoRecord['watchPermi'], (author: number) => boolean> = {
    0: () => true,
    1: () => false,
    2: (author) => isFollowing(platform, viewer.id, author),
    3: (author) => areFriends(platform, viewer.id, author),
  }

  const isVisible = ({ id, userId, status, releasedAt, watchPermi }: VideoRecord) =>
    userId === viewer.id ||
    (status === APPROVED &&
      releasedAt <= schedule.now() &&
      isInAudience[watchPermi](userId) &&
      !hasBlockBetween(platform, viewer.id, userId) &&
      !isBlocked(platform, viewer.id, 2, id))

  /** False for comments that the viewer has blocked, and if the viewer or the writer has blocked the other. */
  const isShown = ({ id, userId }: VideoCommentRecord) =>
    !isBlocked(platform, viewer.id, 1, id) && !hasBlockBetween(platform, viewer.id, userId)

  /** Replies below a hidden comment are hidden too. */
  function listComments(videoId: number) {
    const shown = db(videoComments).list({ videoId }).filter(isShown)
    const ids = new Set(shown.map(({ id }) => id))
    return shown.filter(({ threadId }) => !threadId || ids.has(threadId))
  }

  const needVideo = (id: string | number) => {
    const video = db(videos).need(id, '视频不存在或已删除')
    if (!isVisible(video)) throw refuse('视频不存在或已删除')
    return video
  }

  const show = ({ releasedAt, earlierLikes, ...video }: VideoRecord): ShortVideo => {
    const { id, userId, prodId } = video
    const { nickName, avatar } = db(users).need(userId, '')
    return {
      ...video,
      prodId: prodId || '',
      userName: nickName,
      pic: avatar,
      releaseTime: formatTime(releasedAt),
      likeNum: earlierLikes + countReactions(platform, 'videoLike', id),
      userlike: hasReacted(platform, 'videoLike', id, viewer.id) ? 1 : 0,
      collectNum: countReactions(platform, 'videoCollect', id),
      isCollect: hasReacted(platform, 'videoCollect', id, viewer.id) ? 1 : 0,
      commentNum: listComments(id).length,
      isFans: isFollowing(platform, viewer.id, userId) ? 1 : 0,
    }
  }

  return { isVisible, needVideo, listComments, isShown, show }
}
