/** The goods on their way to the checkout page: a specification popup or a cart leaves them, the checkout takes them. */
import { storage } from '@/kit/storage'
import { draftKeys } from './drafts'
import type { Id } from './reply'

/** One goods line. Carts leave their basket rows, which hold these fields among others. */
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
  /** How the buyer came to the goods: the shop window, the live room or the author of the short video. */
  showcaseId?: Id
  liveId?: Id
  shortVideoUserId?: Id
}

export const saveOrderDraft = (lines: readonly CreatOrderItem[]) => storage.set(draftKeys.order, lines)
export const readOrderDraft = () => storage.get<CreatOrderItem[]>(draftKeys.order, [])
export const removeOrderDraft = () => storage.remove(draftKeys.order)
