import { rpx } from '@/kit/units'

/** A CSS value that pages hand over with sizes in `rpx`, ready for an inline style. */
export const rpxText = (value: string | number) => String(value).replace(/(-?\d*\.?\d+)rpx\b/g, (_, size) => rpx(Number(size)))
