import { computed, reactive } from 'vue'
import type { MallOrderStatus } from '@/api/orders'
import type { Tab } from '@/components/list/TabRow.vue'
import { usePagedList } from '@/core/pagedList'
import { needList } from '@/core/request'
import { onPageReturn, usePage } from '@/kit/page'
import { readServeRecord } from './afterSales/serveRecord'
import type { OrderChange } from './OrderActions.vue'
import { orderKinds, type KindOfOrder } from './orderKinds'
import { readListedOrder, type OrderKind, type OrderRecord } from './orderRecord'

export interface OrderView {
  kind: OrderKind
  /** Empty for all; `SERVED` shows the after-sales records in place of orders. */
  status: MallOrderStatus | ''
  words?: string
}

export const SERVED = 5
const RECEIVED = 3

interface OrdersOptions {
  isSearch?: boolean
  /** Asks for the orders in place of their kind's usual way. */
  ask?: KindOfOrder['list']
  /** The tab with all of them. */
  allText?: string
}

/** The buyer's orders of one kind at a time, or the after-sales records of that kind. */
export function useOrders(start: Partial<OrderView>, { isSearch = false, ask, allText = '全部状态' }: OrdersOptions = {}) {
  const { scrollTo } = usePage()
  const view = reactive<OrderView>({ kind: 'mall', status: '', ...start })
  /** Words come to the plain list only by its address, and mean the mall's goods there. */
  const wordsFor = ({ kind, words }: OrderView) => (isSearch || kind === 'mall' ? words : undefined)

  /** Goes with the first search for orders of the mall, until the list is loaded anew. */
  let firstSearch = isSearch ? { payWay: 'ali' } : {}

  const orders = usePagedList(
    async (pageNum, pageSize) => {
      const { kind, status } = view
      const paging = { pageNum, pageSize, ...(kind === 'mall' && firstSearch) }
      const asked = (ask ?? orderKinds[kind].list)(paging, status, wordsFor(view))
      return { rows: (await needList(asked, { tells: true })).map((order) => readListedOrder(kind, order)) }
    },
    { id: ({ id }) => id },
  )
  const records = usePagedList(
    async (pageNum, pageSize) => {
      const asked = orderKinds[view.kind].listServed({ pageNum, pageSize }, wordsFor(view))
      return { rows: (await needList(asked, { tells: true })).map(readServeRecord) }
    },
    { id: ({ id }) => id },
  )
  const list = computed(() => (view.status === SERVED ? records : orders))

  const tabs = computed<Tab<OrderView['status']>[]>(() => [
    { text: allText, value: '' },
    { text: '待支付', value: 6 },
    { text: '待发货', value: 1 },
    { text: '待收货', value: 2 },
    { text: '退款/售后', value: SERVED },
    { text: '待评价', value: 8 },
    // Where the buyer comes after a receipt.
    ...(view.status === RECEIVED ? [{ text: '已完成', value: RECEIVED } as const] : []),
  ])

  function show(change: Partial<OrderView>) {
    Object.assign(view, change)
    firstSearch = {}
    scrollTo(0)
    void list.value.restart()
  }

  function apply(change: OrderChange, order: OrderRecord) {
    if (change === 'received' && order.kind !== 'warehouse') return show({ status: RECEIVED })
    // Shown at once: the list may not load again, and nobody is to pay twice.
    if (change === 'paid') order.orderStatus = 1
    if (change === 'cancelled') {
      order.orderStatus = 4
      // A page on its way may know the order as it was.
      if (!orders.loading.value) return
    }
    if (change === 'deleted') return void orders.remove(order)
    void orders.renew()
  }

  // New words may have begun a search of their own.
  onPageReturn(() => {
    if (list.value.loading.value) return
    firstSearch = {}
    void list.value.renew()
  })

  return { view, tabs, orders, records, list, show, apply }
}
