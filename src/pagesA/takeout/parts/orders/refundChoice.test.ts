import { expect, test } from 'vitest'
import type { LocalOrder } from '@/api/localOrders'
import { refundSum, decreaseCount, increaseCount, toRefundChoices, toRefundLines } from './refundChoice'

const makeChoices = (...lines: object[]) => toRefundChoices({ orderChildList: lines } as unknown as LocalOrder)
const application = { applyReasonId: 1, applyReason: '商品漏送', supplement: '少了', supplementPic: '' }

test('refunds some of the goods', () => {
  const choices = makeChoices({ id: 1, skuNum: 2, skuPrice: 12.8 }, { id: 2, skuNum: 1, skuPrice: '3.5' })
  expect(refundSum(choices)).toBe(29.1)
  decreaseCount(choices[0]!)
  expect(refundSum(choices)).toBe(16.3)
  expect(toRefundLines(choices, application).map(({ price, goodsNum }) => [price, goodsNum])).toEqual([
    [12.8, 1],
    [3.5, 1],
  ])

  decreaseCount(choices[0]!)
  expect(choices[0]).toMatchObject({ isChosen: false, num: 1 })
  expect(toRefundLines(choices, application)).toHaveLength(1)
  expect([increaseCount(choices[0]!), increaseCount(choices[0]!)]).toEqual([true, false])
  expect(choices[0]).toMatchObject({ isChosen: true, num: 2 })
})

test('refunds what was paid, and no more than is left of it', () => {
  const thirds = (returnedNum: number) => makeChoices({ id: 1, skuNum: 3, skuPrice: 5, paidPrice: '10.00', returnedNum })
  const [one] = thirds(0)
  one!.num = 1
  expect([refundSum([one!]), refundSum(thirds(1)), refundSum(thirds(3))]).toEqual([3.33, 6.67, 0])
  expect(thirds(3)[0]).toMatchObject({ isChosen: false, refundableCount: 0 })
})
