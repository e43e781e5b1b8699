import type { Fact } from '@/components/page/FoldedFacts.vue'
import { formatPrice } from '@/core/format'
import { addDecimal, multiplyDecimal, subtractDecimal } from '@/core/money'
import type { ConsoleLine, ConsoleOrder } from '../orders/consoleOrder'
import { payTypeText } from '../orders/detailFacts'
import type { SellerCase } from './sellerCase'

/**
 * What was paid for the goods. Refunding a whole order also refunds the delivery fee. If the order has several lines, the fee is
 * the part of the refund that exceeds the price of the goods.
 */
function sumsOf(record: SellerCase, order?: ConsoleOrder, line?: ConsoleLine) {
  if (!line) return undefined
  const goods = multiplyDecimal(line.goodsInfo.skuPrice, line.goodsInfo.skuNum)
  const discount = Number(line.couponValue ?? 0)
  const price = subtractDecimal(goods, discount)
  const isAlone = order?.childOrderList.length === 1
  const fee = isAlone ? Number(order.qmOrderAdditional?.transportFee ?? 0) : Math.max(0, subtractDecimal(record.price ?? 0, price))
  return { goods, discount, fee, paid: addDecimal(price, fee) }
}

/** The amounts paid, and the details of the application and its order. */
export function caseFacts(record: SellerCase, order?: ConsoleOrder, line?: ConsoleLine): Fact[][] {
  const sums = sumsOf(record, order, line)
  const yuan = (amount?: number) => (amount === undefined ? undefined : `¥${formatPrice(amount)}`)
  return [
    [
      { label: '商品总价', value: yuan(sums?.goods) },
      ...(sums?.fee ? [{ label: '运费', value: yuan(sums.fee) }] : []),
      { label: '优惠金额', value: sums && `-${yuan(sums.discount)}` },
      { label: '实付款', value: yuan(sums?.paid), isMain: true },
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
