import assert from 'node:assert/strict'
import { scenario, type Phone } from './scenario'
import { top } from './steps'

async function payAndOpenOrder(phone: Phone) {
  await phone.tap('立即支付')
  await phone.tap('可用余额')
  await phone.page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
  await phone.see('支付成功 ￥')
  await phone.page.getByRole('button', { name: '查看订单' }).filter({ visible: true }).last().tap()
  await phone.see('订单详情')
  await phone.waitUntilIdle()
}

scenario('buys three haircuts and returns two', async (phone) => {
  const { page } = phone
  await phone.open('/pagesA/lifeServices/dish/index?shopId=2&prodId=2000')
  await phone.tap('立即抢购')
  const plus = page.getByLabel('增加').filter({ visible: true }).last()
  await plus.tap()
  await plus.tap()
  await phone.see('有可用优惠券')
  await phone.tap('有可用优惠券')
  await phone.tap('确定')
  await phone.see('-￥8')
  await phone.see('136')
  await payAndOpenOrder(phone)

  await phone.see('3张可用')
  await page.getByAltText('券码二维码').first().waitFor()
  await phone.tap('申请退款')
  // A page that has just appeared ignores taps for a moment.
  await page.waitForTimeout(500)
  const tickets = top(page).getByRole('checkbox', { name: '券码' })
  for (const [index, ticket] of (await tickets.all()).entries()) {
    if ((await ticket.getAttribute('aria-checked')) !== String(index > 0)) await ticket.tap()
  }
  await phone.tap('买多了、买错了')
  await phone.tap('提交')
  await phone.see('1张可用')
  assert.equal(
    await top(page)
      .getByRole('button', { name: /退款(中|完成)/ })
      .count(),
    2,
  )
})

scenario('books a locksmith and reviews the work', async (phone) => {
  const { page } = phone
  const book = async (slot: number) => {
    await page.getByRole('tab', { name: '明天' }).tap()
    const chosen = top(page).getByRole('radio').nth(slot)
    const time = await chosen.locator('b').innerText()
    await chosen.tap()
    await phone.tap('提交')
    await phone.see('预约结果')
    await phone.see(time.replaceAll(' ', ''))
    await phone.tap('查看订单')
  }
  await phone.open('/pagesA/lifeServices/dish/index?shopId=12&prodId=12000')
  await phone.tap('立即抢购')
  await phone.see('上门地址')
  await payAndOpenOrder(phone)
  await phone.tap('预约上门时间')
  await book(0)
  await phone.tap('修改预约')
  await book(1)

  // Waits until somebody has done the work and scanned the code.
  const isDone = () => top(page).getByText('券码已核销').isVisible()
  for (let look = 0; look < 20 && !(await isDone()); look++) {
    await page.waitForTimeout(2_000)
    await page.reload()
    await phone.waitUntilIdle()
  }
  await phone.tap('确认完成')
  await page.getByRole('dialog').getByRole('button', { name: '确认', exact: true }).tap()
  await phone.see('服务已完成')
  await phone.tap('去评价')
  await phone.tap('效率很高')
  await phone.tap('提交')
  await phone.see('全部')
  await phone.open('/pagesA/lifeServices/store/index?shopId=12')
  await phone.tap('评价')
  await phone.see('效率很高')
})
