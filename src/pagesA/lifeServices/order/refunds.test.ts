import { expect, test, vi } from 'vitest'
import { lifeOrders, type LifeOrder } from '~platform/domains/life/records/orders'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { sleepAndWake } from '~test/device'
import { openPage, type OpenOptions, type Screen } from '~test/page'

const DETAIL = '/pagesA/lifeServices/order/detail'
const REFUND = '/city/order/refund'
const AFTER_SALE = '/city/order/serveOrder'

/** Opens `page` for one ticket of the buyer's first order that matches. */
async function openFor(
  page: string,
  matches: (order: LifeOrder) => unknown,
  { osaIndex = 0, before }: { osaIndex?: number } & Pick<OpenOptions, 'before'> = {},
) {
  const platform = createPlatform()
  const order = platform.db(lifeOrders).find((one) => one.userId === demoUser.buyer && matches(one))!
  const screen = await openPage(`/pagesA/lifeServices/order/${page}?orderId=${order.id}&osaIndex=${osaIndex}`, { platform, before })
  return { screen, order }
}
const hasStates =
  (...states: number[]) =>
  ({ tickets }: LifeOrder) =>
    String(tickets.map(({ status }) => status)) === String(states)
const isRefused = ({ tickets }: LifeOrder) => tickets[0]?.serves[0]?.step === 'refused'
const ticked = (screen: Screen) => screen.queryAll('[role=checkbox]').map((box) => box.getAttribute('aria-checked') === 'true')

test("refunds two of three tickets once, with a reason in the buyer's own words", async () => {
  const { screen, order } = await openFor('detail', hasStates(3, 3, 3))
  await screen.tap(screen.queryAll('li button')[1]!)
  await screen.tap('申请退款')
  // The first checkbox is "全选".
  expect(ticked(screen)).toEqual([false, false, true, false])
  const [all, , second, third] = screen.queryAll('[role=checkbox]')
  await screen.tap(all!)
  await screen.tap(all!)
  await screen.tap('提交')
  await screen.tap(third!)
  await screen.tap('提交')
  await screen.tap('其他原因')
  await screen.type('其他原因', '忘了')
  // In Safari, the Enter that accepts an input-method suggestion has key code 229. It must not submit the form.
  screen.query('[aria-label=其他原因]')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', keyCode: 229, bubbles: true }))
  await screen.tap('计划有变，不需要了')
  await screen.tap('其他原因')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请选择退款服务商品', '请选择退款原因', '请输入退款原因'])

  await screen.type('其他原因', '漏项')
  await screen.tap(second!)
  order.tickets[1]!.status = 5
  await screen.tap('提交')
  await screen.see('已使用，请申请售后')
  order.tickets[1]!.status = 3
  expect(ticked(screen)).toEqual([false, false, true, true])
  const submit = screen.query('footer button')!
  submit.click()
  await screen.tap(submit)
  const ids = order.tickets.slice(1).map(({ id }) => id)
  const body = { orderId: String(order.id), orderOsaIds: ids, applyReasonId: 9, applyReason: '漏项' }
  expect(screen.sent.to(REFUND).map((request) => request.body)).toEqual([body, body])
  expect(screen.toasts().slice(-2)).toEqual(['已预约或已使用的券不能退款，请先取消预约', '申请已提交'])
  expect(screen.route().path).toBe(DETAIL)
  await screen.tap('售后详情')
  await screen.see('等待平台审核')
  // The refund is paid while the phone is asleep.
  order.tickets[1]!.serves[0]!.step = 'paid'
  await sleepAndWake()
  await screen.see('退款到账成功')
  expect(order.tickets.map(({ serves }) => serves.length)).toEqual([0, 1, 1])
})

test('does not offer booked or completed tickets for a refund, and explains what blocks the others', async () => {
  const { screen, order } = await openFor('refund/reason', hasStates(1, 6, 2))
  expect(ticked(screen)).toEqual([false, false, false])
  await screen.see('请先取消预约，再申请退款')
  expect(screen.queryAll('[role=checkbox]').map(({ textContent }) => /\d{12}/.exec(textContent!)?.[0])).toEqual([
    undefined,
    order.tickets[1]!.code,
    order.tickets[2]!.code,
  ])
  await screen.tap('计划有变，不需要了')
  await screen.tap(screen.queryAll('[role=checkbox]')[2]!)
  await screen.tap('提交')
  expect(screen.sent.last(REFUND)!.body).toMatchObject({ applyReasonId: 1, applyReason: '计划有变，不需要了' })
})

