import type { Fact } from '@/components/page/FoldedFacts.vue'
import type { ConsoleLine, ConsoleOrder } from '../orders/consoleOrder'
import { payTypeText } from '../orders/detailFacts'
import type { SellerCase } from './serveCase'

/** What was paid for the goods, and how the application came about. */
export function caseFacts(record: SellerCase, order?: ConsoleOrder, line?: ConsoleLine): Fact[][] {
  const paid = line && `¥${line.totalPrice}`
  return [
    [
      { label: '商品总价', value: paid },
      { label: '优惠金额', value: '-¥0.00' },
      { label: '实付款', value: paid, isMain: true },
    ],
    [
      { label: '申请人', value: order?.user?.userName, isDetail: true },
      { label: '服务单号', value: record.serveNumber, isDetail: true },
      { label: '申请时间', value: record.createTime, isDetail: true },
      ...(order?.payType ? [{ label: '支付类型', value: payTypeText(order.payType), isDetail: true }] : []),
      ...(order?.payTime ? [{ label: '支付时间', value: order.payTime, isDetail: true }] : []),
    ],
  ]
}
