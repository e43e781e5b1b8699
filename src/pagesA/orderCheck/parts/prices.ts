/** The address and the coupon of a checkout, and the resulting prices. */
import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Coupon } from '@/api/coupons'
import { submitOrder, type BuyRequest, type OrderReceiverInfo } from '@/api/orders'
import { addressRegionText, type ParsedAddress } from '@/components/address/region'
import type { ShopGroup } from '@/components/orders/checkout/shopGroups'
import { latestOnly } from '@/core/latest'
import { addDecimal, multiplyDecimal } from '@/core/money'
import { dataOf, isSameId } from '@/core/request'
import { toast } from '@/kit/feedback'
import type { PlacedOrders } from './placedOrders'

/** An order keeps a copy of its address, so an edited address counts as a different one. */
const receiverOf = (address?: ParsedAddress) =>
  address && [address.id, address.consignee, address.phone, addressRegionText(address.address), address.info].join('\n')

const DEBOUNCE_MS = 500

export function usePrices(productList: ShopGroup[], orders: PlacedOrders) {
  const entries = computed(() => productList.flatMap(({ list }) => list))

  const address = shallowRef<ParsedAddress>()
  const coupon = shallowRef<Coupon>()
  const usableCoupons = shallowRef<Coupon[]>([])
  const actualPay = ref<number | string>(0)
  const discount = ref<number | string>(0)
  /** The total has been loaded at least once. */
  const hasTotal = ref(false)
  /** The loaded prices match what the page shows. */
  const isPriceBack = ref(false)
  const isPricing = ref(false)

  const goodsTotal = computed(() =>
    entries.value.reduce((sum, { sku, basketCount }) => addDecimal(sum, multiplyDecimal(sku?.price ?? 0, basketCount)), 0),
  )

  const startRequest = latestOnly()
  let timer: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => {
    clearTimeout(timer)
    startRequest()
  })

  const requestQuote = (body: Omit<BuyRequest, 'receiverInfo'>, receiverInfo: OrderReceiverInfo) =>
    dataOf(submitOrder({ receiverInfo, ...body }))

  /** The goods total of the latest prices. */
  let pricedTotal = 0
  /** With more goods, the coupon could be used again, but the buyer has to choose it again. */
  function dropUnreachedCoupon() {
    coupon.value = undefined
    toast('未达到优惠券使用门槛，已取消使用')
  }

  /** Loads the delivery fee of each shop, and then the total. Resolves with false without a usable reply. */
  async function requestPrices(isLatest: () => boolean, receiver: OrderReceiverInfo): Promise<boolean> {
    if (!(await orders.cancelEarlierOrders()) || !isLatest()) return false
    for (const group of productList) {
      const buyList = group.list.map(({ skuId, basketCount }) => ({ skuId, num: basketCount, liveId: '' }))
      const quote = await requestQuote({ buyList, couponId: '', submit: 0 }, receiver)
      if (!isLatest() || !quote) return false
      group.fee = quote.freight ?? 0
    }

    if (coupon.value && Number(coupon.value.fullUsable) > goodsTotal.value) dropUnreachedCoupon()
    const buyList = entries.value.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
    const quote = await requestQuote({ buyList, couponId: coupon.value?.id ?? '', submit: 0 }, receiver)
    if (!isLatest() || !quote) return false
    usableCoupons.value = quote.usableCoupon ?? []
    actualPay.value = quote.actualPay
    discount.value = quote.discount ?? 0
    hasTotal.value = true
    // A coupon reserved by another order gives no discount, and the server would refuse an order with it.
    const isOffered = usableCoupons.value.some(({ id }) => isSameId(id, coupon.value?.id))
    if (!isOffered && !Number(discount.value)) {
      // The total may still suffice, but not the goods for which the coupon is valid.
      if (coupon.value && goodsTotal.value < pricedTotal) dropUnreachedCoupon()
      coupon.value = undefined
    }
    pricedTotal = goodsTotal.value
    return true
  }

  async function loadPrices() {
    // The price of an order is final. Its goods and its coupon are reserved, so they can't be priced again.
    if (!address.value || !entries.value.length || orders.orderNumber.value) return
    const isLatest = startRequest()
    isPriceBack.value = false
    isPricing.value = true
    const isPriced = await requestPrices(isLatest, { confirm_id: address.value.id })
    if (!isLatest()) return
    isPricing.value = false
    isPriceBack.value = isPriced
  }

  /** Called when the page no longer matches the prices or the order. */
  function invalidatePrice() {
    clearTimeout(timer)
    startRequest()
    isPricing.value = false
    isPriceBack.value = false
    orders.markOutdated()
  }

  /** Loads the price only once for several quick changes. */
  function schedulePricing() {
    invalidatePrice()
    isPricing.value = !!address.value
    timer = setTimeout(loadPrices, DEBOUNCE_MS)
  }

  function chooseAddress(chosen: ParsedAddress | undefined) {
    if (receiverOf(chosen) !== receiverOf(address.value)) invalidatePrice()
    address.value = chosen
    return loadPrices()
  }

  /** Choosing the same coupon again removes it. */
  function chooseCoupon(chosen: Coupon) {
    invalidatePrice()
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
    schedulePricing,
    chooseAddress,
    chooseCoupon,
  }
}
