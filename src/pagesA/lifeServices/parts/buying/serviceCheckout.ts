/** From what a buyer wishes to its price, and to the order that comes of it. */
import { computed, ref, shallowRef, type Ref } from 'vue'
import type { UserAddress } from '@/api/addresses'
import type { OrderTotals } from '@/api/basket'
import { buyCityOrder } from '@/api/lifeServices'
import type { LocalBuyQuote, LocalBuyRequest } from '@/api/localOrders'
import { keepCoupon, noCoupon, openCoupons, type ChosenCoupon } from '@/components/localShops/checkout/coupon'
import { placeOrder } from '@/components/localShops/checkout/placeOrder'
import { useBusy } from '@/core/busy'
import { latestOnly } from '@/core/latest'
import { dataOf, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'

interface Wishes {
  /** What is bought; the remark too, where it belongs to the request. */
  toOrder: (submit: 0 | 1) => Pick<LocalBuyRequest, 'buyList' | 'remark'>
  isAtDoor: () => boolean
  address: Ref<UserAddress | undefined>
  /** For one of them. */
  count?: Ref<number>
}

export function useServiceCheckout({ toOrder, isAtDoor, address, count = ref(1) }: Wishes) {
  const coupon = shallowRef<ChosenCoupon>(noCoupon())
  const quote = shallowRef<Partial<LocalBuyQuote>>({})
  /** Takes back what has been chosen since the last quote. */
  let undo = () => {}
  const begin = latestOnly()
  /** The quote under way: whether it was given. */
  const quoting = shallowRef<Promise<boolean>>()

  function send(submit: 0 | 1) {
    const place = submit && !isAtDoor() ? undefined : address.value
    return buyCityOrder({ ...toOrder(submit), receiverInfo: { confirm_id: place?.id ?? '' }, submit, couponId: coupon.value.id })
  }

  async function ask(): Promise<boolean> {
    const isLatest = begin()
    const wished = { count: count.value, coupon: coupon.value, address: address.value }
    const answer = await dataOf(send(0))
    // Of several quotes, the newest counts.
    if (!isLatest()) return quoting.value ?? false
    quoting.value = undefined
    if (!answer) {
      undo()
      return false
    }
    quote.value = answer
    coupon.value = wished.coupon = keepCoupon(wished.coupon, answer)
    undo = () => {
      count.value = wished.count
      coupon.value = wished.coupon
      address.value = wished.address
    }
    return true
  }
  const requote = () => (quoting.value = ask())

  /** What was chosen before does not come back, and a quote under way counts no more. */
  function forget() {
    begin()
    quoting.value = undefined
    undo = () => {}
  }

  /** The order, from its creation to the end of its payment. */
  const made = shallowRef<OrderTotals>()

  const [submit, isSubmitting] = useBusy(async () => {
    if (made.value) return
    if (isAtDoor() && !address.value) return toast('请填写收货地址')
    // Nobody pays for what they have not seen the price of.
    if (!(await (quoting.value ?? (quote.value.actualPay !== undefined || requote())))) return
    made.value = await placeOrder(send(1), quote.value.actualPay)
  })

  return {
    coupon,
    quote,
    isQuoting: computed(() => !!quoting.value),
    requote,
    forget,
    openCoupons: (fromCarShopId?: Id) => openCoupons('lifeServices', coupon.value, quote.value, fromCarShopId),
    made,
    submit,
    isSubmitting,
  }
}
