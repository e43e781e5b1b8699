/** Places one order for all goods of a checkout. */
import { onBeforeUnmount, reactive, watch } from 'vue'
import { toast } from '@/kit/feedback'
import { submitOrder } from '@/api/orders'
import type { ParsedAddress } from '@/components/address/region'
import { groupByShop, stockOf } from '@/components/orders/checkout/shopGroups'
import { warnIfPriceRose } from '@/components/pay/warnIfPriceRose'
import { useBusy } from '@/core/busy'
import { readOrderDraft, removeOrderDraft, saveOrderDraft, type CreatOrderItem } from '@/core/orderDraft'
import { isOk, isRefusal } from '@/core/request'
import { usePlacedOrders } from './placedOrders'
import { usePrices } from './prices'

/**
 * `onRefused` is called when the server refuses the order, because the page may be outdated: another order may have used the
 * coupon, or the address may be gone. `onAlreadyPaid` is called if an order that should be replaced is already paid.
 */
export function useCheckout({ onRefused, onAlreadyPaid }: { onRefused: () => void; onAlreadyPaid: () => void }) {
  const productList = reactive(groupByShop(readOrderDraft()))

  /** After this page has closed, the draft may belong to other goods. */
  let isClosed = false
  onBeforeUnmount(() => (isClosed = true))

  const orders = usePlacedOrders({
    onAlreadyPaid: () => isClosed || onAlreadyPaid(),
    // The goods are no longer ordered, so they become a draft again.
    onReleased: () => isClosed || saveOrderDraft(productList.flatMap(({ list }) => list)),
  })
  const { orderNumber } = orders
  const { schedulePricing, ...prices } = usePrices(productList, orders)
  const { address, coupon, actualPay, isPriceBack, isPricing } = prices

  function changeCount(item: CreatOrderItem, by: 1 | -1) {
    const count = item.basketCount + by
    if (count < 1 || (by > 0 && count > stockOf(item))) return
    item.basketCount = count
    schedulePricing()
  }

  // An order that was already placed has to be replaced to get the new remark.
  watch(
    () => productList.map(({ remark }) => remark).join('\n'),
    () => (orderNumber.value || orders.hasUnanswered()) && schedulePricing(),
  )

  async function createOrder({ id, consignee, phone, address: region }: ParsedAddress) {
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
      // Other failures have already shown their own message.
      if (typeof failure === 'number') toast('创建订单失败')
      if (isRefusal(failure)) onRefused()
      else orders.rememberUnanswered({ buyList, receiverInfo, sentAt })
      return null
    })
    if (!reply) return
    if (!isOk(reply) || !reply.data?.orderNumber) return toast((!isOk(reply) && reply.msg) || '创建订单失败')
    orderNumber.value = reply.data.orderNumber
    // A phone may end the app while a payment app is open. The goods must not be offered, and paid, a second time.
    if (!isClosed) removeOrderDraft()
    const newPrice = reply.data.actualPay ?? actualPay.value
    warnIfPriceRose(actualPay.value, newPrice)
    actualPay.value = newPrice
  }

  /** Resolves with true when there is an order to pay. */
  const [submit, isSubmitting] = useBusy(async () => {
    if (!address.value) {
      toast('请选择收货地址')
      return false
    }
    if (!isPriceBack.value) {
      // If the price failed to load, the tap tries again.
      if (!isPricing.value) await prices.loadPrices()
      return false
    }
    // The page may have changed while the earlier order was being cancelled.
    if (!orderNumber.value && (await orders.cancelEarlierOrders()) && isPriceBack.value) await createOrder(address.value)
    return !!orderNumber.value
  })

  return { productList, ...prices, orderNumber, isSubmitting, changeCount, submit }
}
