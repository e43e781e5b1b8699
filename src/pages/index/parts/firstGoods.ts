/** The first goods of the home tab. They are requested before the app has loaded, so this file must import very little. */
import type { ProductCard } from '@/api/goods'
import type { ApiResponse, NestedPage } from '@/core/reply'

export const startsAtHome = () => ['/', '/pages/index/index'].includes(location.pathname)

export const firstPage = [{ categoryId: '' }, 1, 10] as const

/** How many goods fit on the first screen. */
export const FIRST_SCREEN_GOODS = 4

/** Loads the pictures of the first goods before the page is rendered. */
export function fetchFirstPictures({ data }: ApiResponse<NestedPage<ProductCard>>) {
  for (const { pic } of data.data.slice(0, FIRST_SCREEN_GOODS)) new Image().src = pic
}
