import { expect, test } from 'vitest'
import { mallOrderStatusText } from './orderText'

test('names order statuses 1 to 6 and gives no text for others', () => {
  expect([1, '4', 6].map(mallOrderStatusText)).toEqual(['待发货', '已取消', '待支付'])
  expect([7, 999, '', null, undefined].map(mallOrderStatusText).join('')).toBe('')
})
