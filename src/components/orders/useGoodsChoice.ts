import type { OrderParcel } from '@/api/orders'
import { joinIds } from '@/api/values'
import { useBusy } from '@/core/busy'
import type { Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { openServeRecord } from './openServeRecord'
import { orderKinds } from './orderKinds'
import type { OrderLine, OrderRecord } from './orderRecord'
import { hasAfterSalesStatus } from './orderStatus'
import { openOrder } from './orderLinks'
import { useAsyncPopup } from './useAsyncPopup'

export interface GoodsPopupContent {
  lines: OrderLine[]
  title: string
  button: string
  multiple?: boolean
}

/** Also true for partly refunded goods that are still to be delivered. */
const hasServeRecord = ({ isServe }: OrderLine) => Number(isServe) === 1

/** After-sales cases and parcels belong to single goods lines. If the page doesn't name one, the buyer is asked to choose. */
export function useGoodsChoice({ isDetail = false } = {}) {
  const goodsPopup = useAsyncPopup<GoodsPopupContent, Id[]>()
  const parcelPopup = useAsyncPopup<OrderParcel[], Id[]>()

  async function applyForService({ kind, id, orderChildList }: OrderRecord, line?: OrderLine) {
    const lines = orderChildList.filter((one) => !hasAfterSalesStatus(one))
    // An application to a cloud warehouse covers only one goods line.
    const content = { lines, title: '请选择申请售后的商品', button: '申请售后', multiple: kind !== 'warehouse' }
    const ids = line ? [line.id] : await goodsPopup.open(content)
    const { applicationPage, linesParameter } = orderKinds[kind]
    if (ids) nav.push(applicationPage, { id, [linesParameter]: joinIds(ids) })
  }

  async function chooseRecord({ kind }: OrderRecord, lines: OrderLine[], title: string, button: string) {
    if (kind === 'warehouse') {
      const ids = await goodsPopup.open({
        lines,
        title: isDetail ? '请选择申请售后详情的商品' : '请选择售后详情的商品',
        button: '售后详情',
      })
      return lines.find(({ id }) => id === ids?.[0])?.serveIds?.at(-1)
    }
    if (lines.length > 1) return (await goodsPopup.open({ lines, title, button }))?.[0]
    const id = lines[0]!.serveIds?.[0]
    if (!id) toast('没有找到售后记录')
    return id
  }

  async function openRecord(order: OrderRecord, lines: OrderLine[], title: string, button: string) {
    // A refund without an application has no record. The order's page shows it instead.
    if (!lines.length) return isDetail ? toast('没有找到售后记录') : openOrder(order)
    const id = await chooseRecord(order, lines, title, button)
    if (id) await openServeRecord({ kind: order.kind, id, orderId: order.id })
  }

  const [showAfterSales] = useBusy((order: OrderRecord, line?: OrderLine) =>
    openRecord(order, line ? [line] : order.orderChildList.filter(hasServeRecord), '选择查看售后的商品', '查询售后'),
  )
  const [showRefund] = useBusy((order: OrderRecord) => {
    const isRefunded = ({ orderStatus }: OrderLine) => order.kind === 'warehouse' || [5, 10].includes(Number(orderStatus))
    const lines = order.orderChildList.filter((line) => hasServeRecord(line) && isRefunded(line))
    return openRecord(order, lines, '选择查看退款的商品', '查询退款')
  })

  async function showParcels(order: OrderRecord, line?: OrderLine) {
    const { kind, id, orderNumber, orderChildList: lines } = order
    const content = { lines, title: '选择查询物流商品', button: '查询物流' }
    const childId = line || lines.length === 1 ? (line ?? lines[0]!).id : (await goodsPopup.open(content))?.[0]
    if (!childId) return
    if (kind === 'dealer') return nav.push('/pagesA/orderLogistics/index', { id: orderNumber, childId, isAgent: true })

    const sent = lines.find((one) => one.id === childId)?.transList ?? []
    const transId = sent.length > 1 ? (await parcelPopup.open(sent))?.[0] : undefined
    if (transId || sent.length < 2) nav.push('/pagesA/orderLogistics/index', { id, childId, transId })
  }

  return { goodsPopup, parcelPopup, applyForService, showAfterSales, showRefund, showParcels }
}
