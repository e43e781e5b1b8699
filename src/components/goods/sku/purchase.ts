/** What the SKU sheet does with the selected SKU. */
import { addBasketItem } from '@/api/basket'
import type { ProductDetail, Sku } from '@/api/goods'
import { listWarehousePickupPersons, submitWarehouseOrder } from '@/api/warehouse'
import { saveOrderDraft } from '@/core/orderDraft'
import { iconCircleOutlined } from '@/core/pictures'
import { dataOf, succeeds, type Id } from '@/core/request'
import { getToken } from '@/core/tokens'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { addToAgency } from '../cart/addToAgency'
import { isDefaultPerson } from '../warehouse/pickupPersons'

/**
 * 1: add or buy, 2: buy, 3: add, 4: add to the warehouse's basket, 5: add or buy at the warehouse, 6: change a basket row, 10:
 * view only.
 */
export type SkuMode = '1' | '2' | '3' | '4' | '5' | '6' | '10'

/** Passed to `openDialog` to open or close the SKU sheet. */
export interface SkuDialog {
  show: boolean
  type?: SkuMode
  isAgent?: boolean
}

export interface Purchase {
  goods: Pick<ProductDetail, 'id' | 'shopId' | 'shopName' | 'shopLogo'>
  sku: Sku
  count: number
}

/** Who led the buyer to the goods. The sale is credited to them. */
export interface SaleOrigin {
  /** The owner of the shop window. */
  showcaseId?: string
  liveId?: string
  /** The author of the short video. */
  shortVideoUserId?: string
}

export const showStockLimit = (stock: number) => toast(`最多购买${stock}件哦`, 2000, iconCircleOutlined)
/** Another specification is selected instead of the one that the buyer wanted. */
export const showSoldOut = () => toast('该规格已售罄，请重新选择')
export const showAdded = () => toast('添加购物车成功', 2000, iconCircleOutlined)

export const toBasketAddition = ({ goods, sku, count }: Purchase) => ({
  skuId: sku.id,
  shopId: goods.shopId,
  prodId: goods.id,
  basketCount: count,
})

/** Adds the SKU to the mall's or the agency's basket. Resolves with true if the server has accepted it. */
export async function addToBasket(purchase: Purchase, origin: SaleOrigin, isAgent: boolean): Promise<boolean> {
  const addition = {
    ...toBasketAddition(purchase),
    showcaseId: origin.showcaseId ?? origin.shortVideoUserId,
    liveId: origin.liveId,
  }
  if (!(await succeeds((isAgent ? addToAgency : addBasketItem)(addition)))) return false
  showAdded()
  return true
}

/** Takes the SKU straight to the checkout. */
export function buyNow({ goods, sku, count }: Purchase, origin: SaleOrigin, addressId: Id) {
  const { id: prodId, shopId, shopName, shopLogo } = goods
  const { showcaseId, liveId, shortVideoUserId } = origin
  const line = { basketCount: count, shopId, shopName, shopLogo, prodId, sku, skuId: sku.id }
  saveOrderDraft([{ ...line, showcaseId, liveId, shortVideoUserId }])
  nav.push('/pagesA/orderCheck/index', { addressId })
}

/** Orders the SKU at the warehouse, to be picked up by the user's default person. */
export async function buyAtWarehouse({ sku, count }: Purchase) {
  const isStillHere = nav.rememberPage()
  const persons = getToken() ? await dataOf(listWarehousePickupPersons()) : undefined
  const person = persons?.find(isDefaultPerson)
  const receiverInfo = person && { pickupId: person.id, confirm_person: person.userName, confirm_phone: person.phone }
  const order = { buyList: [{ skuId: sku.id, num: count }], receiverInfo }
  const ordered = await dataOf(submitWarehouseOrder(order))
  if (!ordered) return
  if (isStillHere()) nav.push('/pagesA/warehouse/payMent', { orderNumber: ordered.orderNumber })
  else toast('订单已提交，请到订单列表付款')
}
