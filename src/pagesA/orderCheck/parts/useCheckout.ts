/** Prices what is to be bought, and turns it into one order. */
import { computed, onBeforeUnmount, reactive, ref, shallowRef, watch } from 'vue'
import { toast } from '@/kit/feedback'
import type { Coupon } from '@/api/coupons'
import { submitOrder, type BuyRequest, type OrderReceiverInfo } from '@/api/orders'
import { regionNames, type ReadAddress } from '@/components/address/region'
import { groupByShop } from '@/components/orders/checkout/shopGroups'
import { findLostOrders, takeBackOrders, type LostCheckout } from '@/components/orders/earlierOrder'
import { useBusy } from '@/core/busy'
import { addDecimal, multiplyDecimal } from '@/core/money'
import { readOrderDraft, removeOrderDraft, saveOrderDraft, type CreatOrderItem } from '@/core/orderDraft'
import { dataOf, isOk, isRefusal, isSameId } from '@/core/request'

/** Where an order goes: it keeps that as it was, whatever happens to the address later. */
const receiverOf = (address?: ReadAddress) =>
  address && [address.id, address.consignee, address.phone, regionNames(address.address), address.info].join('\n')

const QUIET_AFTER_CHANGE = 500

/**
 * `lookAgain` is called when the server has refused the order: what is shown is not true any more, such as a coupon
 * that another order has taken, or an address that is gone. `showPaid` is called when an order turns out to be paid
 * that was to be changed.
 */
