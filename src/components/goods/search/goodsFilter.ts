import type { ProductFilter } from '@/api/goods'
import type { Id } from '@/core/request'

/** The values of the filter panel, without search text and sort order. */
export interface GoodsFilter {
  lowest: string
  highest: string
  brandId: Id
  categoryId: Id
  /** Only set by the page's address. */
  tag?: string
}

export const noFilter: GoodsFilter = { lowest: '', highest: '', brandId: '', categoryId: '' }

/** The filter that the page's address asks for. */
export const filterFromQuery = ({ categoryId = '' }: Record<string, string | undefined>): GoodsFilter => ({
  ...noFilter,
  categoryId: categoryId === 'undefined' ? '' : categoryId,
})

/** The two prices may be entered in either order. */
export function toProductFilter({ lowest, highest, ...filter }: GoodsFilter, emptyLowestPrice: '0' | '' = '0'): ProductFilter {
  const isReversed = highest !== '' && Number(lowest) > Number(highest)
  const [from, to] = isReversed ? [highest, lowest] : [lowest, highest]
  return { ...filter, priceRange: `${from || emptyLowestPrice},${to}` }
}
