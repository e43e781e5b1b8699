import { markRaw, reactive, ref, shallowRef, watch } from 'vue'
import type { OrderTotals } from '@/api/basket'
import {
  buyTakeoutOrders,
  getTakeoutRangeAddresses,
  listTakeoutBasket,
  listTakeoutShopsTimeSlots,
  type TakeoutShopsQuote,
} from '@/api/takeout'
import { joinIds } from '@/api/values'
import { needsPrescription, type CartSelection } from '@/components/localShops/cart/cartSelection'
import { useAddressChoice } from '@/components/localShops/checkout/addressChoice'
import { keepCoupon } from '@/components/localShops/checkout/coupon'
import { useOrderPlacement } from '@/components/localShops/checkout/placeOrder'
import { useBusy } from '@/core/busy'
import { latestOnly } from '@/core/latest'
import { useLoaded } from '@/core/loaded'
import { dataOf, isSameId, needList, type Id } from '@/core/request'
import { globalStore } from '@/core/store'
import { useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { usePage } from '@/kit/page'
import { toPurchase, toShopOrders, type ShopOrder } from './shopOrders'
import { findSlot, isImmediate, TIME_CLEARED, TIME_UNAVAILABLE } from './timeDays'

/** Turns the rows chosen in the cart into one order per shop. `pay` is called with their totals, for a single payment. */
export function useShopsCheckout(selection: CartSelection, pay: (totals: OrderTotals) => void) {
  const { isTop } = usePage()
  const { placeOrder, hasUnconfirmedOrder } = useOrderPlacement()
  const orders = ref<ShopOrder[]>([])
  /** Ids of all the shops, each of which must reach the address. */
  let shopIds: Id = ''
  const addressChoice = useAddressChoice(
    () => getTakeoutRangeAddresses({ shopIds }),
    'carAddressChoosePopupUpdateAddress',
    handleAddressChange,
  )
  const address = addressChoice.chosen
  const totals = shallowRef<Partial<TakeoutShopsQuote>>({ actualPay: 0, discount: 0 })
  /** The sums belong to an earlier choice. */
  const isOutdated = ref(false)
  /** Delivery times by shop, in the order of `orders`. */
  const times = useLoaded(async () => {
    const { longitude, latitude } = address.value ?? {}
    if (!orders.value.length) return []
    return needList(listTakeoutShopsTimeSlots(orders.value.map(({ shop }) => ({ shopId: shop.id, longitude, latitude }))))
  })
  watch(times.data, (days) => {
    const late = orders.value.filter(({ time }, index) => findSlot(days?.[index] ?? [], time)[1] === -1)
    if (!late.length) return
    for (const order of late) order.time = undefined
    toast(TIME_UNAVAILABLE)
    void quoteOrders()
  })

  const toBody = (submit: 0 | 1) => ({ submit, buyInfos: orders.value.map((order) => toPurchase(order, address.value)) })

  const beginQuote = latestOnly()
  /** Requests the prices of all shops. Only the newest reply counts. */
  async function quoteOrders() {
    const isLatest = beginQuote()
    isOutdated.value = true
    void times.load()
    const answer = await dataOf(buyTakeoutOrders(toBody(0)))
    if (!answer || !isLatest()) return
    totals.value = answer
    isOutdated.value = false
    orders.value.forEach((order, index) => {
      order.quote = answer.orders?.[index]
      if (order.quote) order.coupon = keepCoupon(order.coupon, order.quote, hasUnconfirmedOrder())
    })
  }

  /** Prices and delivery times depend on the address. */
  function handleAddressChange() {
    if (orders.value.some(({ time }) => time && !isImmediate(time))) toast(TIME_CLEARED)
    for (const order of orders.value) order.time = undefined
    void quoteOrders()
  }

  const loaded = useLoaded(async () => {
    const { longitude, latitude } = globalStore.takeout.addressInfo
    const found = toShopOrders(await needList(listTakeoutBasket({ longitude, latitude })), selection)
    if (!found.length) return
    shopIds = joinIds(found.map(({ shop }) => shop.id))
    if (!(await addressChoice.prepare())) throw new Error('The addresses could not be loaded')
    // Set only now, because the page offers a retry as long as there are no orders.
    orders.value = found
    handleAddressChange()
  })

  const orderOf = (shopId: Id | undefined) => orders.value.find(({ shop }) => isSameId(shop.id, shopId))
  function changeOrder(shopId: Id | undefined, changes: Partial<ShopOrder>) {
    const order = orderOf(shopId)
    if (!order) return
    Object.assign(order, changes)
    void quoteOrders()
  }
  useBus('carChangeCoupon', ({ shopId, selectCouponInfo: coupon }) => changeOrder(shopId, { coupon }))
  useBus('carPayNotesChange', ({ shopId, notes: remark }) => changeOrder(shopId, { remark }))

  /** The totals of the created orders. Another tap continues with these instead of ordering again. */
  const placedOrders = shallowRef<OrderTotals>()
  const [submit, isSubmitting] = useBusy(async () => {
    if (!address.value) return toast('请填写收货地址')
    placedOrders.value ??= await placeOrder(buyTakeoutOrders(toBody(1)), isOutdated.value ? undefined : totals.value.actualPay, times.load)
    if (!placedOrders.value || !isTop.value) return
    const [order, ...others] = orders.value
    if (others.length || !needsPrescription(order!)) return pay(placedOrders.value)
    nav.push('/pagesA/takeout/medicine/editPrescriptionInfo', { shopId: order!.shop.id, orderBuyInfo: JSON.stringify(placedOrders.value) })
  })

  return reactive({
    loaded: markRaw(loaded),
    orders,
    addressChoice: reactive(addressChoice),
    totals,
    isOutdated,
    times: markRaw(times),
    changeOrder,
    placedOrders,
    submit,
    isSubmitting,
  })
}