export function useCheckout({ lookAgain, showPaid }: { lookAgain: () => void; showPaid: () => void }) {
  const productList = reactive(groupByShop(readOrderDraft()))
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
  /** The order made from what is shown: it is paid, not made again. */
  const orderNumber = ref('')
  /** The order made before a change: it has to go before the next one is priced, for it holds goods and a coupon. */
  let outdatedOrder = ''
  /** The same for an order that may have been made: the reply has not come. */
  let lost: LostCheckout | undefined

  const goodsTotal = computed(() =>
    entries.value.reduce((sum, { sku, basketCount }) => addDecimal(sum, multiplyDecimal(sku?.price ?? 0, basketCount)), 0),
  )

  const ask = (body: Omit<BuyRequest, 'receiverInfo'>, receiverInfo: OrderReceiverInfo) => dataOf(submitOrder({ receiverInfo, ...body }))

  let lastRun = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let isLeft = false
  onBeforeUnmount(() => {
    clearTimeout(timer)
    lastRun += 1
    isLeft = true
  })

  async function leaveOutdatedOrder(): Promise<boolean> {
    const numbers = outdatedOrder ? [outdatedOrder] : await findLostOrders(lost!)
    const outcome = numbers && (await takeBackOrders(numbers))
    if (outcome === 'paid' && !isLeft) showPaid()
    if (outcome !== 'gone') return false
    outdatedOrder = ''
    lost = undefined
    // The goods are on their way to an order again.
    if (!isLeft) saveOrderDraft(entries.value)
    return true
  }

  /** One at a time: a later change waits for the same answer. */
  let leaving: Promise<boolean> | undefined
  /** Whether no earlier order holds the goods any more. */
  async function isAlone(): Promise<boolean> {
    if (!outdatedOrder && !lost) return true
    leaving ??= leaveOutdatedOrder().finally(() => (leaving = undefined))
    return leaving
  }

  /** Asks for each shop's freight, then for the whole. False when the server did not say. */
  async function askPrices(run: number, receiver: OrderReceiverInfo): Promise<boolean> {
    if (!(await isAlone()) || run !== lastRun) return false
    for (const group of productList) {
      const buyList = group.list.map(({ skuId, basketCount }) => ({ skuId, num: basketCount, liveId: '' }))
      const quote = await ask({ buyList, couponId: '', submit: 0 }, receiver)
      if (run !== lastRun || !quote) return false
      group.fee = quote.freight
    }

    if (coupon.value && Number(coupon.value.fullUsable) > goodsTotal.value) coupon.value = undefined
    const buyList = entries.value.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
    const quote = await ask({ buyList, couponId: coupon.value?.id ?? '', submit: 0 }, receiver)
    if (run !== lastRun || !quote) return false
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
    if (!address.value || !entries.value.length || orderNumber.value) return
    lastRun += 1
    const run = lastRun
    isPriceBack.value = false
    isPricing.value = true
    const isPriced = await askPrices(run, { confirm_id: address.value.id })
    if (run !== lastRun) return
    isPricing.value = false
    isPriceBack.value = isPriced
  }

  /** What is shown is not what was priced or ordered any more. */
  function forgetPrice() {
    clearTimeout(timer)
    lastRun += 1
    isPricing.value = false
    isPriceBack.value = false
    outdatedOrder ||= orderNumber.value
    orderNumber.value = ''
  }

  /** Quick changes ask for one price. */
  function priceSoon() {
    forgetPrice()
    isPricing.value = !!address.value
    timer = setTimeout(loadPrices, QUIET_AFTER_CHANGE)
  }

  function changeCount(item: CreatOrderItem, by: 1 | -1) {
    const count = item.basketCount + by
    if (count < 1 || count > (item.sku?.actualStocks ?? Infinity)) return
    item.basketCount = count
    priceSoon()
  }

  // An order that was made does not hear of a later remark.
  watch(
    () => productList.map(({ remark }) => remark).join('\n'),
    () => (orderNumber.value || lost) && priceSoon(),
  )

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

  async function createOrder({ id, consignee, phone, address: region }: ReadAddress) {
    const buyList = productList.flatMap(({ list, remark }) =>
      list.map(({ skuId, basketCount, showcaseId, shortVideoUserId, liveId }) => ({
        skuId,
        num: basketCount,
        showcaseId: showcaseId ?? shortVideoUserId,
        liveId,
        remark: remark.trim() || undefined,
      })),
    )
    const body = {
      buyList,
      couponId: coupon.value?.id ?? '',
      submit: 1 as const,
    }
    const receiver: OrderReceiverInfo = {
      confirm_id: id,
      confirm_person: consignee,
      confirm_phone: phone,
      province_id: '',
      city_id: '',
      area_id: '',
      lon: '',
      lat: '',
      address: JSON.stringify(region),
    }
    const sentAt = Date.now()
    const reply = await submitOrder({ ...body, receiverInfo: receiver }).catch((failure: unknown) => {
      // A failure with a text of its own has been shown.
      if (typeof failure === 'number') toast('创建订单失败')
      if (isRefusal(failure)) lookAgain()
      else lost = { buyList, sentAt }
      return null
    })
    if (!reply) return
    if (!isOk(reply) || !reply.data?.orderNumber) return toast((!isOk(reply) && reply.msg) || '创建订单失败')
    orderNumber.value = reply.data.orderNumber
    lost = undefined
    // A phone may end the app while a pay app is in front: the goods must not be offered, and paid, a second time.
    // Once the page is left, the draft is that of other goods.
    if (!isLeft) removeOrderDraft()
    actualPay.value = reply.data.actualPay ?? actualPay.value
  }

  /** Resolves with true when there is an order to pay. */
  const [submit, isSubmitting] = useBusy(async () => {
    if (!address.value) {
      toast('请选择收货地址')
      return false
    }
    if (!isPriceBack.value) {
      // After a failed quote the tap tries again.
      if (!isPricing.value) await loadPrices()
      return false
    }
    // Something may have been changed while the earlier order was taken back.
    if (!orderNumber.value && (await isAlone()) && isPriceBack.value) await createOrder(address.value)
    return !!orderNumber.value
  })

  return {
    productList,
    address,
    coupon,
    usableCoupons,
    actualPay,
    discount,
    goodsTotal,
    hasTotal,
    isPriceBack,
    isPricing,
    orderNumber,
    isSubmitting,
    loadPrices,
    changeCount,
    chooseAddress,
    chooseCoupon,
    submit,
  }
}
