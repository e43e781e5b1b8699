/** Where the goods of a checkout go and with which coupon, and what they cost so. */
import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Coupon } from '@/api/coupons'
import { submitOrder, type BuyRequest, type OrderReceiverInfo } from '@/api/orders'
import { regionNames, type ReadAddress } from '@/components/address/region'
import type { ShopGroup } from '@/components/orders/checkout/shopGroups'
import { latestOnly } from '@/core/latest'
import { addDecimal, multiplyDecimal } from '@/core/money'
import { dataOf, isSameId } from '@/core/request'
import type { MadeOrders } from './madeOrders'

/** Where an order goes: it keeps that as it was, whatever happens to the address later. */
const receiverOf = (address?: ReadAddress) =>
  address && [address.id, address.consignee, address.phone, regionNames(address.address), address.info].join('\n')

const QUIET_AFTER_CHANGE = 500

export function usePrices(productList: ShopGroup[], orders: MadeOrders) {
  const entries = computed(() => productList.flatMap(({ list }) => list))

  const address = shallowRef<ReadAddress>()
  const coupon = shallowRef<Coupon>()
  const usableCoupons = shallowRef<Coupon[]>([])
  const actualPay = ref<number | string>(0)
  const discount = ref<number | string>(0)
  /** There has been a whole quote. */
  const hasTotal = ref(false)
  /** The whole quote for what is shown has come back. */
  const isPriceBack = ref(false)
  const isPricing = ref(false)

  const goodsTotal = computed(() =>
    entries.value.reduce((sum, { sku, basketCount }) => addDecimal(sum, multiplyDecimal(sku?.price ?? 0, basketCount)), 0),
  )

  const begin = latestOnly()
  let timer: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => {
    clearTimeout(timer)
    begin()
  })

  const ask = (body: Omit<BuyRequest, 'receiverInfo'>, receiverInfo: OrderReceiverInfo) => dataOf(submitOrder({ receiverInfo, ...body }))

  /** Asks for each shop's freight, then for the whole. False when the server did not say. */
  async function askPrices(isLatest: () => boolean, receiver: OrderReceiverInfo): Promise<boolean> {
    if (!(await orders.areGone()) || !isLatest()) return false
    for (const group of productList) {
      const buyList = group.list.map(({ skuId, basketCount }) => ({ skuId, num: basketCount, liveId: '' }))
      const quote = await ask({ buyList, couponId: '', submit: 0 }, receiver)
      if (!isLatest() || !quote) return false
      group.fee = quote.freight ?? 0
    }

    if (coupon.value && Number(coupon.value.fullUsable) > goodsTotal.value) coupon.value = undefined
    const buyList = entries.value.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
    const quote = await ask({ buyList, couponId: coupon.value?.id ?? '', submit: 0 }, receiver)
    if (!isLatest() || !quote) return false
    usableCoupons.value = quote.usableCoupon ?? []
    actualPay.value = quote.actualPay
    discount.value = quote.discount ?? 0
    hasTotal.value = true
    // A coupon that another order holds takes nothing off, and would have the order refused.
    const isOffered = usableCoupons.value.some(({ id }) => isSameId(id, coupon.value?.id))
    if (!isOffered && !Number(discount.value)) coupon.value = undefined
    return true
  }

  async function loadPrices() {
    // An order that was made keeps its price: its goods and its coupon are not on offer any more.
    if (!address.value || !entries.value.length || orders.orderNumber.value) return
    const isLatest = begin()
    isPriceBack.value = false
    isPricing.value = true
    const isPriced = await askPrices(isLatest, { confirm_id: address.value.id })
    if (!isLatest()) return
    isPricing.value = false
    isPriceBack.value = isPriced
  }

  /** What is shown is not what was priced or ordered any more. */
  function forgetPrice() {
    clearTimeout(timer)
    begin()
    isPricing.value = false
    isPriceBack.value = false
    orders.outdate()
  }

  /** Quick changes ask for one price. */
  function priceSoon() {
    forgetPrice()
    isPricing.value = !!address.value
    timer = setTimeout(loadPrices, QUIET_AFTER_CHANGE)
  }

  function chooseAddress(chosen: ReadAddress | undefined) {
    if (receiverOf(chosen) !== receiverOf(address.value)) forgetPrice()
    address.value = chosen
    return loadPrices()
  }

  /** The chosen coupon, chosen again, is laid aside. */
  function chooseCoupon(chosen: Coupon) {
    forgetPrice()
    coupon.value = isSameId(chosen.id, coupon.value?.id) ? undefined : chosen
    return loadPrices()
  }

  return {
    address,
    coupon,
    usableCoupons,
    actualPay,
    discount,
    goodsTotal,
    hasTotal,
    isPriceBack,
    isPricing,
    loadPrices,
    priceSoon,
    chooseAddress,
    chooseCoupon,
  }
}
