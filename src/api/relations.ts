/** Following people, and blocking people or their content. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Flag, type Paging } from './values'

export interface RelationRow {
  userId: Id
  avatar: string
  nickName: string
  introduce: string
  /** Whether the signed-in user follows this person. */
  isFollow: Flag
}

export interface BlockRow {
  /** User id of the blocked person. */
  blockId: Id
  userPic: string
  userName: string
  introduce: string
}

/** 1 a comment of a short video, 2 a short video, 3 a live room, 4 a person. */
export type BlockType = 1 | 2 | 3 | 4

export const followUser = (person: { followId: Id }) => request<ApiResponse>({ url: '/live/video/follow', method: 'POST', data: person })

export const unfollowUser = (person: { followId: Id }) =>
  request<ApiResponse>({ url: '/live/video/isFollow', method: 'POST', data: person })

/** `msg` is "0" when the user does not follow the person. */
export const checkFans = (userId: Id) => request<ApiResponse>({ url: path`/user/fans/isFans/${userId}` })

export const joinFans = (userId: Id) => request<ApiResponse>({ url: path`/user/fans/intoFans/${userId}` })

export const quitFans = (userId: Id) => request<ApiResponse>({ url: path`/user/fans/turnFans/${userId}` })

/** The people whom `userId` follows. */
export const listFollows = (filter: Paging & { userId: Id }) =>
  request<ApiResponse<RelationRow[]>>({ url: '/user/fans/getFollowList', method: 'POST', data: filter })

export const listFans = (filter: Paging & { userId: Id }) =>
  request<ApiResponse<RelationRow[]>>({ url: '/user/fans/getFansList', method: 'POST', data: filter })

/** Blocking a person also ends the follows in both directions. */
export const blockUser = (block: { type: BlockType; blockId: Id }) =>
  request<ApiResponse>({ url: '/live/block', method: 'POST', data: block })

/** `id` is the person's user id. */
export const unblockUser = (person: { id: Id }) => request<ApiResponse>({ url: '/live/block/cancel', method: 'POST', data: person })

export const listBlockedUsers = (paging: Paging) => request<ApiRows<BlockRow>>({ url: '/live/block/list', method: 'POST', data: paging })
