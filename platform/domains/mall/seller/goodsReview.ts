import type { Platform } from '../../../platform'
import { ON_SALE, type Product } from '../records/goods'

const REVIEW_AFTER = 6_000
const LOOK_AROUND = 120_000

const underReview = new WeakMap<Product, () => void>()

/** The operator looks at goods that are handed in, and refuses those whose name holds "拒绝". */
export function reviewSoon({ schedule }: Platform, product: Product, delay = 0) {
  product.status = 3
  delete product.terms?.reason
  underReview.get(product)?.()
  const cancel = schedule.after(REVIEW_AFTER + delay, () => {
    if (product.status !== 3) return
    const isRefused = product.prodName.includes('拒绝')
    product.status = isRefused ? 2 : ON_SALE
    if (isRefused) product.terms = { ...product.terms, reason: '商品名称不符合平台规范，请修改后重新提交' }
  })
  underReview.set(product, cancel)
}

/** Demo goods that wait for their review get it some time after somebody has seen them. */
export function resumeReview(platform: Platform, product: Product) {
  if (product.status === 3 && !underReview.has(product)) reviewSoon(platform, product, LOOK_AROUND)
}
