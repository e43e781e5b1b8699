/** What the user's points came from and went to, the daily sign-in, and the shares that points can be turned into. */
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

/** Without a `numberType` both kinds come. */
export const listPointRecords = (filter: Paging & { numberType?: 0 | 1 }) =>
  request<ApiResponse<PointRecord[]>>({ url: '/user/point/info', method: 'POST', data: filter })

/** A day of the present round. */
export interface SignInDay {
  id: Id
  /** What the day is called. */
  remake: string
  isRegister: Flag
}

export const getSignInConfig = () => request<ApiRows<SignInDay>>({ url: '/activity/register/config' })

/** `msg` "N": the user has not signed in today. */
export const getSignInState = () => request<ApiResponse>({ url: '/activity/register/isRegister' })

/** Some rewards are no coupons. */
export const getSignInRewards = (dayId: Id) =>
  request<ApiResponse<{ coupon?: Coupon | null }[]>>({ url: path`/activity/register/registerReward/${dayId}` })

export const listSignInRecords = () => request<ApiResponse<unknown[]>>({ url: '/activity/register/registerRecord' })

export const signIn = () => request<ApiResponse>({ url: '/activity/register', method: 'POST' })

/** 1 under review, 2 finished, 3 refused. */
export type ShareholdingStatus = 1 | 2 | 3

export interface ShareholdingApplication {
  /** How many shares. */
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
