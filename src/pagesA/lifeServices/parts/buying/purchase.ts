/** Buying one service at once: how many, where, with which coupon, what it costs, and the order that comes of it. */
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
  const places = useAddressChoice(
    () => getCityRangeAddresses({ shopIds: shopId }),
    'addressChoosePopupUpdateAddress',
    () => isOpen.value && requote(),
  )
  void places.prepare()

  const sku = computed(() => service()?.skuList?.[0])
  const isAtDoor = computed(() => Number(service()?.serviceType) === 2)
  const notes = computed(() => findRemark(globalStore.lifeServices.payNotes, shopId)?.notes)

  const checkout = useServiceCheckout({
    toOrder: (submit) => ({ buyList: [{ skuId: sku.value!.id, num: count.value }], remark: (submit && notes.value) || undefined }),
    isAtDoor: () => isAtDoor.value,
    address: places.chosen,
    count,
  })
  const { coupon, made, requote } = checkout

  const [start, isStarting] = useBusy(async () => {
    if (!sku.value) return
    await places.prepare()
    count.value = 1
    checkout.forget()
    isOpen.value = await requote()
  })

  function close() {
    if (checkout.isSubmitting.value) return
    checkout.forget()
    isOpen.value = false
  }

  function changeCount(by: 1 | -1) {
    if (count.value + by < 1) return toast('最少购买一份')
    count.value += by
    void requote()
  }

  /** Of several pages with an open purchase, the one that has sent the person to the coupons hears of the choice. */
  let asksForCoupon = false
  function openCoupons() {
    asksForCoupon = true
    checkout.openCoupons()
  }
  useBus('changeCoupon', (chosen) => {
    if (!asksForCoupon) return
    coupon.value = chosen
    void requote()
  })
  onPageReturn(() => (asksForCoupon = false))

  const paid = shallowRef<OrderTotals>()
  function finish() {
    paid.value = made.value
    made.value = undefined
    isOpen.value = false
    // It has gone into the order.
    coupon.value = noCoupon()
  }

  return reactive({
    shopId,
    service,
    sku,
    isAtDoor,
    isOpen,
    count,
    notes,
    ...checkout,
    places: reactive(places),
    start,
    isStarting,
    close,
    changeCount,
    openCoupons,
    finish,
    paid,
    closePaid: () => (paid.value = undefined),
  })
}
