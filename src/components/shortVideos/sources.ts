/** Where the videos of a feed come from, and how the feeds differ. */
import {
  listMyCollectedVideos,
  listMyLikedVideos,
  listShortVideos,
  listUserVideos,
  listVideosByUserIds,
  type ShortVideo,
  type ShortVideoFilter,
} from '@/api/shortVideos'
import type { Paging } from '@/api/values'
import type { ApiRows, Id } from '@/core/request'

type LoadVideos = (page: Paging, videoClassId: Id) => Promise<ApiRows<ShortVideo>>

export interface VideoSource {
  load: LoadVideos
  size?: number
  /**
   * A user's list rather than a feed: it ends, and contains each video once. The page that opened it is told about likes and
   * collections that were withdrawn.
   */
  isList?: boolean
  /** The video with which a list starts. */
  startAt?: Id
  /** The shared video. It comes first, and only once. */
  sharedId?: Id
  /** The viewer can filter by video class. */
  hasClasses?: boolean
  /** The user from whose page the list is opened. */
  ownerId?: Id
  emptyText?: string
}

const feed =
  (filter: Omit<ShortVideoFilter, keyof Paging> = {}): LoadVideos =>
  (page, videoClassId) =>
    listShortVideos({ ...page, videoClassId, ...filter, hasMore: true })

/** The views of the short-video tab. */
export const videoTabs = {
  0: { load: feed() },
  1: { load: feed(), hasClasses: true },
  3: { load: feed({ followVideo: 1 }), emptyText: '关注的人还没有发布视频' },
} satisfies Record<number, VideoSource>

export const sharedVideo = (id: Id): VideoSource => ({ load: feed({ id }), sharedId: id })

/** The viewer's own lists, by their `type` in a page's query. */
export const myVideoLists = {
  1: { name: '全部', load: (page: Paging) => listUserVideos(page) },
  2: { name: '私密', load: (page: Paging) => listUserVideos({ ...page, watchPermi: 1 }) },
  3: { name: '收藏', load: (page: Paging) => listMyCollectedVideos(page) },
  4: { name: '喜欢', load: (page: Paging) => listMyLikedVideos(page) },
} satisfies Record<number, { name: string; load: LoadVideos }>

export type MyVideoList = keyof typeof myVideoLists

/** The query of a list's page. `pageSize` is the number of videos in the list from which it is opened. */
export interface VideoListQuery {
  type?: string
  pageSize?: string
  shortVideoId?: string
  otherUserId?: string
}

export function videoList({ type, pageSize, shortVideoId, otherUserId }: VideoListQuery): VideoSource {
  const shared = { isList: true, size: Math.trunc(Number(pageSize)) || undefined, startAt: shortVideoId }
  if (otherUserId) return { ...shared, ownerId: otherUserId, load: (page) => listVideosByUserIds({ ...page, userId: otherUserId }) }
  return { ...shared, load: (myVideoLists[Number(type) as MyVideoList] ?? myVideoLists[1]).load }
}
