/** The items of a buyer's orders, ready to be sent as cards. */
import { listCityOrders, type ServiceTicket } from '@/api/lifeServicesOrders'
import { listOrders, type MallOrder } from '@/api/orders'
import type { LocalOrder } from '@/api/localOrders'
import { listTakeoutOrders } from '@/api/takeoutOrders'
import { readJsonText } from '@/core/jsonText'
import { mallOrderStatusText } from '@/core/orderText'
import { needReply, type Id } from '@/core/reply'
import type { OrderCardContent } from './chatContent'

export interface OrderLine {
  id: Id
  status: string
  name: string
  skuName: string
  card: OrderCardContent
}

export interface OrderWithLines {
  id: Id
  lines: OrderLine[]
}

export type ShopKind = 'mall' | 'takeout' | 'lifeServices'

interface GoodsInfo {
  prodName: string
  skuName: string
  skuPrice: number | string
  skuPic: string
  skuNum: number
}

const emptyGoods: GoodsInfo = { prodName: '', skuName: '', skuPrice: '', skuPic: '', skuNum: 1 }

/** Mall orders hold the goods as JSON text in `goodsInfo`, other orders in the line itself. */
const readGoods = (line: { goodsInfo?: string } & Partial<GoodsInfo>): GoodsInfo => ({
  ...emptyGoods,
  ...line,
  ...readJsonText<GoodsInfo>(line.goodsInfo),
})

/** `hasOwnTimes`: each line has its own creation time, as in mall orders. */
function toLines(order: MallOrder | LocalOrder, hasOwnTimes: boolean): OrderWithLines {
  const children = order.orderChildList ?? []
  const lines = children.map((line) => {
    const { prodName, skuName, skuPrice, skuPic, skuNum } = readGoods(line)
    const createTime = (hasOwnTimes && 'createTime' in line && line.createTime) || order.createTime || ''
    return {
      id: line.id,
      status: 'orderStatus' in line ? mallOrderStatusText(line.orderStatus) : '',
      name: prodName || skuName,
      skuName,
      card: { orderNumber: order.orderNumber, skuName, skuPrice, skuPic, skuNum, createTime },
    }
  })
  return { id: order.id, lines }
}

const ticketStates: Record<number, string> = { 1: '已预约', 2: '已取消', 3: '未预约', 4: '已完成', 5: '已核销', 6: '已分配' }
const refundStates: Record<number, string> = { 1: '退款中', 2: '退款中', 3: '退款完成', 4: '退款失败' }

/** Status text of a voucher or appointment; empty for unknown values. */
export const osaEntryStatusText = ({ isServe, status, serveStatus }: Pick<ServiceTicket, 'isServe' | 'status' | 'serveStatus'>) =>
  (!Number(isServe) ? ticketStates[Number(status)] : refundStates[Number(serveStatus)]) ?? ''

/** Loads a page of the buyer's orders with a shop, for each kind of shop. */
export const listOrderLines: Record<
  ShopKind,
  (storeId: Id, pageNum: number, pageSize: number) => Promise<{ rows: OrderWithLines[]; total: number }>
> = {
  async mall(storeId, pageNum, pageSize) {
    const { rows, total } = await needReply(listOrders({ pageNum, pageSize }, { storeId }))
    return { rows: (rows ?? []).map((order) => toLines(order, true)), total }
  },
  async takeout(storeId, pageNum, pageSize) {
    const { rows, total } = await needReply(listTakeoutOrders({ pageSize, pageNum, storeId }))
    return { rows: (rows ?? []).map((order) => toLines(order, false)), total }
  },
  async lifeServices(storeId, pageNum, pageSize) {
    const { rows, total } = await needReply(listCityOrders({ pageSize, pageNum, storeId }))
    const toTickets = ({ id, orderNumber, createTime, qmOrderOsa }: (typeof rows)[number]): OrderWithLines => ({
      id,
      lines: qmOrderOsa.map((ticket) => ({
        id: ticket.id,
        status: osaEntryStatusText(ticket),
        name: ticket.prodName,
        skuName: '',
        card: {
          orderNumber,
          skuName: ticket.prodName,
          skuPrice: ticket.prodPrice ?? '',
          skuPic: ticket.prodPic ?? '',
          skuNum: 1,
          createTime: ticket.createTime ?? createTime,
        },
      })),
    })
    return { rows: (rows ?? []).map(toTickets), total }
  },
}
