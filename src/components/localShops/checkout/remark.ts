import { isSameId, type Id } from '@/core/request'
import type { ShopRemark } from '@/core/store'

export const MAX_REMARK_LENGTH = 50

/** Adds a tag to the end of a remark. Undefined if the result would be too long. */
export function withTag(notes: string, tag: string): string | undefined {
  const longer = notes ? `${notes},${tag}` : tag
  return longer.length > MAX_REMARK_LENGTH ? undefined : longer
}

export const findRemark = (remarks: readonly ShopRemark[], shopId: Id | undefined) =>
  remarks.find((remark) => isSameId(remark.shopId, shopId))

/** The remarks with that of one shop replaced or added. */
export function withRemark(remarks: readonly ShopRemark[], newRemark: ShopRemark): ShopRemark[] {
  const known = findRemark(remarks, newRemark.shopId)
  return known ? remarks.map((remark) => (remark === known ? newRemark : remark)) : [...remarks, newRemark]
}
