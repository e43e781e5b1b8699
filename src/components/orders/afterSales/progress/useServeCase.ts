import { computed, ref, shallowRef, watch } from 'vue'
import { getServeCourierTrace, type LogisticsTrace } from '@/api/afterSales'
import { listProducts, type ProductCard } from '@/api/goods'
import type { MallOrder } from '@/api/orders'
import { useBusy } from '@/core/busy'
import { readJsonText } from '@/core/jsonText'
import { useLoaded, useRetriedLoad } from '@/core/loaded'
import { dataOf, isTaken, type Id } from '@/core/reply'
import { pause } from '@/core/timing'
import { maskWhile, toast } from '@/kit/feedback'
import { onPageReturn, usePage } from '@/kit/page'
import { loadServeRecord } from '../serveRecord'
import type { AfterSalesFlow, Condition } from './flows'

/** The case of a progress page, fresh each time the page shows, with what belongs to it. */
export function useServeCase(flow: AfterSalesFlow, serveId: Id, orderId: Id) {
  const { isTop } = usePage()
  const loaded = useLoaded(() => loadServeRecord(flow.getRecord(serveId)))
  const record = loaded.data
  const is = (condition: Condition | undefined) => !!record.value && !!condition?.(record.value)
  onPageReturn(loaded.load)

  const order = shallowRef<MallOrder>()
  const ordered = useRetriedLoad(async () => {
    // Notices know only the record, which names its line of the order.
    const found = flow.getOrder ? await dataOf(flow.getOrder(orderId || record.value!.orderId)) : null
    if (found) order.value = found
    return found !== undefined
  })

  /** With a card of the case, which opens its order: `orderId` may be that of a line. */
  async function contactSeller() {
    if (flow.getOrder && !order.value) await maskWhile(ordered.load())
    const subject = flow.findShop ? await maskWhile(flow.findShop(record.value!)) : record.value!
    if (subject && isTop.value) flow.contactSeller!(subject, flow.getOrder ? (order.value?.id ?? '') : orderId)
  }

  const replacementTrace = shallowRef<LogisticsTrace>()
  const traced = useRetriedLoad(async () => {
    const { exchangeDeliveryCode: com, exchangeLogisticsNo: num } = record.value!
    if (!is(flow.followsReplacement) || !com || !num) return true
    const trace = await dataOf(getServeCourierTrace({ com, num }), { quiet: true })
    if (trace !== undefined) replacementTrace.value = readJsonText(trace?.body)
    return trace !== undefined
  })

  const productList = shallowRef<ProductCard[]>([])
  async function recommend() {
    const found = await dataOf(listProducts({ keywords: '' }, 1, 10), { quiet: true })
    if (found) productList.value = found.data ?? []
  }

  function loadRest(state: typeof loaded.state.value) {
    if (state === (flow.alwaysRecommends ? 'loading' : 'shown')) void recommend()
    if (state !== 'shown') return
    void ordered.load()
    void traced.load()
  }
  watch(loaded.state, loadRest, { immediate: true })

  /** What is, or was, to be paid back. */
  const amount = computed(() => (flow.refundsOrder ? record.value?.price || order.value?.actualPay : record.value?.price))

  // One guard for both: the case takes one change at a time.
  const [change, isChanging] = useBusy((send: () => Promise<void>) => send())

  const isAskingToWithdraw = ref(false)
  const withdraw = () =>
    change(async () => {
      if (!(await isTaken(flow.withdraw({ id: record.value!.id }), loaded.load))) return
      isAskingToWithdraw.value = false
      if (!flow.leaveWithdrawn) await loaded.load()
      else if (isTop.value) flow.leaveWithdrawn()
    })

  const confirmReceipt = () =>
    change(async () => {
      if (!(await isTaken(flow.confirmReceipt!(record.value!.id), loaded.load))) return
      toast('确认收货成功')
      await pause(2000)
      await loaded.load()
    })

  return {
    loaded,
    record,
    is,
    ordered,
    traced,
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