test('asks the shop to refund a used ticket, with uploaded pictures', async () => {
  const { screen, order } = await openFor('serve/reason', hasStates(5, 3))
  expect(ticked(screen)).toEqual([true, true])
  await screen.tap('提交')
  await screen.tap('退款原因')
  await screen.tap('其他原因')
  await screen.type('其他原因', '漏项')
  await screen.back()
  await screen.see('退款原因选择（必选）')
  await screen.tap('退款原因')
  await screen.tap('确定')
  await screen.see('其他原因 漏项')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请选择申请售后原因', '请填写详细申请说明'])
  await screen.type('必填,请详细填写申请说明', '少洗了一只')
  await screen.tap('上传凭证（最多6张）')
  await screen.pick(new File(['x'], 'a.png', { type: 'image/png' }))
  await screen.tap('提交')
  expect(screen.sent.last(AFTER_SALE)!.body).toEqual({
    orderId: String(order.id),
    orderOsaIds: [order.tickets[0]!.id],
    applyReasonId: 110,
    applyReason: '其他原因 漏项',
    supplement: '少洗了一只',
    supplementPic: expect.stringMatching(/^(https?:\/)?\//),
  })
})

test('lets the buyer appeal to the platform after a refusal', async () => {
  const { screen } = await openFor('serve/detail', isRefused)
  await screen.see('商家审核不通过')
  expect(screen.text()).not.toContain('退款到账')
  screen.reply(`${AFTER_SALE}/interfere/*`, { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('申请平台介入')
  await screen.tap('平台介入')
  await screen.see('平台客服将尽快为您处理')
  expect(screen.text()).toContain('退款到账')
  expect(screen.query('footer')!.textContent).toBe('联系客服')
  await screen.tap('申请平台介入')
  expect(screen.toasts()).toEqual(['请稍后再试', '已申请平台介入', '您已申请平台介入，请耐心等待平台处理结果'])
})

test('shows a refusal by the shop for a redeemed ticket, and withdraws an open case', async () => {
  const { screen, order } = await openFor('detail', isRefused, {
    before: ({ platform }) =>
      void (platform.db(lifeOrders).find((one) => one.userId === demoUser.buyer && isRefused(one))!.tickets[0]!.status = 5),
  })
  await screen.tap('售后详情')
  await screen.see('退款已关闭：商家审核未通过')
  await screen.back()

  const [serve] = order.tickets[0]!.serves
  serve!.step = 'reviewed'
  await screen.tap('售后详情')
  await screen.tap('撤销申请')
  await screen.back()
  await screen.tap('撤销申请')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['已取消售后'])
  expect([screen.route().path, serve!.step]).toEqual([DETAIL, 'withdrawn'])
})

test('a refund that has been paid in the meantime cannot be withdrawn, and is shown as it is now', async () => {
  const { screen, order } = await openFor('serve/detail', isRefused, {
    before: ({ platform }) =>
      void (platform.db(lifeOrders).find((one) => one.userId === demoUser.buyer && isRefused(one))!.tickets[0]!.serves[0]!.step =
        'reviewed'),
  })
  order.tickets[0]!.serves[0]!.step = 'paid'
  await screen.tap('撤销申请')
  await screen.tap('确定')
  expect(screen.text()).toContain('退款成功')
})

test('the shop can still be reviewed after a used ticket was refunded', async () => {
  const { screen, order } = await openFor('detail', isRefused, {
    before: ({ platform }) => {
      const [ticket] = platform.db(lifeOrders).find((one) => one.userId === demoUser.buyer && isRefused(one))!.tickets
      ticket!.status = 5
      ticket!.serves[0]!.step = 'paid'
    },
  })
  await screen.tap('去评价')
  await screen.tap('服务超赞')
  await screen.tap('提交')
  expect([screen.toasts(), order.isReviewed]).toEqual([['评价成功'], true])
})

test('sends one review of the shop and its services', async () => {
  vi.useFakeTimers()
  const { screen, order } = await openFor(
    'evaluate',
    ({ tickets, isReviewed }) => !isReviewed && tickets.length === 2 && tickets.every(({ status }) => status === 4),
  )
  await screen.tap('服务超赞')
  await screen.back()
  await screen.see('确认要离开吗?')
  await screen.tap('继续评价')
  await screen.tap('效率很高')
  await screen.tap('提交')
  await screen.tap('提交')
  expect(screen.sent.to('/city/product/comm/add').map(({ body }) => body)).toEqual([
    {
      business: { isAnonymous: 0, orderItemId: order.id, pics: '', content: '服务超赞,效率很高', score: 5 },
      list: order.lines.map(({ id }) => ({ childId: id, satisfiedScore: 5, skuPics: '' })),
    },
  ])
  await screen.wait(2000)
  expect(screen.route().path).toBe('/pagesA/lifeServices/order/index')
})

test('retries everything that failed to load with one tap', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { screen } = await openFor('refund/reason', hasStates(3, 3, 3), {
    before: ({ fail }) => void [fail('/city/order/get/*', { once: true }), fail(`${AFTER_SALE}/return/config`, { once: true })],
  })
  await screen.tap('加载失败，点击重试')
  await screen.see('计划有变，不需要了')
})
