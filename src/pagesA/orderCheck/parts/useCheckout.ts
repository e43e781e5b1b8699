/** Turns what is to be bought into one order. */
import { onBeforeUnmount, reactive, watch } from 'vue'
import { toast } from '@/kit/feedback'
import { submitOrder } from '@/api/orders'
import type { ReadAddress } from '@/components/address/region'
import { groupByShop, stockOf } from '@/components/orders/checkout/shopGroups'
import { tellIfDearer } from '@/components/pay/dearer'
import { useBusy } from '@/core/busy'
import { readOrderDraft, removeOrderDraft, saveOrderDraft, type CreatOrderItem } from '@/core/orderDraft'
import { isOk, isRefusal } from '@/core/request'
import { useMadeOrders } from './madeOrders'
import { usePrices } from './prices'

/**
 * `lookAgain` is called when the server has refused the order: what is shown is not true any more, such as a coupon
 * that another order has taken, or an address that is gone. `showPaid` is called when an order turns out to be paid
 * that was to be changed.
 */
export function useCheckout({ lookAgain, showPaid }: { lookAgain: () => void; showPaid: () => void }) {
  const productList = reactive(groupByShop(readOrderDraft()))

  /** The draft is that of other goods then. */
  let isLeft = false
  onBeforeUnmount(() => (isLeft = true))

  const orders = useMadeOrders({
    showPaid: () => isLeft || showPaid(),
    // The goods are on their way to an order again.
    free: () => isLeft || saveOrderDraft(productList.flatMap(({ list }) => list)),
  })
  const { orderNumber } = orders
  const { priceSoon, ...prices } = usePrices(productList, orders)
  const { address, coupon, actualPay, isPriceBack, isPricing } = prices

  function changeCount(item: CreatOrderItem, by: 1 | -1) {
    const count = item.basketCount + by
    if (count < 1 || (by > 0 && count > stockOf(item))) return
    item.basketCount = count
    priceSoon()
  }

  // An order that was made does not hear of a later remark.
  watch(
    () => productList.map(({ remark }) => remark).join('\n'),
    () => (orderNumber.value || orders.isLost()) && priceSoon(),
  )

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
    const receiverInfo = {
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
    const reply = await submitOrder({ buyList, couponId: coupon.value?.id ?? '', submit: 1, receiverInfo }).catch((failure: unknown) => {
      // A failure with a text of its own has been shown.
      if (typeof failure === 'number') toast('创建订单失败')
      if (isRefusal(failure)) lookAgain()
      else orders.lose({ buyList, receiverInfo, sentAt })
      return null
    })
    if (!reply) return
    if (!isOk(reply) || !reply.data?.orderNumber) return toast((!isOk(reply) && reply.msg) || '创建订单失败')
    orderNumber.value = reply.data.orderNumber
    // A phone may end the app while a pay app is in front: the goods must not be offered, and paid, a second time.
    if (!isLeft) removeOrderDraft()
    const due = reply.data.actualPay ?? actualPay.value
    tellIfDearer(actualPay.value, due)
    actualPay.value = due
  }

  /** Resolves with true when there is an order to pay. */
  const [submit, isSubmitting] = useBusy(async () => {
    if (!address.value) {
      toast('请选择收货地址')
      return false
    }
    if (!isPriceBack.value) {
      // After a failed quote the tap tries again.
      if (!isPricing.value) await prices.loadPrices()
      return false
    }
    // Something may have been changed while the earlier order was taken back.
    if (!orderNumber.value && (await orders.areGone()) && isPriceBack.value) await createOrder(address.value)
    return !!orderNumber.value
  })

  return { productList, ...prices, orderNumber, isSubmitting, changeCount, submit }
}
