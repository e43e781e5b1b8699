/** The order that the checkout of a takeout shop makes, and its payment. */
import { onBeforeUnmount, shallowRef, type Ref } from 'vue'
import type { OrderTotals } from '@/api/basket'
import { buyTakeoutOrder, type TakeoutBuyRequest, type TakeoutShop } from '@/api/takeout'
import { updateTakeoutOrderDisease } from '@/api/takeoutMedicine'
import type { Amount } from '@/api/values'
import { placeOrder } from '@/components/localShops/checkout/placeOrder'
import { useBusy } from '@/core/busy'
import { dataOf, type Id } from '@/core/request'
import { nav } from '@/kit/nav'

const ORDER_LIST = '/pagesA/takeout/order/index'
export const PHARMACY = '2'

interface Checkout {
  closeSheet: () => void
  /** The server refuses the order: what the sheet shows may not hold any more. */
  lookAgain: () => unknown
}

export function usePlacedOrder(shopId: Id, shop: Ref<TakeoutShop | undefined>, { closeSheet, lookAgain }: Checkout) {
  /** The order that the sheet has made: another tap goes on with it, and makes no second one. */
  const placed = shallowRef<OrderTotals>()
  const paying = shallowRef<OrderTotals>()
  let hasOrdered = false

  let isLeft = false
  onBeforeUnmount(() => (isLeft = true))

  function leaveForOrderList() {
    paying.value = undefined
    if (isLeft) return
    isLeft = true
    nav.relaunch(ORDER_LIST)
  }

  /** Makes the order, and goes on to its payment; that of a pharmacy may need prescription data first. */
  const [submitCheckout, isSubmitting] = useBusy(async (order: TakeoutBuyRequest, shown: Amount | undefined) => {
    const made = (placed.value ??= await placeOrder(buyTakeoutOrder(order), shown, lookAgain))
    if (!made) return
    hasOrdered = true
    if (String(shop.value?.businessType) === PHARMACY) {
      const goods = await dataOf(updateTakeoutOrderDisease({ orderNumber: made.orderNumber, submit: '0' }))
      if (goods === undefined || isLeft) return
      if (goods?.length) {
        placed.value = undefined
        closeSheet()
        nav.push('/pagesA/takeout/medicine/editPrescriptionInfo', { shopId, orderBuyInfo: JSON.stringify(made) })
        return
      }
    }
    if (!isLeft) paying.value = made
  })

  function closeCheckout() {
    if (isSubmitting.value) return
    closeSheet()
    // An order that was made waits in the list.
    if (placed.value) leaveForOrderList()
  }

  return { placed, paying, hasOrdered: () => hasOrdered, submitCheckout, isSubmitting, closeCheckout, leaveForOrderList }
}
