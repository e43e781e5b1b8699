/** The goods of an order that the buyer wants refunded, and the amount. */
import type { LocalOrder, LocalOrderChild } from '@/api/localOrders'
import type { TakeoutRefundLine } from '@/api/takeoutOrders'
import { addDecimal, divideDecimal, multiplyDecimal, subtractDecimal } from '@/core/money'

export interface RefundChoice {
  line: LocalOrderChild
  /** The number of pieces not refunded yet. */
  refundableCount: number
  isChosen: boolean
  num: number
}

export const countRefundable = ({ skuNum, returnedNum }: LocalOrderChild) => skuNum - Number(returnedNum ?? 0)

/** Selects everything that can still be refunded. */
export const toRefundChoices = ({ orderChildList }: LocalOrder): RefundChoice[] =>
  orderChildList.map((line) => {
    const refundableCount = countRefundable(line)
    return { line, refundableCount, isChosen: refundableCount > 0, num: refundableCount }
  })

export function decreaseCount(choice: RefundChoice) {
  if (choice.num > 1) choice.num -= 1
  else choice.isChosen = false
}

/** Returns false at the limit. */
export function increaseCount(choice: RefundChoice): boolean {
  choice.isChosen = true
  if (choice.num >= choice.refundableCount) return false
  choice.num += 1
  return true
}

/** The amount paid for `num` pieces of a line, to the cent. Partial refunds add up to the whole amount. */
const paidFor = ({ paidPrice, skuPrice, skuNum }: LocalOrderChild, num: number) =>
  multiplyDecimal(divideDecimal(multiplyDecimal(paidPrice ?? multiplyDecimal(skuPrice, skuNum), num), skuNum), 1, 2)

/** The amount to be refunded. With a coupon, less was paid than the price of the goods. */
export const refundSum = (choices: readonly RefundChoice[]): number =>
  choices
    .filter(({ isChosen }) => isChosen)
    .reduce((sum, { line, refundableCount, num }) => {
      const returned = line.skuNum - refundableCount
      return addDecimal(sum, subtractDecimal(paidFor(line, returned + num), paidFor(line, returned)))
    }, 0)

type Application = Pick<TakeoutRefundLine, 'applyReasonId' | 'applyReason' | 'supplement' | 'supplementPic'>

export const toRefundLines = (choices: readonly RefundChoice[], application: Application): TakeoutRefundLine[] =>
  choices
    .filter(({ isChosen }) => isChosen)
    .map(({ line, num }) => ({
      childOrderId: line.id,
      serveType: 1,
      ...application,
      price: multiplyDecimal(num, line.skuPrice),
      goodsNum: num,
    }))
