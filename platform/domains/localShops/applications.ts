import type { Platform } from '../../platform'
import type { LocalShop } from './records'

const REVIEW_TAKES = 6000

/** The operator looks at an application a few seconds after it has come in, and refuses a name that holds "拒绝". */
export function reviewSoon<Shop extends LocalShop>({ schedule }: Platform, shop: Shop, onApproved = (_shop: Shop) => {}) {
  Object.assign(shop, { isAuditing: 1, reason: '' })
  schedule.after(REVIEW_TAKES, () => {
    if (shop.isAuditing !== 1) return
    if (shop.businessName.includes('拒绝')) return Object.assign(shop, { isAuditing: 3, reason: '店铺名称与营业执照不一致' })
    shop.isAuditing = 2
    onApproved(shop)
  })
}
