/** Quotes a price for the buyer's choices, and creates the order. */
import { computed, ref, shallowRef, type Ref } from 'vue'
import type { UserAddress } from '@/api/addresses'
import type { OrderTotals } from '@/api/basket'
import { buyCityOrder } from '@/api/lifeServices'
import type { LocalBuyQuote, LocalBuyRequest } from '@/api/localOrders'
import { keepCoupon, noCoupon, openCoupons, type ChosenCoupon } from '@/components/localShops/checkout/coupon'
import { useOrderPlacement } from '@/components/localShops/checkout/placeOrder'
import { useBusy } from '@/core/busy'
import { latestOnly } from '@/core/latest'
import { dataOf, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'

interface CheckoutInput {
  /** The goods to buy, and the remark if this request needs it. */
  toOrder: (submit: 0 | 1) => Pick<LocalBuyRequest, 'buyList' | 'remark'>
  isHomeVisit: () => boolean
  address: Ref<UserAddress | undefined>
  /** The count of a single service, which is restored when a quote fails. */
  count?: Ref<number>
}

export function useServiceCheckout({ toOrder, isHomeVisit, address, count = ref(1) }: CheckoutInput) {
  const { placeOrder, hasUnconfirmedOrder } = useOrderPlacement()
  const coupon = shallowRef<ChosenCoupon>(noCoupon())
  const quote = shallowRef<Partial<LocalBuyQuote>>({})
  /** Restores the choices of the last successful quote, except the address: the visit would go to the wrong place. */
  let restoreChoices = () => {}
  const beginQuote = latestOnly()
  /** The quote in progress. Resolves with true if it succeeds. */
  const quoting = shallowRef<Promise<boolean>>()

  function send(submit: 0 | 1) {
    const visitAddress = submit && !isHomeVisit() ? undefined : address.value
    return buyCityOrder({ ...toOrder(submit), receiverInfo: { confirm_id: visitAddress?.id ?? '' }, submit, couponId: coupon.value.id })
  }

  async function requestQuote(): Promise<boolean> {
    const isLatest = beginQuote()
    const choices = { count: count.value, coupon: coupon.value }
    const answer = await dataOf(send(0))
    // Only the newest quote counts.
    if (!isLatest()) return quoting.value ?? false
    quoting.value = undefined
    if (!answer) {
      restoreChoices()
      return false
    }
    quote.value = answer
    coupon.value = choices.coupon = keepCoupon(choices.coupon, answer, hasUnconfirmedOrder())
    restoreChoices = () => {
      count.value = choices.count
      coupon.value = choices.coupon
    }
    return true
  }
  const requote = () => (quoting.value = requestQuote())

  /** Ignores the quote in progress, and forgets the choices that a failed quote would restore. */
  function discardQuote() {
    beginQuote()
    quoting.value = undefined
    restoreChoices = () => {}
  }

  /** The created order, until its payment ends. */
  const placedOrder = shallowRef<OrderTotals>()

  const [submit, isSubmitting] = useBusy(async () => {
    if (placedOrder.value) return
    if (isHomeVisit() && !address.value) return toast('请填写收货地址')
    // Nobody should order before the price is known.
    if (!(await (quoting.value ?? (quote.value.actualPay !== undefined || requote())))) return
    placedOrder.value = await placeOrder(send(1), quote.value.actualPay)
  })

  return {
    coupon,
    quote,
    isQuoting: computed(() => !!quoting.value),
    requote,
    discardQuote,
    openCoupons: (fromCarShopId?: Id) => openCoupons('lifeServices', coupon.value, quote.value, fromCarShopId),
    placedOrder,
    submit,
    isSubmitting,
  }
}
