/** Sign-in, registration and account security: password, phone, real name and minor mode. */
import { request, type ApiResponse, type Id } from '@/core/request'
import type { UserInfo } from '@/core/store'

export interface LoginToken {
  access_token: string
}

export interface PasswordLogin {
  userName: string
  password: string
  phoneNumber: string
  uuid: string
}

export const passwordLogin = (login: PasswordLogin) =>
  request<ApiResponse<LoginToken>>({
    url: '/user/login',
    method: 'POST',
    data: login,
    headers: { isToken: false },
  })

/** Replies with an `openId` instead of a token if no phone number is bound yet; see `bindWechatPhone`. */
export const wechatLogin = (signIn: { token: string; openid: string }) =>
  request<ApiResponse<Partial<LoginToken> & { openId?: string }>>({
    url: '/user/wxLogin',
    method: 'POST',
    data: signIn,
  })

export const smsCodeLogin = (login: { phonenumber: string; code: string }) =>
  request<ApiResponse<LoginToken>>({
    url: '/user/phoneLogin',
    method: 'POST',
    data: login,
    headers: { isToken: false },
  })

export const bindWechatPhone = (binding: { phone: string; openId: string; code: string }) =>
  request<ApiResponse<LoginToken>>({ url: '/user/wxBinding', method: 'POST', data: binding })

/** Switches to another account that has signed in on this device before. */
export const switchUser = (account: { userId: Id }) =>
  request<ApiResponse<LoginToken>>({ url: '/user/switchUser', method: 'POST', data: account })

export const sendSmsCode = (receiver: { phone: string }) => request<ApiResponse>({ url: '/user/getCode', data: receiver })

/** Replies with the id of the user who has this phone number. */
export const checkSmsCode = (entry: { phone: string; code: string }) =>
  request<ApiResponse<Id>>({ url: '/user/chekCode', method: 'POST', data: entry })

export interface Registration {
  userName: string
  passWord: string
  phone: string
}

/** Checks the entries before the SMS code is sent. */
export const checkRegistration = (registration: Registration) =>
  request<ApiResponse>({ url: '/user/check', method: 'POST', data: registration })

export const registerUser = (registration: Registration & { code: string; inviterId: string }) =>
  request<ApiResponse>({ url: '/user/register', method: 'POST', data: registration })

/** `code` is the one that `checkSmsCode` has checked, `userId` its reply. */
export const updatePassword = (change: { phone: string; code: string; userId: Id; password: string }) =>
  request<ApiResponse>({ url: '/user/updateUser', method: 'PUT', data: change })

export const sendBindPhoneCode = (receiver: { phone: string }) =>
  request<ApiResponse>({ url: '/user/phone/bind/code', method: 'POST', data: receiver })

export const bindPhone = (binding: { phone: string; code: string }) =>
  request<ApiResponse>({ url: '/user/phone/bind', method: 'POST', data: binding })

export const sendChangePhoneCode = (receiver: { phone: string }) =>
  request<ApiResponse>({ url: '/user/phone/change/code', method: 'POST', data: receiver })

/** `pwd` is the login password. */
export const changePhone = (change: { phone: string; code: string; pwd: string }) =>
  request<ApiResponse>({ url: '/user/phone/change', method: 'POST', data: change })

/** Identifies another user, by id or phone number. */
export type UserKey = { id: Id } | { phone: string }

export const searchUser = (wanted: UserKey) => request<ApiResponse<UserInfo | null>>({ url: '/user/search', method: 'POST', data: wanted })

/** The code goes to the user's own phone. */
export const sendPointsSmsCode = () => request<ApiResponse>({ url: '/user/point/send/code', method: 'POST' })

export const sendPoints = (gift: UserKey & { num: number | string; code: string }) =>
  request<ApiResponse>({ url: '/user/point/send', method: 'POST', data: gift })

/**
 * The personal centre sends the identity card's photos as `idCard1` and `idCard2`, the used-car pages send them as `idCard` and
 * `idCard1`.
 */
export interface RealNameAuth {
  trueName: string
  /** The identity card's number. */
  card: string
  phoneNumber: string
  idCard?: string
  idCard1: string
  idCard2?: string
}

export const submitRealNameAuth = (person: RealNameAuth) => request<ApiResponse>({ url: '/user/real', method: 'POST', data: person })

/** Minor mode is switched off with its password or with an SMS code. */
export type MinorModeSwitch =
  { status: 1; phone: string; password: string; age: number | string } | { status: 0; password: string } | { status: 0; sms: string }

export const setMinorMode = (change: MinorModeSwitch) => request<ApiResponse>({ url: '/live/teen/set', method: 'POST', data: change })

/** Replies with the parent's phone number. */
export const getMinorModeInfo = () => request<ApiResponse<{ phone: string }>>({ url: '/live/teen' })

/** The code goes to the parent's phone. */
export const sendMinorModeCloseCode = () => request<ApiResponse>({ url: '/live/teen/close/sms', method: 'POST', data: {} })
