import type { OrderTotals } from '@/api/basket'
import type { BuyQuote } from '@/api/orders'
import type { Amount } from '@/api/values'
import { warnIfPriceRose } from '@/components/pay/warnIfPriceRose'
import { dataOf, type ApiResponse } from '@/core/request'
import { toast } from '@/kit/feedback'

/** Places the orders of one checkout. */
export function useOrderPlacement() {
  let isUnconfirmed = false

  return {
    /**
     * True while the latest order has no reply, and after its reply was lost. The order may exist, and hold its coupon until the
     * next one replaces it.
     */
    hasUnconfirmedOrder: () => isUnconfirmed,
    /**
     * Resolves with the order that a request has created. Without an order number there is nothing to pay: the user is told and
     * can try again. `shownTotal` is the total that the page shows, if any. `onRefused` is called after a refusal, but not after a
     * lost reply, which may have created the order and emptied the basket.
     */
    async placeOrder(
      request: Promise<ApiResponse<BuyQuote>>,
      shownTotal: Amount | undefined,
      onRefused?: () => unknown,
    ): Promise<OrderTotals | undefined> {
      isUnconfirmed = true
      const handleRefusal = () => {
        isUnconfirmed = false
        onRefused?.()
      }
      const order = await dataOf(request, { onRefused: handleRefusal })
      if (order !== undefined) isUnconfirmed = false
      if (order?.orderNumber) {
        warnIfPriceRose(shownTotal, order.actualPay)
        return order as OrderTotals
      }
      // A failed request has already shown its reason.
      if (order !== undefined) toast('操作失败，请稍后重试')
      return undefined
    },
  }
}

export type OrderPlacement = ReturnType<typeof useOrderPlacement>
