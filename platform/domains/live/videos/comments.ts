import type { VideoComment } from '@/api/shortVideos'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import { formatTime } from '../../../times'
import { notify } from '../../people/notices'
import { countReactions, hasReacted, setReaction, reactions } from '../../people/reactions'
import { users, type User } from '../../people/records'
import { videoComments, videos, type VideoCommentRecord } from '../records/videos'
import { videosFor } from './view'

/** Comments on short videos, with replies below them. */
export function serveVideoComments(platform: Platform) {
  const { api, db, schedule } = platform

  const show =
    (viewer: User) =>
    ({ id, videoId, userId, content, threadId, answeredUserId, createdAt }: VideoCommentRecord): VideoComment => {
      const { nickName, avatar } = db(users).need(userId, '')
      return {
        id,
        videoId,
        userId,
        userName: nickName,
        pic: avatar,
        content,
        commentTime: formatTime(createdAt),
        likeNum: countReactions(platform, 'commentLike', id),
        userLikeComment: hasReacted(platform, 'commentLike', id, viewer.id) ? 1 : 0,
        parentId: threadId,
        replyUserName: (answeredUserId && db(users).get(answeredUserId)?.nickName) || '',
      }
    }

  api.post('/live/video/getComment', 'user', ({ user, text, number, ...page }) => {
    const { needVideo, listComments } = videosFor(platform, user)
    const all = listComments(needVideo(text('id')).id)
    // A link to a comment puts its thread on top.
    const wanted = all.find(({ id }) => id === number('commentId'))
    const wantedThread = wanted && (wanted.threadId || wanted.id)
    const threads = all
      .filter(({ threadId }) => !threadId)
      .sort((a, b) => Number(b.id === wantedThread) - Number(a.id === wantedThread) || b.createdAt - a.createdAt || b.id - a.id)
    const found = rows(threads, page, (thread): VideoComment => ({
      ...show(user)(thread),
      children: all
        .filter(({ threadId }) => threadId === thread.id)
        .reverse()
        .map(show(user)),
    })).rows
    return ok(found, number('commentId') && !wanted ? '该评论已删除' : undefined)
  })

  api.post('/live/video/comment', 'user', ({ user, text, number }) => {
    const { needVideo, isShown } = videosFor(platform, user)
    const { id: videoId, userId: author, title: videoTitle, posterUrl } = needVideo(text('videoId'))
    const content = text('content').slice(0, 1000)
    if (!content) throw refuse('请输入评论内容')
    const answered = number('parentId') ? db(videoComments).need(number('parentId'), '该评论已删除', { videoId }) : undefined
    if (answered && !isShown(answered)) throw refuse('该评论已删除')
    const comment = db(videoComments).add({
      videoId,
      userId: user.id,
      content,
      threadId: answered ? answered.threadId || answered.id : 0,
      answeredUserId: answered?.userId ?? 0,
      createdAt: schedule.now(),
    })
    const notice = { actorId: user.id, videoId, videoTitle, posterUrl, commentId: comment.id, content }
    if (answered) notify(platform, 'commentReply', { ...notice, userId: answered.userId, oldContent: answered.content })
    else notify(platform, 'videoComment', { ...notice, userId: author })
    return ok({ ...show(user)(comment), children: [] }, '评论成功')
  })

  api.post('/live/video/delComment', 'user', ({ user, text }) => {
    const comment = db(videoComments).need(text('id'), '该评论已删除')
    // Authors can also delete other people's comments on their videos.
    if (![comment.userId, db(videos).get(comment.videoId)?.userId].includes(user.id)) throw refuse('只能删除自己的评论')
    for (const { id } of [comment, ...db(videoComments).list({ threadId: comment.id })]) {
      db(reactions).removeAll({ kind: 'commentLike', targetId: id })
      db(videoComments).remove(id)
    }
    return ok(null, '删除成功')
  })

  for (const [address, isGiven] of [
    ['likeComment', true],
    ['isLikeComment', false],
  ] as const)
    api.post(`/live/video/${address}`, 'user', ({ user, text }) => {
      const { id: commentId, userId, videoId, content: oldContent } = db(videoComments).need(text('id'), '该评论已删除')
      const { title: videoTitle, posterUrl } = videosFor(platform, user).needVideo(videoId)
      if (setReaction(platform, 'commentLike', commentId, user.id, isGiven) && isGiven)
        notify(platform, 'commentLike', { userId, actorId: user.id, videoId, videoTitle, posterUrl, commentId, oldContent })
      return ok(null, isGiven ? '点赞成功' : '取消点赞')
    })
}
