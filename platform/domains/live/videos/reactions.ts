import type { Platform } from '../../../platform'
import { ok } from '../../../replies'
import type { noticeKinds } from '../../messages/records'
import { tell } from '../../people/notices'
import { react, type ReactionKind } from '../../people/reactions'
import { viewOf } from './view'

/** What viewers do with a video. */
export function videoReactions(platform: Platform) {
  const { api } = platform

  const serve = (address: string, kind: ReactionKind & keyof typeof noticeKinds, isGiven: boolean, msg: string) =>
    api.post(`/live/video/${address}`, 'user', ({ user, text }) => {
      const { id: videoId, userId, title: videoTitle, posterUrl } = viewOf(platform, user).needVideo(text('videoId'))
      if (react(platform, kind, videoId, user.id, isGiven) && isGiven)
        tell(platform, kind, { userId, actorId: user.id, videoId, videoTitle, posterUrl })
      return ok(null, msg)
    })
  serve('like', 'videoLike', true, '点赞成功')
  serve('isLike', 'videoLike', false, '取消点赞')
  serve('collect', 'videoCollect', true, '收藏成功')
  serve('isCollect', 'videoCollect', false, '取消收藏')

  api.post('/live/video/forWard', 'user', ({ user, text }) => {
    const video = viewOf(platform, user).needVideo(text('videoId'))
    const { id: videoId, title: videoTitle, posterUrl } = video
    video.forwardNum += 1
    tell(platform, 'videoForward', { userId: video.userId, actorId: user.id, videoId, videoTitle, posterUrl })
    return ok(null)
  })
}
