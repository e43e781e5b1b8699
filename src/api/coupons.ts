import { request, type ApiRows, type Id } from '@/core/request'
import { path, type Amount, type Code } from './values'

/** 0 all goods, 1 some shops, 2 some goods. */
export type CouponScope = Code<0 | 1 | 2>

export interface Coupon {
  id: Id
  name: string
  /** The discount in yuan. */
  value: Amount
  /** Minimum order value for using the coupon. */
  fullUsable: Amount
  beginTime: string
  endTime: string
  type: CouponScope
  /** 0 usable, 1 expired, 2 not valid yet. */
  state: Code<0 | 1 | 2>
  /** 0 not used yet. */
  used: Code<number>
  /** Why the coupon can't be used for an order. Only set in a checkout's quote. */
  unavailableReason?: string
}

/** Empty and absent fields are ignored. */
export interface CouponFilter {
  type?: CouponScope | '' | null
  state?: Coupon['state'] | ''
  used?: Coupon['used'] | ''
}

export const listUserCoupons = (filter: CouponFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<Coupon>>({ url: path`/activity/coupon/user/list/${pageNum}/${pageSize}`, method: 'POST', data: filter })

/** The coupons on offer. */
export const listCoupons = (filter: CouponFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<Coupon>>({ url: path`/activity/coupon/list/${pageNum}/${pageSize}`, method: 'POST', data: filter })
