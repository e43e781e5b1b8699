/** Where the videos of a feed come from, and in what the feeds differ. */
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
  /** Somebody's list: it ends, holds each video once, and its opener hears when a like or a collection is withdrawn. */
  isList?: boolean
  /** Of a list: the video to begin with. */
  startAt?: Id
  /** The video that was shared: it comes first, and only once. */
  sharedId?: Id
  /** The viewer can choose a class of videos. */
  hasClasses?: boolean
  /** These lists are opened from their owner's page. */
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

/** The viewer's own lists, by the number that addresses name them with. */
export const myVideoLists = {
  1: { name: '全部', load: (page: Paging) => listUserVideos(page) },
  2: { name: '私密', load: (page: Paging) => listUserVideos({ ...page, watchPermi: 1 }) },
  3: { name: '收藏', load: (page: Paging) => listMyCollectedVideos(page) },
  4: { name: '喜欢', load: (page: Paging) => listMyLikedVideos(page) },
} satisfies Record<number, { name: string; load: LoadVideos }>

export type MyVideoList = keyof typeof myVideoLists

/** What the address of a list tells: `pageSize` is how many videos the opener's list has. */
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
