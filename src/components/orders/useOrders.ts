import { computed, reactive } from 'vue'
import type { MallOrderStatus } from '@/api/orders'
import type { Tab } from '@/components/list/TabRow.vue'
import { usePagedList } from '@/core/pagedList'
import { needList } from '@/core/request'
import { onPageReturn, usePage } from '@/kit/page'
import { readServeRecord } from './afterSales/serveRecord'
import type { OrderChange } from './OrderActions.vue'
import { orderKinds, type OrderKindConfig } from './orderKinds'
import { readListedOrder, type OrderKind, type OrderRecord } from './orderRecord'

export interface OrderView {
  kind: OrderKind
  /** Empty for all orders. `AFTER_SALES_TAB` shows the after-sales records instead. */
  status: MallOrderStatus | ''
  keywords?: string
}

export const AFTER_SALES_TAB = 5
const RECEIVED = 3

interface OrdersOptions {
  isSearch?: boolean
  /** Replaces the usual endpoint for the orders. */
  loadOrders?: OrderKindConfig['list']
  /** The text of the tab with all orders. */
  allText?: string
}

/** Loads the buyer's orders of one kind, or their after-sales records, by status and keywords. */
export function useOrders(start: Partial<OrderView>, { isSearch = false, loadOrders, allText = '全部状态' }: OrdersOptions = {}) {
  const { scrollTo } = usePage()
  const view = reactive<OrderView>({ kind: 'mall', status: '', ...start })
  /** Outside a search, keywords only come from the page's address, and apply to mall orders only. */
  const keywordsFor = ({ kind, keywords }: OrderView) => (isSearch || kind === 'mall' ? keywords : undefined)

  /** Sent with the first search for mall orders, but no longer once the list is reloaded. */
  let firstSearch = isSearch ? { payWay: 'ali' } : {}

  const orders = usePagedList(
    async (pageNum, pageSize) => {
      const { kind, status } = view
      const paging = { pageNum, pageSize, ...(kind === 'mall' && firstSearch) }
      const request = (loadOrders ?? orderKinds[kind].list)(paging, status, keywordsFor(view))
      return { rows: (await needList(request, { showErrors: true })).map((order) => readListedOrder(kind, order)) }
    },
    { id: ({ id }) => id },
  )
  const records = usePagedList(
    async (pageNum, pageSize) => {
      const request = orderKinds[view.kind].listAfterSales({ pageNum, pageSize }, keywordsFor(view))
      return { rows: (await needList(request, { showErrors: true })).map(readServeRecord) }
    },
    { id: ({ id }) => id },
  )
  const list = computed(() => (view.status === AFTER_SALES_TAB ? records : orders))

  const tabs = computed<Tab<OrderView['status']>[]>(() => [
    { text: allText, value: '' },
    { text: '待支付', value: 6 },
    { text: '待发货', value: 1 },
    { text: '待收货', value: 2 },
    { text: '退款/售后', value: AFTER_SALES_TAB },
    { text: '待评价', value: 8 },
    // Shown after the buyer has confirmed a receipt.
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
    // Updated at once: if the reload fails, the buyer must not pay a second time.
    if (change === 'paid') order.orderStatus = 1
    if (change === 'cancelled') {
      order.orderStatus = 4
      // A page that is still loading may contain the old status, so the list reloads.
      if (!orders.loading.value) return
    }
    if (change === 'deleted') return void orders.remove(order)
    void orders.reloadPages()
  }

  // New keywords may have started a search already.
  onPageReturn(() => {
    if (list.value.loading.value) return
    firstSearch = {}
    void list.value.reloadPages()
  })

  return { view, tabs, orders, records, list, show, apply }
}
