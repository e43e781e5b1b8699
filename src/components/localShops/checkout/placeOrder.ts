import type { OrderTotals } from '@/api/basket'
import type { BuyQuote } from '@/api/orders'
import type { Amount } from '@/api/values'
import { tellIfDearer } from '@/components/pay/dearer'
import { dataOf, type ApiResponse } from '@/core/request'
import { toast } from '@/kit/feedback'

let isLost = false
/** The latest order has no answer yet, or lost it. It may have been made, and hold its coupon until the next one takes its place. */
export const hasLostOrder = () => isLost

/**
 * The order that a request makes. Without a number there is nothing to pay: the person is told so, and can try again.
 * `shown`: the sum that the page shows for it, if any. `lookAgain` hears of a refusal, not of a lost reply: that may have
 * made the order, and emptied the basket.
 */
export async function placeOrder(
  request: Promise<ApiResponse<BuyQuote>>,
  shown: Amount | undefined,
  lookAgain?: () => unknown,
): Promise<OrderTotals | undefined> {
  isLost = true
  const refused = () => {
    isLost = false
    lookAgain?.()
  }
  const order = await dataOf(request, { lookAgain: refused })
  if (order !== undefined) isLost = false
  if (order?.orderNumber) {
    tellIfDearer(shown, order.actualPay)
    return order as OrderTotals
  }
  // A failed request has told why.
  if (order !== undefined) toast('操作失败，请稍后重试')
  return undefined
}
