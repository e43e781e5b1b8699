/** Creates the order of a takeout shop's checkout, and opens its payment. */
import { onBeforeUnmount, shallowRef, type Ref } from 'vue'
import type { OrderTotals } from '@/api/basket'
import { buyTakeoutOrder, type TakeoutBuyRequest, type TakeoutShop } from '@/api/takeout'
import { updateTakeoutOrderDisease } from '@/api/takeoutMedicine'
import type { Amount } from '@/api/values'
import type { OrderPlacement } from '@/components/localShops/checkout/placeOrder'
import { useBusy } from '@/core/busy'
import { dataOf, type Id } from '@/core/request'
import { nav } from '@/kit/nav'

const ORDER_LIST = '/pagesA/takeout/order/index'
export const PHARMACY = '2'

interface CheckoutCallbacks {
  placeOrder: OrderPlacement['placeOrder']
  closeSheet: () => void
  /** Called when the server refuses the order, because the sheet may be out of date. */
  onRefused: () => unknown
}

export function usePlacedOrder(shopId: Id, shop: Ref<TakeoutShop | undefined>, { placeOrder, closeSheet, onRefused }: CheckoutCallbacks) {
  /** The created order. Another tap continues with it instead of ordering again. */
  const placedOrder = shallowRef<OrderTotals>()
  const orderToPay = shallowRef<OrderTotals>()
  let hasOrdered = false

  let hasLeftPage = false
  onBeforeUnmount(() => (hasLeftPage = true))

  function leaveForOrderList() {
    orderToPay.value = undefined
    if (hasLeftPage) return
    hasLeftPage = true
    nav.relaunch(ORDER_LIST)
  }

  /** Creates the order and opens its payment. A pharmacy's order may need prescription data first. */
  const [submitCheckout, isSubmitting] = useBusy(async (order: TakeoutBuyRequest, shownTotal: Amount | undefined) => {
    const totals = (placedOrder.value ??= await placeOrder(buyTakeoutOrder(order), shownTotal, onRefused))
    if (!totals) return
    hasOrdered = true
    if (String(shop.value?.businessType) === PHARMACY) {
      const goods = await dataOf(updateTakeoutOrderDisease({ orderNumber: totals.orderNumber, submit: '0' }))
      if (goods === undefined || hasLeftPage) return
      if (goods?.length) {
        placedOrder.value = undefined
        closeSheet()
        nav.push('/pagesA/takeout/medicine/editPrescriptionInfo', { shopId, orderBuyInfo: JSON.stringify(totals) })
        return
      }
    }
    if (!hasLeftPage) orderToPay.value = totals
  })

  function closeCheckout() {
    if (isSubmitting.value) return
    closeSheet()
    // A created order can still be paid from the order list.
    if (placedOrder.value) leaveForOrderList()
  }

  return { placedOrder, orderToPay, hasOrdered: () => hasOrdered, submitCheckout, isSubmitting, closeCheckout, leaveForOrderList }
}
