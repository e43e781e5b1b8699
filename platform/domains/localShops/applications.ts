import type { Platform } from '../../platform'
import type { LocalShop } from './records'

const REVIEW_DELAY = 6000

/** Simulates the operator's review, which takes a few seconds and refuses names that contain "拒绝". */
export function scheduleReview<Shop extends LocalShop>({ schedule }: Platform, shop: Shop, onApproved = (_shop: Shop) => {}) {
  Object.assign(shop, { isAuditing: 1, reason: '' })
  schedule.after(REVIEW_DELAY, () => {
    if (shop.isAuditing !== 1) return
    if (shop.businessName.includes('拒绝')) return Object.assign(shop, { isAuditing: 3, reason: '店铺名称与营业执照不一致' })
    shop.isAuditing = 2
    onApproved(shop)
  })
}
