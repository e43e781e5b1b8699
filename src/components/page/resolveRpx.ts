import { rpx } from '@/kit/units'

/** Converts the `rpx` sizes in a CSS value, for use in an inline style. */
export const resolveRpx = (value: string | number) => String(value).replace(/(-?\d*\.?\d+)rpx\b/g, (_, size) => rpx(Number(size)))
