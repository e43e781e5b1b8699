import assert from 'node:assert/strict'
import { scenario, type Phone } from './scenario'

interface Order {
  orderNumber: string
  payStatus: number
  actualPay: string
}
const latestOrder = ({ page }: Phone) =>
  page.evaluate(async () => {
    const headers = { Authorization: `Bearer ${JSON.parse(localStorage.getItem('userToken')!)}`, 'Content-Type': 'application/json' }
    const reply = await fetch('/api/takeout/order/list', { method: 'POST', headers, body: '{"pageNum":1,"pageSize":1}' })
    return (await reply.json()).rows[0] as Order
  })

scenario('orders a prescription medicine for a new patient', async (phone) => {
  const { page } = phone
  const button = (name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true }).last()
  await phone.open('/pagesA/takeout/medicine/index?shopId=9&prodId=9004')
  await phone.see('须凭处方在药师指导下购买和使用')
  await button('增加').tap()
  await phone.tap('去结算')
  await phone.tap('立即支付')
  await phone.see('填写处方信息')

  // Without the patient's data, the order waits.
  await page.goBack()
  await phone.tap('确认退出')
  await phone.see('待付款')
  const order = await latestOrder(phone)
  assert.equal(Number(order.payStatus), 1)
  await button('立即支付').tap()

  await phone.tap('添加用药人信息')
  await phone.type('请填写真实姓名', '周明')
  await phone.type('请填写身份证号', '330106196001011234')
  await phone.type('请填写手机号', '13800000002')
  await phone.tap('无疾病史/妊娠哺乳')
  await page.getByRole('radiogroup', { name: '过敏史' }).getByText('有', { exact: true }).tap()
  await phone.type('请问您对哪些物质过敏？', '花粉')
  await phone.tap('确认')
  await phone.see('有过敏史(花粉);')
  await button('提交').tap()
  await page.getByRole('radio', { name: '周明', checked: true }).waitFor()

  await phone.tap('中耳炎')
  await page.getByRole('checkbox', { name: '同意' }).tap()
  await phone.tap('提交并支付')
  await phone.tap('可用余额')
  await button('支付').tap()
  await phone.see('支付成功')
  assert.deepEqual(await latestOrder(phone).then(({ orderNumber, payStatus }) => [orderNumber, Number(payStatus)]), [order.orderNumber, 2])
})
