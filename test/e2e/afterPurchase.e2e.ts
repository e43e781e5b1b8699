import assert from 'node:assert/strict'
import { scenario, type Phone } from './scenario'
import { pickFile } from './steps'

const top = ({ page }: Phone) => page.locator('.page-layer.is-top')
const balance = async (phone: Phone) => {
  const text = await phone.page.evaluate(async () => {
    const headers = { Authorization: `Bearer ${JSON.parse(localStorage.getItem('userToken')!)}` }
    return (await (await fetch('/api/user/getBalance', { headers })).json()).data.number
  })
  return Math.round(Number(text) * 100)
}

scenario(
  'pays for an order later, receives it and reviews it',
  async (phone, advanceClock) => {
    await phone.open('/pagesA/orderList/index?curOrderStatus=6&orderStatusIndex=1')
    const card = top(phone).getByText('支付', { exact: true }).first()
    await card.tap()
    await phone.tap('支付宝')
    await phone.page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
    await phone.tap('支付成功')
    await phone.waitUntilIdle()

    // The shop ships after two minutes.
    advanceClock(121_000)
    await phone.open('/pagesA/orderList/index?curOrderStatus=2&orderStatusIndex=3')
    await top(phone).getByText('确认收货', { exact: true }).first().tap()
    await phone.page.getByRole('button', { name: '确定', exact: true }).filter({ visible: true }).last().tap()
    await phone.see('收货成功')
    await phone.tap('立即评价')
    await phone.see('描述相符')
  },
  { hasOwnPlatform: true },
)

scenario('gets a refund for goods that were not shipped', async (phone) => {
  const { page } = phone
  await phone.open('/pages/commodity/index?ids=3')
  await phone.tap('购买')
  await phone.see('已选：')
  await page.getByText('确定', { exact: true }).filter({ visible: true }).last().tap()
  await phone.see('确认订单')
  await phone.waitUntilIdle()
  await phone.tap('提交订单')
  await phone.tap('可用余额')
  await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
  await phone.see('支付成功')
  const before = await balance(phone)

  await phone.open('/pagesA/orderList/index?curOrderStatus=1&orderStatusIndex=2')
  await top(phone).getByText('申请退款', { exact: true }).first().tap()
  await phone.waitUntilIdle()
  await phone.tap('雅白 标准配送 ×1')
  await phone.tap('申请售后')
  await phone.tap('仅退款')
  await phone.see('申请退款')
  await phone.tap('货物状态')
  await phone.tap('未收到货')
  await phone.tap('确定')
  await phone.tap('退款原因')
  await phone.tap('不喜欢/不想要了')
  await phone.tap('确定')
  await phone.type('请输入退款金额', '2299')
  await phone.type('补充描述', '买错了型号')
  const backgrounds = await top(phone)
    .locator('main > section')
    .evaluateAll((cards) => cards.map((card) => getComputedStyle(card).backgroundColor))
  assert.deepEqual([backgrounds.length, new Set(backgrounds)], [3, new Set(['rgb(255, 255, 255)'])], 'every part of the form is a card')
  await pickFile(phone, page.getByText('上传凭证'))
  await page.getByRole('button', { name: '提交', exact: true }).filter({ visible: true }).last().tap()
  await phone.see('退款申请提交成功')

  // The shop approves after a few seconds, and then the refund is paid.
  await page.waitForTimeout(15_000)
  assert.equal((await balance(phone)) - before, 229_900)
})
