import { expect, test } from 'vitest'
import type { RefundReason } from '@/api/afterSales'
import type { MallOrder } from '@/api/orders'
import { findWarehouseError } from './warehouse'
import { findError, filterByType, readSubject, type ApplicationForm } from './application'

const child = (id: number, skuPrice: number | string, skuNum: number) => ({
  id,
  orderId: 7,
  orderStatus: 2 as const,
  isServe: 0 as const,
  goodsInfo: JSON.stringify({ skuPrice, skuNum }),
})
const order = { id: 7, actualPay: '20.5', orderChildList: [child(5, 10.5, 2), child(6, '0.1', 3), child(8, 3, 1)] } as MallOrder

test.each([
  ['some of the lines, in the given order', ['6', '5'], [6, 5], 21.3],
  ['all lines, in the order of the purchase', ['8', '6', '5'], [5, 6, 8], '20.5'],
  ['as many lines as the order has, one of them from another order', ['5', '6', '9'], [5, 6], 21.3],
  ['only a line from another order', ['9'], [], 0],
])('finds the goods and the refund limit for %s', (_, ids, covered, limit) => {
  const subject = readSubject(order, ids)
  expect([subject.lines.map(({ id }) => id), subject.limit]).toEqual([covered, limit])
})

test('hides entries of another type, except the chosen one', () => {
  const [all, refund, exchange]: RefundReason[] = [
    { id: 1, content: '' },
    { id: 2, content: '', returnType: 1 },
    { id: 3, content: '', returnType: '3' },
  ]
  expect(filterByType([all!, refund!, exchange!], '1')).toEqual([all, refund])
  expect(filterByType([all!, refund!, exchange!], '1', exchange)).toEqual([all, refund, exchange])
})

const reason = { id: 1, content: '破损' }
const filled: ApplicationForm = {
  type: '1', packageStates: [reason], packageState: reason, reason, price: '20.5', isSentByBuyer: true, supplement: '外壳裂了', pictures: ['/1.png'], shipping: {},
} // prettier-ignore

test.each<[Partial<ApplicationForm>, string]>([
  [{}, ''],
  [{ packageState: undefined, reason: undefined }, '请选择货物状态'],
  [{ reason: undefined, price: '' }, '请选择退款原因'],
  ...['', '0', '0.00', '.5', '1.', '-1', '1e1', ' 5'].map((price): [object, string] => [{ price, supplement: '' }, '请输入有效的金额']),
  [{ price: '20.51' }, '填写金额不能高于20.5'],
  [{ isSentByBuyer: false }, ''],
  [{ supplement: '', pictures: [] }, '请补充退款描述'],
  [{ pictures: [] }, '请上传至少1张图片'],
  [{ type: '2', packageState: undefined, isSentByBuyer: false, supplement: '' }, '请选择退货方式'],
  [{ type: '3', price: '' }, ''],
  [{ type: '3', reason: undefined }, '请选择换货原因'],
  [{ type: '3', supplement: '' }, '请补充换货描述'],
])('reports the first problem of a form with %o: "%s"', (changes, message) => {
  expect(findError({ ...filled, ...changes }, '20.5')).toBe(message)
})

test.each([
  [{ reason: undefined, price: '' }, '请选择退款原因'],
  [{ price: '', supplement: '' }, '请填写退款金额'],
  [{ price: '0' }, '请输入有效的金额'],
  [{ price: '20.51' }, '退款金额不能超过20.50'],
  [{ price: '20.5' }, ''],
  [{ type: '1', price: '' }, ''],
  [{ type: '2', price: '', supplement: '' }, '请补充退款描述'],
  [{ pictures: [] }, '请上传至少1张图片'],
])('reports the first problem of a cloud-warehouse form with %o: "%s"', (changes, message) => {
  expect(findWarehouseError({ ...filled, type: '3', ...changes }, '20.50')).toBe(message)
})
