/** The user's points: history, the daily sign-in, and applications to turn points into shares. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { Coupon } from './coupons'
import { path, type Code, type Flag, type Paging } from './values'

export interface PointRecord {
  /** May be empty. */
  img: string
  title: string
  content: string
  createTime: string
  /** 1 gained, 0 spent. */
  numberType: Flag
  /** Without a sign. */
  number: number
}

/** Returns both kinds if `numberType` is absent. */
export const listPointRecords = (filter: Paging & { numberType?: 0 | 1 }) =>
  request<ApiResponse<PointRecord[]>>({ url: '/user/point/info', method: 'POST', data: filter })

/** A day of the current sign-in round. */
export interface SignInDay {
  id: Id
  /** The day's label. */
  remake: string
  isRegister: Flag
}

export const getSignInConfig = () => request<ApiRows<SignInDay>>({ url: '/activity/register/config' })

/** `msg` is "N" if the user has not signed in today. */
export const getSignInState = () => request<ApiResponse>({ url: '/activity/register/isRegister' })

/** `coupon` is missing if the reward is something else. */
export const getSignInRewards = (dayId: Id) =>
  request<ApiResponse<{ coupon?: Coupon | null }[]>>({ url: path`/activity/register/registerReward/${dayId}` })

export const listSignInRecords = () => request<ApiResponse<unknown[]>>({ url: '/activity/register/registerRecord' })

export const signIn = () => request<ApiResponse>({ url: '/activity/register', method: 'POST' })

/** 1 under review, 2 finished, 3 refused. */
export type ShareholdingStatus = 1 | 2 | 3

export interface ShareholdingApplication {
  /** Number of shares. */
  shareholding: number
  createTime: string
  status: Code<ShareholdingStatus>
}

export const listShareholdingApplications = (filter: { status?: ShareholdingStatus }, pageNum: number, pageSize: number) =>
  request<ApiRows<ShareholdingApplication>>({
    url: path`/user/shareholding/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const applyShareholding = (application: { idCard: string; realName: string; phone: string; points: string | number }) =>
  request<ApiResponse>({ url: '/user/shareholding/apply', method: 'POST', data: application })
