/** The goods with which the home tab opens. The web page asks for them before the app is there, so this needs little. */
import type { ProductCard } from '@/api/goods'
import type { ApiResponse, NestedPage } from '@/core/reply'

export const opensHome = () => ['/', '/pages/index/index'].includes(location.pathname)

export const firstPage = [{ categoryId: '' }, 1, 10] as const

/** So many stand on the first screen. */
export const FIRST_GOODS = 4

/** Fetches their pictures before the page stands that shows them. */
export function fetchFirstPictures({ data }: ApiResponse<NestedPage<ProductCard>>) {
  for (const { pic } of data.data.slice(0, FIRST_GOODS)) new Image().src = pic
}
