import type { Coupon } from '@/api/coupons'

const scopes: Record<string, string> = {
  0: '可在所有商品支付时使用',
  1: '可在部分店铺商品支付时使用',
  2: '可在部分商品支付时使用',
}

/** Where a coupon can be used; empty for an unknown scope. */
export const couponScopeText = (type: Coupon['type']) => (Object.hasOwn(scopes, type) ? scopes[type]! : '')

/** The period in which a coupon can be used, with its start if `beginTime` is given; empty for a coupon that does not expire. */
export function couponValidity({ beginTime, endTime }: Partial<Pick<Coupon, 'beginTime' | 'endTime'>>): string {
  if (!endTime) return ''
  return beginTime ? `有效期${beginTime}\n至${endTime}` : `有效期至${endTime}`
}

export interface CouponLook {
  isGrey: boolean
  mark?: '已使用' | '已过期'
  canUse: boolean
}

/** How a coupon is displayed; undefined for an unknown state, in which it is hidden. */
export function couponLook({ used, state }: Pick<Coupon, 'used' | 'state'>): CouponLook | undefined {
  if (Number(used)) return { isGrey: true, mark: '已使用', canUse: false }
  if (Number(state) === 1) return { isGrey: true, mark: '已过期', canUse: false }
  if (!Number(state) || Number(state) === 2) return { isGrey: false, canUse: !Number(state) }
  return undefined
}
