/** Prices what is to be bought, and turns it into one order. */
import { computed, onBeforeUnmount, reactive, ref, shallowRef } from 'vue'
import { toast } from '@/kit/feedback'
import type { Coupon } from '@/api/coupons'
import { submitOrder, type BuyRequest, type OrderReceiverInfo } from '@/api/orders'
import type { ReadAddress } from '@/app/components/address/region'
import { useBusy } from '@/app/core/busy'
import { addDecimal, multiplyDecimal } from '@/app/core/money'
import { readOrderDraft, type CreatOrderItem } from '@/app/core/orderDraft'
import { isOk, type Id } from '@/app/core/request'

export interface ShopGroup {
  shopId?: Id
  list: CreatOrderItem[]
  /** The shop's freight, once it is known. */
  fee?: number | string
  remark: string
}

function groupByShop(items: CreatOrderItem[]): ShopGroup[] {
  const groups: ShopGroup[] = []
  for (const item of items) {
    const group = groups.find(({ shopId }) => String(shopId) === String(item.shopId))
    if (group) group.list.push(item)
    else groups.push({ shopId: item.shopId, list: [item], remark: '' })
  }
  return groups
}

const QUIET_AFTER_CHANGE = 500

export function useCheckout() {
  const productList = reactive(groupByShop(readOrderDraft()))
  const entries = computed(() => productList.flatMap(({ list }) => list))

  const address = shallowRef<ReadAddress>()
  const coupon = shallowRef<Coupon>()
  const usableCoupons = shallowRef<Coupon[]>([])
  const actualPay = ref<number | string>(0)
  const discount = ref<number | string>(0)
  const hasTotal = ref(false)
  /** The whole quote for what is shown has come back. */
  const isPriceBack = ref(false)
  const isPricing = ref(false)
  /** The order made from what is shown: it is paid, not made again. */
  const orderNumber = ref('')

  const goodsTotal = () =>
    entries.value.reduce((sum, { sku, basketCount }) => addDecimal(sum, multiplyDecimal(sku?.price ?? 0, basketCount)), 0)

  const ask = (body: Omit<BuyRequest, 'receiverInfo'>, receiverInfo: OrderReceiverInfo) =>
    submitOrder({ receiverInfo, ...body }).catch(() => null)

  let lastRun = 0

  /** Asks for each shop's freight, then for the whole. False when the server did not say. */
  async function askPrices(run: number, receiver: OrderReceiverInfo): Promise<boolean> {
    for (const group of productList) {
      const buyList = group.list.map(({ skuId, basketCount }) => ({ skuId, num: basketCount, liveId: '' }))
      const reply = await ask({ buyList, couponId: '', submit: 0 }, receiver)
      if (run !== lastRun || !isOk(reply)) return false
      group.fee = reply!.data.freight
    }
    hasTotal.value ||= productList.some(({ fee }) => fee !== undefined)

    if (coupon.value && Number(coupon.value.fullUsable) > goodsTotal()) coupon.value = undefined
    const buyList = entries.value.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
    const reply = await ask({ buyList, couponId: coupon.value?.id ?? '', submit: 0 }, receiver)
    if (run !== lastRun || !isOk(reply)) return false
    const quote = reply!.data
    usableCoupons.value = quote.usableCoupon ?? []
    actualPay.value = quote.actualPay
    discount.value = quote.discount ?? 0
    return true
  }

  async function loadPrices() {
    if (!address.value) return
    lastRun += 1
    const run = lastRun
    isPriceBack.value = false
    isPricing.value = true
    const isPriced = await askPrices(run, { confirm_id: address.value.id })
    if (run !== lastRun) return
    isPricing.value = false
    isPriceBack.value = isPriced
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => {
    clearTimeout(timer)
    lastRun += 1
  })

  /** What is shown is not what was priced or ordered any more. */
  function forgetPrice() {
    lastRun += 1
    isPriceBack.value = false
    orderNumber.value = ''
  }

  function changeCount(item: CreatOrderItem, by: 1 | -1) {
    const count = item.basketCount + by
    if (count < 1 || count > (item.sku?.actualStocks ?? Infinity)) return
    item.basketCount = count
    forgetPrice()
    isPricing.value = true
    clearTimeout(timer)
    timer = setTimeout(loadPrices, QUIET_AFTER_CHANGE)
  }

  function chooseAddress(chosen: ReadAddress | undefined) {
    if (String(chosen?.id) !== String(address.value?.id)) forgetPrice()
    address.value = chosen
    return loadPrices()
  }

  function chooseCoupon(chosen: Coupon) {
    forgetPrice()
    coupon.value = chosen
    return loadPrices()
  }

  async function createOrder({ id, consignee, phone, address: region }: ReadAddress) {
    const remark = productList.map((group) => group.remark.trim()).filter(Boolean).join('；')
    const body = {
      buyList: entries.value.map(({ skuId, basketCount, showcaseId, shortVideoUserId, liveId }) => ({
        skuId,
        num: basketCount,
        showcaseId: showcaseId ?? shortVideoUserId,
        liveId,
      })),
      couponId: coupon.value?.id ?? '',
      submit: 1 as const,
      ...(remark && { remark }),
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
    const reply = await submitOrder({ ...body, receiverInfo: receiver }).catch((failure: unknown) => {
      // A failure with a text of its own has been shown.
      if (typeof failure === 'number') toast('创建订单失败')
      return null
    })
    if (!reply) return
    if (isOk(reply) && reply.data.orderNumber) orderNumber.value = reply.data.orderNumber
    else toast(reply.msg || '创建订单失败')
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
    if (!orderNumber.value) await createOrder(address.value)
    return !!orderNumber.value
  })

  return {
    productList,
    address,
    coupon,
    usableCoupons,
    actualPay,
    discount,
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
