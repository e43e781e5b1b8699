import type { Platform } from '../../../platform'
import { ON_SALE, type Product } from '../records/goods'

const REVIEW_DELAY = 6_000
const DEMO_DELAY = 120_000

const pendingReviews = new WeakMap<Product, () => void>()

/** Hands goods in for review. The operator refuses them if their name contains "拒绝", and approves all others. */
export function scheduleReview({ schedule }: Platform, product: Product, delay = 0) {
  product.status = 3
  delete product.terms?.reason
  pendingReviews.get(product)?.()
  const cancel = schedule.after(REVIEW_DELAY + delay, () => {
    if (product.status !== 3) return
    const isRefused = product.prodName.includes('拒绝')
    product.status = isRefused ? 2 : ON_SALE
    if (isRefused) product.terms = { ...product.terms, reason: '商品名称不符合平台规范，请修改后重新提交' }
  })
  pendingReviews.set(product, cancel)
}

/** Demo goods that await a review are reviewed some time after the seller has first opened the goods list. */
export function resumeReview(platform: Platform, product: Product) {
  if (product.status === 3 && !pendingReviews.has(product)) scheduleReview(platform, product, DEMO_DELAY)
}
