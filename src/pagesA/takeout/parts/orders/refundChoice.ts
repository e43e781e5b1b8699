/** Which goods of an order a buyer wants to give back, and what that brings. */
import type { LocalOrder, LocalOrderChild } from '@/api/localOrders'
import type { TakeoutRefundLine } from '@/api/takeoutOrders'
import { addDecimal, divideDecimal, multiplyDecimal, subtractDecimal } from '@/core/money'

export interface RefundChoice {
  line: LocalOrderChild
  /** How many were not refunded before. */
  left: number
  isChosen: boolean
  num: number
}

export const countLeft = ({ skuNum, returnedNum }: LocalOrderChild) => skuNum - Number(returnedNum ?? 0)

/** Everything that can come back is chosen. */
export const toRefundChoices = ({ orderChildList }: LocalOrder): RefundChoice[] =>
  orderChildList.map((line) => {
    const left = countLeft(line)
    return { line, left, isChosen: left > 0, num: left }
  })

export function takeLess(choice: RefundChoice) {
  if (choice.num > 1) choice.num -= 1
  else choice.isChosen = false
}

/** False at the limit. */
export function takeMore(choice: RefundChoice): boolean {
  choice.isChosen = true
  if (choice.num >= choice.left) return false
  choice.num += 1
  return true
}

/** What was paid for so many of a line, to the cent; the parts of a line add up to the whole. */
const paidFor = ({ paidPrice, skuPrice, skuNum }: LocalOrderChild, num: number) =>
  multiplyDecimal(divideDecimal(multiplyDecimal(paidPrice ?? multiplyDecimal(skuPrice, skuNum), num), skuNum), 1, 2)

/** What comes back: a coupon has made the goods cheaper than their price says. */
export const refundSum = (choices: readonly RefundChoice[]): number =>
  choices
    .filter(({ isChosen }) => isChosen)
    .reduce((sum, { line, left, num }) => {
      const returned = line.skuNum - left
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
