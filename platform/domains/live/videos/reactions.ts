import type { Platform } from '../../../platform'
import { ok } from '../../../replies'
import type { noticeKinds } from '../../messages/records'
import { notify } from '../../people/notices'
import { setReaction, type ReactionKind } from '../../people/reactions'
import { videosFor } from './view'

/** Likes, favourites and shares of videos. */
export function serveVideoReactions(platform: Platform) {
  const { api } = platform

  const serve = (address: string, kind: ReactionKind & keyof typeof noticeKinds, isGiven: boolean, msg: string) =>
    api.post(`/live/video/${address}`, 'user', ({ user, text }) => {
      const { id: videoId, userId, title: videoTitle, posterUrl } = videosFor(platform, user).needVideo(text('videoId'))
      if (setReaction(platform, kind, videoId, user.id, isGiven) && isGiven)
        notify(platform, kind, { userId, actorId: user.id, videoId, videoTitle, posterUrl })
      return ok(null, msg)
    })
  serve('like', 'videoLike', true, '点赞成功')
  serve('isLike', 'videoLike', false, '取消点赞')
  serve('collect', 'videoCollect', true, '收藏成功')
  serve('isCollect', 'videoCollect', false, '取消收藏')

  api.post('/live/video/forWard', 'user', ({ user, text }) => {
    const video = videosFor(platform, user).needVideo(text('videoId'))
    const { id: videoId, title: videoTitle, posterUrl } = video
    video.forwardNum += 1
    notify(platform, 'videoForward', { userId: video.userId, actorId: user.id, videoId, videoTitle, posterUrl })
    return ok(null)
  })
}
