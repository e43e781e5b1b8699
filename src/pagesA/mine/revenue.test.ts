import { expect, test } from 'vitest'
import { formatDate } from '@/core/dates'
import { openPage } from '~test/page'
import { findDaysError, lastDays, type WheelDay } from './parts/revenueDays'

const PAGE = '/pagesA/mine/shopwindow/windowRevenue'
const LIST = '/order/showcase/balance/list/1/16'

test.each<[WheelDay, WheelDay, string | undefined]>([
  [[2024, 2, 31], [2024, 3, 1], '起始日期不合法（如2月31日、13月等）'],
  [[2024, 2, 1], [2024, 4, 31], '截止日期不合法（如2月31日、13月等）'],
  [[2024, 3, 2], [2024, 3, 1], '起始日期不能晚于结束日期'],
  [[2024, 3, 2], [2024, 5, 11], '截止日期不能超过今天'],
  [[2024, 5, 10], [2024, 5, 10], undefined],
])('checks the period from %j to %j', (start, end, message) => {
  expect(findDaysError(start, end, new Date(2024, 4, 10, 8))).toBe(message)
})

test('filters earnings by state and period', async () => {
  const screen = await openPage(PAGE, { as: 'seller' })
  expect(screen.sent.last(LIST)?.body).toEqual({ ...lastDays(7), status: '3' })
  await screen.tap('至今')
  await screen.tap('待收益')
  expect(screen.sent.last(LIST)?.body).toEqual({ startTime: '', endTime: '', status: '1' })
  await screen.see(/商品收益：¥\d/)

  await screen.tap('自定义时间')
  await screen.tap('确认选择')
  const today = formatDate(Date.now()).split('-').map(Number)
  expect(screen.sent.last(LIST)?.body).toEqual({ startTime: today.join('-'), endTime: today.join('-'), status: '1' })
  await screen.see(`${today.join('.')}-${today.join('.')}`)
})

test('lists every earning, even if several share an id or are equal', async () => {
  const rows = ['青瓷杯', '紫砂壶', '紫砂壶'].map((prodName) => ({ id: 7, goodsInfo: JSON.stringify({ prodName }) }))
  const screen = await openPage(PAGE, { as: 'seller', before: ({ reply }) => reply(LIST, { code: 200, rows, total: 2 }) })
  await screen.see('青瓷杯')
  expect(screen.queryAll('h3').map(({ textContent }) => textContent)).toEqual(['青瓷杯', '紫砂壶', '紫砂壶'])
})

test('unescapes the rules only once', async () => {
  const content = '&lt;p&gt;佣金 &amp;lt;10%&lt;/p&gt;'
  const screen = await openPage(PAGE, {
    as: 'seller',
    before: ({ reply }) => reply('/article/protocol/protocolArticle/showcase', { code: 200, data: { content } }),
  })
  await screen.tap('收益规则')
  await screen.see('佣金 <10%')
})
