/** Short videos: the feed, what viewers do with them, their comments, and publishing. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { appSettings } from '@/core/settings'
import { sendFile, type UploadReply } from '@/core/uploads'
import { path, type Code, type Flag, type Paging } from './values'

export interface ShortVideo {
  id: Id
  /** The author, with name and picture. */
  userId: Id
  userName: string
  pic: string
  title: string
  description: string
  releaseTime: string
  videoUrl: string
  posterUrl: string
  /** The goods that the video shows. */
  prodId?: Id
  /** 0 in review, 1 approved, 2 refused, 3 while the upload has not finished. */
  status: Code<0 | 1 | 2 | 3>
  /** Who may watch: 0 everyone, 1 the author, 2 followers, 3 mutual followers. */
  watchPermi: Code<0 | 1 | 2 | 3>
  commentPermi?: Code<number>
  videoClassId?: Id
  videoTopicId?: Id
  lat?: Id
  lng?: Id
  address?: string
  isTiming?: Flag
  timing?: string
  /** The user who is mentioned. */
  pickUser?: Id
  likeNum: number
  userlike: Flag
  collectNum: number
  isCollect: Flag
  commentNum: number
  forwardNum: number
  /** Whether the viewer follows the author. */
  isFans: Flag
}

/** The user's own videos; with `watchPermi` only the private ones. */
export const listUserVideos = (filter: Paging & { watchPermi?: 1 }) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/list/user', method: 'POST', data: filter })

export const listMyLikedVideos = (paging: Paging) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/myLike/list', method: 'POST', data: paging })

export const listMyCollectedVideos = (paging: Paging) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/myCollect/list', method: 'POST', data: paging })

export interface ShortVideoFilter extends Paging {
  /** The empty text for all classes. */
  videoClassId?: Id
  /** The video that comes first. */
  id?: Id
  /** Only this author's videos. */
  userId?: Id
  /** Only those of authors whom the user follows. */
  followVideo?: 1
  /** The servers take no notice of it. */
  hasMore?: boolean
}

/** Without `userId` and `followVideo` the list has no end: after the last video the first comes again. */
export const listShortVideos = (filter: ShortVideoFilter) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/list', method: 'POST', data: filter })

export const listVideosByUserIds = (filter: ShortVideoFilter & { userId: Id }) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/list/userIds', method: 'POST', data: filter })

export const listVideoClasses = () =>
  request<ApiRows<{ id: Id; className: string }>>({ url: '/live/video/getClass', method: 'POST', data: {} })

export const listVideoTopics = () => request<ApiResponse<{ id: Id; topicName: string }[]>>({ url: '/live/video/getTopic' })

export const getMyFanFollowCounts = () => request<ApiResponse<{ fanNum: number; followNum: number }>>({ url: '/live/video/videoInfo' })

/** Likes and collections count once. A newer tap may give the running request up. */
const reaction = (url: string) => (video: { videoId: Id }, signal?: AbortSignal) =>
  request<ApiResponse>({ url, method: 'POST', data: video, signal })

export const likeShortVideo = reaction('/live/video/like')
export const unlikeShortVideo = reaction('/live/video/isLike')
export const collectShortVideo = reaction('/live/video/collect')
export const uncollectShortVideo = reaction('/live/video/isCollect')
export const recordVideoForward = reaction('/live/video/forWard')

export interface VideoComment {
  id: Id
  videoId: Id
  /** The writer, with name and picture. */
  userId: Id
  userName: string
  pic: string
  content: string
  commentTime: string
  likeNum: number
  userLikeComment: Flag
  /** 0 for a comment on the video, else the one under which it stands. */
  parentId: Id
  /** All answers, of a comment on the video. */
  children?: VideoComment[]
  /** Whom an answer is for. */
  replyUserName?: string
}

export interface VideoCommentFilter extends Paging {
  /** The video. */
  id: Id
  /** A comment that is to come first. The message tells when it is gone. */
  commentId?: Id
  hasMore?: boolean
}

export interface VideoCommentInput {
  videoId: Id
  content: string
  /** Of an answer: the comment that is answered, the one on the video above it (0 for none), and whom it is for. */
  parentId?: Id
  mainParentId?: Id
  replyUserId?: Id
}

export const listVideoComments = (filter: VideoCommentFilter) =>
  request<ApiResponse<VideoComment[]>>({ url: '/live/video/getComment', method: 'POST', data: filter })

export const postVideoComment = (comment: VideoCommentInput) =>
  request<ApiResponse<VideoComment>>({ url: '/live/video/comment', method: 'POST', data: comment })

export const deleteVideoComment = (comment: { id: Id; videoId: Id }) =>
  request<ApiResponse>({ url: '/live/video/delComment', method: 'POST', data: comment })

export const likeVideoComment = (comment: { id: Id }, signal?: AbortSignal) =>
  request<ApiResponse>({ url: '/live/video/likeComment', method: 'POST', data: comment, signal })

export const unlikeVideoComment = (comment: { id: Id }, signal?: AbortSignal) =>
  request<ApiResponse>({ url: '/live/video/isLikeComment', method: 'POST', data: comment, signal })

/** What the author writes. */
export type ShortVideoForm = Pick<ShortVideo, 'title' | 'description' | 'videoUrl' | 'posterUrl' | 'watchPermi'> &
  Partial<
    Pick<
      ShortVideo,
      'prodId' | 'videoClassId' | 'videoTopicId' | 'commentPermi' | 'lat' | 'lng' | 'address' | 'isTiming' | 'timing' | 'pickUser'
    >
  >

/** `videoUrl` is the address of an uploaded video, or a path on the device: then the file follows. */
export const publishShortVideo = (video: ShortVideoForm) =>
  request<ApiResponse<{ id: Id; videoUrl: string }>>({ url: '/live/video', method: 'POST', data: video })

/** Sends the file after its record; `url` is the address that publishing has named. */
export const uploadShortVideoFile = (video: { id: Id; videoUrl: string }, file: Blob): Promise<UploadReply> =>
  sendFile(file, { url: appSettings.shortVideoUploadUrl + path`/${video.id}`, formData: { url: video.videoUrl } })

/** The whole form is sent, whatever has changed. */
export const updateShortVideo = (video: ShortVideoForm & { id: Id }) =>
  request<ApiResponse>({ url: '/live/video', method: 'PUT', data: video })

export const deleteShortVideo = (videoId: Id) => request<ApiResponse>({ url: path`/live/video/${videoId}`, method: 'DELETE' })

/** A video that the review has refused, to be tried again. */
export const getShortVideoDraft = () => request<ApiResponse<ShortVideo | null>>({ url: '/live/video/isDraft' })
