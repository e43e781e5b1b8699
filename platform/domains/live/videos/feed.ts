import type { Platform } from '../../../platform'
import { ok, rows, type Page } from '../../../replies'
import { isFollowing, follows } from '../../people/relations'
import { reactions, type ReactionKind } from '../../people/reactions'
import type { User } from '../../people/records'
import { videoClasses, videos, videoTopics, type VideoRecord } from '../records/videos'
import { APPROVED, videosFor } from './view'

/** Lists with at least this many videos start over after the last one. */
const LOOPS_FROM = 5

/** A page of a list that starts over after its last video. */
function loopingPage(list: VideoRecord[], { pageNum, pageSize }: Page): VideoRecord[] {
  const start = (pageNum - 1) * pageSize
  if (list.length < LOOPS_FROM) return list.slice(start, start + pageSize)
  return Array.from({ length: pageSize }, (_, at) => list[(start + at) % list.length]!)
}

/** Lists of short videos: the feed, and those of one person. */
export function serveVideoLists(platform: Platform) {
  const { api, db } = platform

  const sortNewestFirst = (list: VideoRecord[]) => list.sort((a, b) => b.releasedAt - a.releasedAt || b.id - a.id)

  api.post('/live/video/list', 'user', ({ user, text, number, ...page }) => {
    const { isVisible, show } = videosFor(platform, user)
    const [classId, author, first] = [number('videoClassId'), number('userId'), number('id')]
    const found = sortNewestFirst(
      db(videos).list(
        (video) =>
          video.status === APPROVED &&
          isVisible(video) &&
          (!classId || video.videoClassId === classId) &&
          (!author || video.userId === author) &&
          (!number('followVideo') || isFollowing(platform, user.id, video.userId)),
      ),
    )
    // A shared video comes first, even if it does not match the filters.
    const shared = first ? db(videos).get(first) : undefined
    const list = shared && isVisible(shared) ? [shared, ...found.filter((video) => video !== shared)] : found
    const isFinite = author || number('followVideo')
    if (isFinite) return rows(list, page, show)
    return { ...rows([], page), rows: loopingPage(list, page).map(show), total: list.length }
  })

  api.post('/live/video/list/user', 'user', ({ user, text, ...page }) => {
    const permission = text('watchPermi')
    const own = db(videos).list(({ userId, watchPermi }) => userId === user.id && (!permission || String(watchPermi) === permission))
    return rows(sortNewestFirst(own), page, videosFor(platform, user).show)
  })

  api.post('/live/video/list/userIds', 'user', ({ user, number, ...page }) => {
    const { isVisible, show } = videosFor(platform, user)
    const found = db(videos).list((video) => video.userId === number('userId') && video.status === APPROVED && isVisible(video))
    return rows(sortNewestFirst(found), page, show)
  })

  const listLiked = (kind: ReactionKind, user: User, page: Page) => {
    const { isVisible, show } = videosFor(platform, user)
    const found = db(reactions)
      .list({ kind, userId: user.id })
      .sort((a, b) => b.createdAt - a.createdAt || b.id - a.id)
      .flatMap(({ targetId }) => db(videos).get(targetId) ?? [])
    return rows(found.filter(isVisible), page, show)
  }
  api.post('/live/video/myLike/list', 'user', ({ user, ...page }) => listLiked('videoLike', user, page))
  api.post('/live/video/myCollect/list', 'user', ({ user, ...page }) => listLiked('videoCollect', user, page))

  api.post('/live/video/getClass', 'user', () => rows(videoClasses, { pageNum: 1, pageSize: videoClasses.length }))
  api.get('/live/video/getTopic', 'user', () => ok(videoTopics))
  api.get('/live/video/videoInfo', 'user', ({ user }) =>
    ok({ fanNum: db(follows).count({ followedId: user.id }), followNum: db(follows).count({ userId: user.id }) }),
  )
}
