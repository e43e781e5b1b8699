/** What `listProducts` sends. It stands apart because the web page sends it too, before the app is there. */
import type { ProductFilter } from './goods'
import { path } from './values'

export const productListCall = (filter: ProductFilter, pageNum: number, pageSize: number) => ({
  url: path`/product/list/${pageNum}/${pageSize}`,
  method: 'POST',
  data: filter,
})
