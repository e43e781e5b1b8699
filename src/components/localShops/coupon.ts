import type { Coupon } from '@/api/coupons'

/** A coupon of a checkout; without an `id` none is chosen. */
export type ChosenCoupon = Pick<Coupon, 'value'> & Partial<Coupon>

export const noCoupon = (): ChosenCoupon => ({ id: undefined, value: 0 })
