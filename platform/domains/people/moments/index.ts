/*
 * Serves moments and their comments, with one visibility rule for reading, liking and commenting.
 * Lists go through `listVisible` and single moments through `needVisible`, both built on
 * `isVisible`, and `show` then shapes a record for the viewer. Publishing and drafts share
 * `readForm`. Comments are two levels deep: a reply points to the top-level comment of its thread,
 * which loading and deleting both rely on. Likes are kept as reactions outside the records, so
 * deletion has to clear them separately.
 */
import type { Moment, MomentComment, MomentForm, MomentFriend } from '@/api/moments'
import type { Platform } from '../../../platform'
import { ok, refuse, rows, type Page } from '../../../replies'
import { formatTime, readTime } from '../../../times'
import { notify } from '../notices'
import { countReactions, hasReacted, setReaction, reactions } from '../reactions'
import { users, type User } from '../records'
import { hasBlockBetween, areFriends, follows, isFollowing } from '../relations'
import { momentComments, momentDrafts, moments, momentTopics, type MomentCommentRecord, type MomentRecord } from './records'

const MAX_PICTURES = 9
/**
 * Comments are sent without paging by the client, so this asks for one page of up to 1000 threads.
 */
const allRows: Page = { pageNum: 1, pageSize: 1000 }

/** Moments, the posts of users: who sees them, publishing, likes and comments. */
export function serveMoments(platform: Platform) {
  const { api, db, schedule } = platform

  // Authors see their own moments in any state, including private ones and those timed for later.
  // For others, a timed moment appears once the clock reaches `releasedAt`; no job has to publish
  // it.
  const isVisible = ({ userId, isPrivate, releasedAt }: MomentRecord, viewer: User) =>
    userId === viewer.id || (!isPrivate && releasedAt <= schedule.now() && !hasBlockBetween(platform, viewer.id, userId))

  // Sorts by release time, newest first. The higher id wins a tie, so pages keep a stable order.
  const listVisible = (viewer: User, matches: (moment: MomentRecord) => unknown = () => true) =>
    db(moments)
      .list((moment) => isVisible(moment, viewer) && matches(moment))
      .sort((a, b) => b.releasedAt - a.releasedAt || b.id - a.id)

  // A hidden moment gets the same reply as a deleted one, so the viewer can't tell that it exists.
  const needVisible = (viewer: User, id: string) => {
    const moment = db(moments).need(id, '该动态已删除')
    if (!isVisible(moment, viewer)) throw refuse('该动态已删除')
    return moment
  }

  // Takes the viewer first, so that `show(user)` can be passed to `rows` as the mapping function.
  // The text, pictures and video are sent twice: as fields of their own and as JSON in `info`.
  const show =
    (viewer: User) =>
    (moment: MomentRecord): Moment => {
      const { id, userId, text, pictures, video, posterUrl, releasedAt } = moment
      // `userName` is the nickname here, because the login name is private.
      const { avatar, nickName } = db(users).need(userId, '')
      return {
        id,
        userId,
        avatar,
        nickName,
        userName: nickName,
        text,
        info: JSON.stringify({ text, pic: pictures, video }),
        pic: JSON.stringify(pictures),
        video,
        posterUrl,
        createTime: formatTime(releasedAt),
        isPraise: hasReacted(platform, 'momentLike', id, viewer.id) ? 1 : 0,
        praiseNumber: countReactions(platform, 'momentLike', id),
        evaluateNumber: db(momentComments).count({ momentId: id }),
        isFollow: isFollowing(platform, viewer.id, userId) ? 1 : 0,
      }
    }

  api.post('/user/getMoments', 'user', ({ user, number, ...page }) => {
    const author = number('userId') || user.id
    return rows(
      listVisible(user, ({ userId }) => userId === author),
      page,
      show(user),
    )
  })
  api.post('/user/moment/all', 'user', ({ user, ...page }) => rows(listVisible(user), page, show(user)))
  // Following an author doesn't lift the visibility rule: private and unreleased moments stay out.
  api.post('/user/moment/follow', 'user', ({ user, ...page }) =>
    rows(
      listVisible(user, ({ userId }) => isFollowing(platform, user.id, userId)),
      page,
      show(user),
    ),
  )
  api.get('/user/momentsById', 'user', ({ user, text }) => ok([show(user)(needVisible(user, text('id')))]))

  api.post('/user/praise', 'user', ({ user, text }) => {
    const { id, userId, text: videoTitle } = needVisible(user, text('momentsId'))
    // One endpoint both likes and unlikes: the new state is the opposite of the stored one. Only a
    // new like sends a notice.
    const isLiked = !hasReacted(platform, 'momentLike', id, user.id)
    setReaction(platform, 'momentLike', id, user.id, isLiked)
    if (isLiked) notify(platform, 'momentLike', { userId, actorId: user.id, videoId: id, videoTitle })
    return ok(null, isLiked ? '点赞成功' : '取消点赞')
  })

  api.delete('/user/moment/delMoments/:id', 'user', ({ user, text }) => {
    // The `userId` condition limits deletion to the author's own moments.
    const { id } = db(moments).need(text('id'), '该动态已删除', { userId: user.id })
    // The list holds replies as well as top-level comments, so a reply may already be gone with
    // its thread when the loop reaches it. `removeComment` has to accept that.
    for (const comment of db(momentComments).list({ momentId: id })) removeComment(comment)
    db(reactions).removeAll({ kind: 'momentLike', targetId: id })
    db(moments).remove(id)
    return ok(null, '删除成功')
  })

  // Writing a moment: topics, friends to mention, drafts.
  api.post('/user/moment/talk', 'user', () => ok(momentTopics.map((name, at) => ({ id: at + 1, name }))))
  api.get('/user/moment/getFriend', 'user', ({ user }) => {
    const friends = db(follows).list(({ userId, followedId }) => userId === user.id && areFriends(platform, user.id, followedId))
    return ok(
      friends.map(({ followedId }): MomentFriend => {
        const { id, nickName, avatar } = db(users).need(followedId, '')
        return { userId: id, userName: nickName, avatar }
      }),
    )
  })

  // Accepts a body of any shape. `Object` turns null or a missing part into an empty object, a
  // `pic` that isn't an array becomes an empty list, and entries that aren't non-empty strings are
  // dropped. `infoDto` comes back cleaned as `info`, apart from the other fields.
  const readForm = (body: unknown) => {
    const { infoDto, ...form } = Object(body) as Partial<MomentForm>
    const { text = '', pic, video = '' } = Object(infoDto) as Partial<MomentForm['infoDto']>
    const pictures = (Array.isArray(pic) ? pic : []).filter((address) => typeof address === 'string' && address)
    return { form, info: { text: String(text ?? ''), pic: pictures, video: String(video ?? '') } }
  }

  api.get('/user/moment/getCacheMoment', 'user', ({ user }) => ok(db(momentDrafts).get(user.id)?.form ?? null))
  api.post('/user/moment/addCache', 'user', ({ user, body }) => {
    const { form, info } = readForm(body)
    // The draft is stored under the user's id, where reading looks for it and publishing removes
    // it. Its `info` is a JSON string, not an object.
    db(momentDrafts).add({ id: user.id, form: { ...form, info: JSON.stringify(info) } })
    return ok(null, '存入草稿成功')
  })

  api.post('/user/moment/addMoments', 'user', ({ user, body, text, number }) => {
    const { text: words, pic: pictures, video } = readForm(body).info
    // The title becomes the first line of the text.
    const fullText = [text('topic'), words.trim()].filter(Boolean).join('\n')
    // Pictures or a video alone are enough; the text may be empty.
    if (!fullText && !pictures.length && !video) throw refuse('请填写内容')
    if (pictures.length > MAX_PICTURES) throw refuse(`照片最多上传 ${MAX_PICTURES} 张`)
    // The time is read only when `isTiming` is 1. One that can't be used is refused below, and one
    // in the past is raised to now when the moment is stored.
    const timing = number('isTiming') === 1 ? readTime(text('timing')) : schedule.now()
    if (!timing) throw refuse('请选择定时时间')
    const { id } = db(moments).add({
      userId: user.id,
      text: fullText,
      pictures,
      video,
      posterUrl: text('posterUrl'),
      address: text('address'),
      isPrivate: number('status') === 2,
      releasedAt: Math.max(timing, schedule.now()),
    })
    // Comes after all checks, so a refused moment leaves its draft in place.
    db(momentDrafts).remove(user.id)
    return ok({ id }, '发布动态成功')
  })

  // Comments.
  function removeComment({ id }: MomentCommentRecord) {
    // Replies go first. They point to the top-level comment, so deleting a reply finds nothing
    // here and leaves the rest of the thread alone.
    for (const answer of db(momentComments).list({ threadId: id })) removeComment(answer)
    db(reactions).removeAll({ kind: 'momentCommentLike', targetId: id })
    db(momentComments).remove(id)
  }

  // `momentsName`, the nickname of the user being answered, is added only for replies. For a
  // top-level comment `answeredUserId` is 0, and spreading 0 adds no field.
  const showComment =
    (viewer: User) =>
    ({ id, userId, text, answeredUserId, createdAt }: MomentCommentRecord): MomentComment => {
      const { avatar, nickName } = db(users).need(userId, '')
      return {
        id,
        userId,
        avatar,
        nickName,
        info: text,
        createTime: formatTime(createdAt),
        isEvaluate: hasReacted(platform, 'momentCommentLike', id, viewer.id) ? 1 : 0,
        evaluateLikeNum: countReactions(platform, 'momentCommentLike', id),
        ...(answeredUserId && { momentsName: db(users).get(answeredUserId)?.nickName ?? '' }),
      }
    }

  api.post('/user/getEvaluate', 'user', ({ user, text, number }) => {
    const { id: momentId } = needVisible(user, text('id'))
    // Searching within the moment keeps a `commentId` from another moment from counting as found.
    const wanted = db(momentComments).find({ id: number('commentId'), momentId })
    // A reply leads to its thread, a top-level comment to itself. The sort below puts that thread
    // first and the rest newest first: with threads 3, 7 and 9 created in that order, a reply in
    // thread 3 gives 3, 9, 7.
    const wantedThread = wanted && (wanted.threadId || wanted.id)
    const threads = db(momentComments)
      .list({ momentId, threadId: 0 })
      .sort((a, b) => Number(b.id === wantedThread) - Number(a.id === wantedThread) || b.createdAt - a.createdAt)
    const reply = rows(threads, allRows, (thread): MomentComment => ({
      ...showComment(user)(thread),
      child: db(momentComments).list({ threadId: thread.id }).map(showComment(user)),
    }))
    // When the wanted comment is gone, the others are still sent and only the message changes.
    return number('commentId') && !wanted ? { ...reply, msg: '该评论已删除' } : reply
  })

  api.post('/user/evaluate', 'user', ({ user, text }) => {
    const moment = needVisible(user, text('momentsId'))
    const [words, parentId] = [text('info'), text('parentId')]
    if (!words) throw refuse('请输入评论内容')
    // The answered comment must belong to the same moment, or the thread would be split over two.
    const answered = parentId ? db(momentComments).need(parentId, '该评论已删除', { momentId: moment.id }) : undefined
    // A reply to a reply joins the same thread. Answering comment 25 of thread 7 stores `threadId`
    // 7, with the writer of 25 as `answeredUserId`.
    const comment = db(momentComments).add({
      momentId: moment.id,
      userId: user.id,
      text: words.slice(0, 500),
      threadId: answered ? answered.threadId || answered.id : 0,
      answeredUserId: answered?.userId ?? 0,
      createdAt: schedule.now(),
    })
    const notice = { actorId: user.id, videoId: moment.id, commentId: comment.id, content: words }
    // A reply notifies only the writer of the answered comment; the moment's author hears of
    // top-level comments. `notify` drops notices to oneself.
    if (answered) notify(platform, 'momentCommentReply', { ...notice, userId: answered.userId, oldContent: answered.text })
    else notify(platform, 'momentComment', { ...notice, userId: moment.userId, videoTitle: moment.text })
    return ok({ id: comment.id }, '评论成功')
  })

  api.delete('/user/delEvaluate/:id', 'user', ({ user, text }) => {
    const comment = db(momentComments).need(text('id'), '该评论已删除')
    // Both the writer of the comment and the author of the moment may delete it.
    if (![comment.userId, db(moments).get(comment.momentId)?.userId].includes(user.id)) throw refuse('只能删除自己的评论')
    removeComment(comment)
    return ok(null, '删除成功')
  })

  // Registers two endpoints that set a fixed state instead of toggling. Despite its name, `isLike`
  // takes the like back.
  for (const [address, isLiked] of [
    ['like', true],
    ['isLike', false],
  ] as const)
    api.get(`/user/moment/evaluate/${address}/:id`, 'user', ({ user, text }) => {
      const { id, userId, momentId, text: oldContent } = db(momentComments).need(text('id'), '该评论已删除')
      needVisible(user, String(momentId))
      // A notice needs both a like and a truthy result from `setReaction`.
      if (setReaction(platform, 'momentCommentLike', id, user.id, isLiked) && isLiked)
        notify(platform, 'momentCommentLike', { userId, actorId: user.id, videoId: momentId, commentId: id, oldContent })
      return ok(null, isLiked ? '点赞成功' : '取消点赞')
    })
}
