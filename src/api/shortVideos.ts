/** Short videos: the feed, viewers' reactions, comments, and publishing. */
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
  /** The product shown in the video. */
  prodId?: Id
  /** 0 in review, 1 approved, 2 refused, 3 upload not finished. */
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
  /** The mentioned user. */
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

/** The user's own videos. With `watchPermi`, only the private ones. */
export const listUserVideos = (filter: Paging & { watchPermi?: 1 }) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/list/user', method: 'POST', data: filter })

export const listMyLikedVideos = (paging: Paging) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/myLike/list', method: 'POST', data: paging })

export const listMyCollectedVideos = (paging: Paging) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/myCollect/list', method: 'POST', data: paging })

export interface ShortVideoFilter extends Paging {
  /** Empty for all classes. */
  videoClassId?: Id
  /** The video to put first. */
  id?: Id
  /** Only this author's videos. */
  userId?: Id
  /** Only videos of authors whom the user follows. */
  followVideo?: 1
  /** Ignored by the servers. */
  hasMore?: boolean
}

/** Without `userId` and `followVideo`, the list never ends: it starts again after the last video. */
export const listShortVideos = (filter: ShortVideoFilter) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/list', method: 'POST', data: filter })

export const listVideosByUserIds = (filter: ShortVideoFilter & { userId: Id }) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/list/userIds', method: 'POST', data: filter })

export const listVideoClasses = () =>
  request<ApiRows<{ id: Id; className: string }>>({ url: '/live/video/getClass', method: 'POST', data: {} })

export const listVideoTopics = () => request<ApiResponse<{ id: Id; topicName: string }[]>>({ url: '/live/video/getTopic' })

export const getMyFanFollowCounts = () => request<ApiResponse<{ fanNum: number; followNum: number }>>({ url: '/live/video/videoInfo' })

/** Likes and favourites count once, however often they are sent. `signal` cancels the request when the user taps again. */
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
  /** 0 for a comment on the video, otherwise the comment under which it is listed. */
  parentId: Id
  /** All replies. Only set on comments on the video. */
  children?: VideoComment[]
  /** The person to whom a reply is addressed. */
  replyUserName?: string
}

export interface VideoCommentFilter extends Paging {
  /** The video's id. */
  id: Id
  /** A comment to put first. If it has been deleted, the reply's `msg` says so. */
  commentId?: Id
  hasMore?: boolean
}

export interface VideoCommentInput {
  videoId: Id
  content: string
  /** Only for replies: the comment replied to, the top-level comment above it (0 if there is none), and the person replied to. */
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

/** The fields that the author fills in. */
export type ShortVideoForm = Pick<ShortVideo, 'title' | 'description' | 'videoUrl' | 'posterUrl' | 'watchPermi'> &
  Partial<
    Pick<
      ShortVideo,
      'prodId' | 'videoClassId' | 'videoTopicId' | 'commentPermi' | 'lat' | 'lng' | 'address' | 'isTiming' | 'timing' | 'pickUser'
    >
  >

/** `videoUrl` is the URL of an uploaded video, or a path on the device if the file is uploaded afterwards. */
export const publishShortVideo = (video: ShortVideoForm) =>
  request<ApiResponse<{ id: Id; videoUrl: string }>>({ url: '/live/video', method: 'POST', data: video })

/** Uploads the file of a video that is already published. `videoUrl` is the one that `publishShortVideo` returned. */
export const uploadShortVideoFile = (video: { id: Id; videoUrl: string }, file: Blob): Promise<UploadReply> =>
  sendFile(file, { url: appSettings.shortVideoUploadUrl + path`/${video.id}`, formData: { url: video.videoUrl } })

/** Always sends the whole form, not only the changes. */
export const updateShortVideo = (video: ShortVideoForm & { id: Id }) =>
  request<ApiResponse>({ url: '/live/video', method: 'PUT', data: video })

export const deleteShortVideo = (videoId: Id) => request<ApiResponse>({ url: path`/live/video/${videoId}`, method: 'DELETE' })

/** A video that the review has refused, for another attempt. */
export const getShortVideoDraft = () => request<ApiResponse<ShortVideo | null>>({ url: '/live/video/isDraft' })
