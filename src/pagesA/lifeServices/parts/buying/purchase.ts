/** Buys a single service: count, address, coupon, price, and the resulting order. */
import { computed, reactive, ref, shallowRef } from 'vue'
import type { OrderTotals } from '@/api/basket'
import { getCityRangeAddresses, type CityProductDetail } from '@/api/lifeServices'
import { useAddressChoice } from '@/components/localShops/checkout/addressChoice'
import { noCoupon } from '@/components/localShops/checkout/coupon'
import { findRemark } from '@/components/localShops/checkout/remark'
import { useBusy } from '@/core/busy'
import type { Id } from '@/core/request'
import { globalStore } from '@/core/store'
import { useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'
import { onPageReturn } from '@/kit/page'
import { useServiceCheckout } from './serviceCheckout'

export type Purchase = ReturnType<typeof usePurchase>

export function usePurchase(shopId: Id, service: () => CityProductDetail | undefined) {
  const isOpen = ref(false)
  const count = ref(1)
  const addressChoice = useAddressChoice(
    () => getCityRangeAddresses({ shopIds: shopId }),
    'addressChoosePopupUpdateAddress',
    () => isOpen.value && requote(),
  )
  void addressChoice.prepare()

  const sku = computed(() => service()?.skuList?.[0])
  const isHomeVisit = computed(() => Number(service()?.serviceType) === 2)
  const notes = computed(() => findRemark(globalStore.lifeServices.payNotes, shopId)?.notes)

  const checkout = useServiceCheckout({
    toOrder: (submit) => ({ buyList: [{ skuId: sku.value!.id, num: count.value }], remark: (submit && notes.value) || undefined }),
    isHomeVisit: () => isHomeVisit.value,
    address: addressChoice.chosen,
    count,
  })
  const { coupon, placedOrder, requote } = checkout

  const [start, isStarting] = useBusy(async () => {
    if (!sku.value) return
    await addressChoice.prepare()
    count.value = 1
    checkout.discardQuote()
    isOpen.value = await requote()
  })

  function close() {
    if (checkout.isSubmitting.value) return
    checkout.discardQuote()
    isOpen.value = false
  }

  function changeCount(by: 1 | -1) {
    if (count.value + by < 1) return toast('最少购买一份')
    count.value += by
    void requote()
  }

  /** Several pages may have an open purchase. Only the one that opened the coupon page takes the chosen coupon. */
  let hasOpenedCoupons = false
  function openCoupons() {
    hasOpenedCoupons = true
    checkout.openCoupons()
  }
  useBus('changeCoupon', (chosen) => {
    if (!hasOpenedCoupons) return
    coupon.value = chosen
    void requote()
  })
  onPageReturn(() => (hasOpenedCoupons = false))

  const paidOrder = shallowRef<OrderTotals>()
  function finish() {
    paidOrder.value = placedOrder.value
    placedOrder.value = undefined
    isOpen.value = false
    // The order has used the coupon.
    coupon.value = noCoupon()
  }

  return reactive({
    shopId,
    service,
    sku,
    isHomeVisit,
    isOpen,
    count,
    notes,
    ...checkout,
    addressChoice: reactive(addressChoice),
    start,
    isStarting,
    close,
    changeCount,
    openCoupons,
    finish,
    paidOrder,
    closePaidSheet: () => (paidOrder.value = undefined),
  })
}
