import type { ProductFilter } from '@/api/goods'
import type { Id } from '@/core/request'

/** What the filter panel holds, beside the words and the order. */
export interface GoodsFilter {
  lowest: string
  highest: string
  brandId: Id
  categoryId: Id
  /** Comes from the address only. */
  tag?: string
}

export const noFilter: GoodsFilter = { lowest: '', highest: '', brandId: '', categoryId: '' }

/** What the address of the page asks for. */
export const startFilter = ({ categoryId = '' }: Record<string, string | undefined>): GoodsFilter => ({
  ...noFilter,
  categoryId: categoryId === 'undefined' ? '' : categoryId,
})

/** Two prices the wrong way round mean the same range. */
export function toRequest({ lowest, highest, ...filter }: GoodsFilter, noLowest: '0' | '' = '0'): ProductFilter {
  const isReversed = highest !== '' && Number(lowest) > Number(highest)
  const [from, to] = isReversed ? [highest, lowest] : [lowest, highest]
  return { ...filter, priceRange: `${from || noLowest},${to}` }
}
