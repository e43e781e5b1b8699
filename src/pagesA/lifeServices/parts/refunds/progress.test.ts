import { expect, test } from 'vitest'
import type { TicketServeOrder } from '@/api/lifeServicesOrders'
import type { ProgressStep } from '@/components/localShops/refunds/progressStep'
import { afterSaleSteps, refundSteps, refundText } from './progress'

const base = {
  id: 1,
  orderOsaId: 2,
  price: '9',
  serveStatus: 1,
  applyTime: '10:00',
  revieweTime: '10:01',
  businessRevieweTime: '',
} as const
const write = (steps: ProgressStep[]) => steps.map(({ title, note, isPending }) => `${title}|${note}${isPending ? ' …' : ''}`)

test.each([
  [undefined, ['等待平台审核|预计12小时完成', '退款到账|预计1—3个工作日到账 …']],
  ['1', ['等待平台审核|预计12小时完成', '退款到账|预计1—3个工作日到账 …']],
  ['2', ['平台审核通过|10:00', '申请受理完成，等待退款到账|预计1—3个工作日到账 …']],
  ['4', ['平台审核通过|10:00', '退款到账成功|10:00']],
])('shows the steps of a refund at stage %s', (code, steps) => {
  expect(write(refundSteps({ ...base, onlyReturnSchedule: code as never }))).toEqual(['提交申请|10:00', ...steps])
})

const money = '退款到账|预计1-3个工作日到账'
test('shows a refused refund as failed, not as in progress', () => {
  const record = { ...base, serveStatus: 4, onlyReturnSchedule: 3, rejectReason: '券已使用' } as const
  expect([refundText(record), ...write(refundSteps(record))]).toEqual(['退款失败', '提交申请|10:00', '退款失败|券已使用'])
})

test.each<[string | undefined, Partial<TicketServeOrder>, string[]]>([
  [undefined, {}, ['商家审核|预计12小时内完成 …', `${money} …`]],
  ['1', {}, ['商家审核|预计12小时内完成 …', `${money} …`]],
  ['2', {}, ['商家审核|预计12小时内完成', `${money} …`]],
  ['4', { businessRevieweTime: '11:00' }, ['商家审核不通过|11:00']],
  [
    '4',
    { isInterfere: 1, interfereStatus: 0 },
    ['商家审核不通过|预计12小时内完成', '您已申请平台介入|将在24小时内为您跟进处理', `${money} …`],
  ],
  [
    '5',
    { isInterfere: 1, interfereStatus: 1, interfereTime: '12:00' },
    ['商家审核通过|预计12小时内完成', '平台已同意您的申请|12:00', money],
  ],
])('shows the steps of an after-sales case at stage %s with %o', (code, changes, steps) => {
  expect(write(afterSaleSteps({ ...base, ...changes, onlyReturnSchedule: code as never }))).toEqual([
    '提交申请|10:00',
    '平台审核|10:01',
    ...steps,
  ])
})
