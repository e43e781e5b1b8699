/** The goods to order, which a cart or a specification popup passes to the checkout page. */
import { storage } from '@/kit/storage'
import { draftKeys } from './drafts'
import type { Id } from './reply'

/** One order line. Carts save their basket rows, which have further fields. */
export interface CreatOrderItem {
  basketCount: number
  shopId?: Id
  shopName?: string
  shopLogo?: string
  prodId: Id
  skuId: Id
  sku?: {
    id: Id
    price: number | string
    oriPrice?: number | string
    pic: string
    prodName?: string
    skuName: string
    actualStocks: number
  } | null
  /** Where the buyer found the goods: the shop window, the live room or the author of the short video. */
  showcaseId?: Id
  liveId?: Id
  shortVideoUserId?: Id
}

export const saveOrderDraft = (lines: readonly CreatOrderItem[]) => storage.set(draftKeys.order, lines)
export const readOrderDraft = () => storage.get<CreatOrderItem[]>(draftKeys.order, [])
export const removeOrderDraft = () => storage.remove(draftKeys.order)
