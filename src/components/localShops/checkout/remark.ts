import { isSameId, type Id } from '@/core/request'
import type { ShopRemark } from '@/core/store'

export const LONGEST_REMARK = 50

/** A remark with another tag at its end; undefined when it would be too long. */
export function withTag(notes: string, tag: string): string | undefined {
  const longer = notes ? `${notes},${tag}` : tag
  return longer.length > LONGEST_REMARK ? undefined : longer
}

export const findRemark = (remarks: readonly ShopRemark[], shopId: Id | undefined) =>
  remarks.find((remark) => isSameId(remark.shopId, shopId))

/** The remarks with that of one shop replaced or added. */
export function keepRemark(remarks: readonly ShopRemark[], kept: ShopRemark): ShopRemark[] {
  const known = findRemark(remarks, kept.shopId)
  return known ? remarks.map((remark) => (remark === known ? kept : remark)) : [...remarks, kept]
}
