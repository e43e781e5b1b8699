import { computed, ref, shallowRef, watch } from 'vue'
import { getServeCourierTrace, type LogisticsTrace } from '@/api/afterSales'
import { listProducts, type ProductCard } from '@/api/goods'
import type { MallOrder } from '@/api/orders'
import { useBusy } from '@/core/busy'
import { readJsonText } from '@/core/jsonText'
import { useLoaded, useRetriedLoad } from '@/core/loaded'
import { dataOf, succeeds, type Id } from '@/core/reply'
import { pause } from '@/core/timing'
import { maskWhile, toast } from '@/kit/feedback'
import { onPageReturn, usePage } from '@/kit/page'
import { loadServeRecord } from '../serveRecord'
import type { AfterSalesFlow, Condition } from './flows'

/**
 * Loads an after-sales case, its order, the parcel trace and recommended goods. Reloads the case whenever the user returns to the
 * page.
 */
export function useServeCase(flow: AfterSalesFlow, serveId: Id, orderId: Id) {
  const { isTop } = usePage()
  const loaded = useLoaded(() => loadServeRecord(flow.getRecord(serveId)))
  const record = loaded.data
  const matches = (condition: Condition | undefined) => !!record.value && !!condition?.(record.value)
  onPageReturn(loaded.load)

  const order = shallowRef<MallOrder>()
  const loadedOrder = useRetriedLoad(async () => {
    // Notifications open the page without the order's id. The record contains the id of its goods line instead.
    const found = flow.getOrder ? await dataOf(flow.getOrder(orderId || record.value!.orderId)) : null
    if (found) order.value = found
    return found !== undefined
  })

  /** Loads the order first, because the card in the chat links to it, and `orderId` may be the id of a goods line. */
  async function contactSeller() {
    if (flow.getOrder && !order.value) await maskWhile(loadedOrder.load())
    const subject = flow.findShop ? await maskWhile(flow.findShop(record.value!)) : record.value!
    if (subject && isTop.value) flow.contactSeller!(subject, flow.getOrder ? (order.value?.id ?? '') : orderId)
  }

  const replacementTrace = shallowRef<LogisticsTrace>()
  const loadedTrace = useRetriedLoad(async () => {
    const { exchangeDeliveryCode: com, exchangeLogisticsNo: num } = record.value!
    if (!matches(flow.showsReplacementParcel) || !com || !num) return true
    const trace = await dataOf(getServeCourierTrace({ com, num }), { quiet: true })
    if (trace !== undefined) replacementTrace.value = readJsonText(trace?.body)
    return trace !== undefined
  })

  const productList = shallowRef<ProductCard[]>([])
  async function loadRecommendations() {
    const found = await dataOf(listProducts({ keywords: '' }, 1, 10), { quiet: true })
    if (found) productList.value = found.data ?? []
  }

  function loadRest(state: typeof loaded.state.value) {
    if (state === (flow.alwaysRecommends ? 'loading' : 'shown')) void loadRecommendations()
    if (state !== 'shown') return
    void loadedOrder.load()
    void loadedTrace.load()
  }
  watch(loaded.state, loadRest, { immediate: true })

  /** The amount to be refunded, or already refunded. */
  const amount = computed(() => (flow.refundsOrder ? record.value?.price || order.value?.actualPay : record.value?.price))

  // Shared by `withdraw` and `confirmReceipt`, so that only one of them runs at a time.
  const [change, isChanging] = useBusy((send: () => Promise<void>) => send())

  const isAskingToWithdraw = ref(false)
  const withdraw = () =>
    change(async () => {
      if (!(await succeeds(flow.withdraw({ id: record.value!.id }), loaded.load))) return
      isAskingToWithdraw.value = false
      if (!flow.leaveAfterWithdrawal) await loaded.load()
      else if (isTop.value) flow.leaveAfterWithdrawal()
    })

  const confirmReceipt = () =>
    change(async () => {
      if (!(await succeeds(flow.confirmReceipt!(record.value!.id), loaded.load))) return
      toast('确认收货成功')
      await pause(2000)
      await loaded.load()
    })

  return {
    loaded,
    record,
    matches,
    loadedOrder,
    loadedTrace,
    replacementTrace,
    productList,
    amount,
    isChanging,
    isAskingToWithdraw,
    withdraw,
    confirmReceipt,
    contactSeller,
  }
}
