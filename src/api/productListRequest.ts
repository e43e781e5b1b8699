/** The request of `listProducts`. It has its own file because the web page also sends it, before the app's code has loaded. */
import type { ProductFilter } from './goods'
import { path } from './values'

export const productListRequest = (filter: ProductFilter, pageNum: number, pageSize: number) => ({
  url: path`/product/list/${pageNum}/${pageSize}`,
  method: 'POST',
  data: filter,
})
