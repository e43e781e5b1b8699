import type { OrderTotals } from '@/api/basket'
import type { BuyQuote } from '@/api/orders'
import { dataOf, type ApiResponse } from '@/core/request'
import { toast } from '@/kit/feedback'

/** The order that a request makes. Without a number there is nothing to pay: the person is told so, and can try again. */
export async function placeOrder(request: Promise<ApiResponse<BuyQuote>>): Promise<OrderTotals | undefined> {
  const order = await dataOf(request)
  if (order?.orderNumber) return order as OrderTotals
  // A failed request has told why.
  if (order !== undefined) toast('操作失败，请稍后重试')
  return undefined
}
