import assert from 'node:assert/strict'
import { byText } from './browser'
import { scenario } from './scenario'
import { pickFile } from './steps'

scenario('becomes an agent and orders for three addresses', async (phone) => {
  const { page } = phone
  const top = page.locator('.page-layer.is-top')
  const button = (name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true })
  const tapAndWait = async (name: string, place = 0) => {
    // Only on the top page: the one below stays visible until it is covered.
    await top.getByRole('button', { name, exact: true }).filter({ visible: true }).nth(place).tap()
    await phone.waitUntilIdle()
  }

  // The tab "我的" also leads here.
  await phone.open('/pages/mine/index')
  await phone.tap('产品代理')
  const add = () => top.getByRole('button', { name: /^选购/ }).first().tap()
  await add()
  await phone.tap('确定')
  await phone.tap('我已阅读并同意')
  await phone.tap('立即开户')
  await page.waitForTimeout(5500)
  await phone.tap('同意协议')
  await phone.type('请输入本人姓名', '陈默')
  await phone.type('请输入证件号', '330106199001011234')
  await phone.type('请输入电话号码', '13800000002')
  await phone.tap('确认无误并提交')
  await phone.see('申请认证审核中…')
  await tapAndWait('返回')
  // The operator takes six seconds for the review.
  await page.waitForTimeout(5000)

  const buy = async (count: number) => {
    await phone.see('已选：')
    await page.locator('.count').filter({ visible: true }).last().tap()
    const field = page.getByRole('spinbutton').filter({ visible: true })
    await field.fill(String(count))
    await tapAndWait('确定')
    await field.waitFor({ state: 'hidden' })
    await phone.tap('确定')
    await phone.see('已加入已选商品')
  }
  // The choice of goods that was started before the application is still open.
  await buy(5)
  await phone.tap('千元区')
  await add()
  await buy(10)
  await phone.tap('查看明细')
  // Goods that were just added are selected.
  await phone.waitUntilIdle()
  await tapAndWait('结算')
  await phone.see('订单明细')
  await phone.tap('结算')

  await phone.tap('支持选择多个收货地址')
  await tapAndWait('修改地址')
  const others = page.locator('.one > button').filter({ visible: true })
  await others.nth(0).tap()
  await page.locator('.one').getByLabel('增加').filter({ visible: true }).tap()
  await others.nth(1).tap()
  await phone.see('×2')
  await phone.tap('确认修改')
  await phone.tap('继续下单')
  await phone.see('林阿姨')
  await phone.tap('提交订单')
  await phone.tap('支付宝')
  await button('支付').last().tap()
  await phone.tap('支付成功')
  await phone.see('查看订单')

  // The sellers ship after a few seconds.
  await page.waitForTimeout(13_000)
  await phone.tap('查看订单')
  // Each shop gets its own order. This one is 5 × 67.15, plus 8 for delivery to the last address.
  await phone.tap('￥343.75')
  await phone.see('订单详情 · 待收货')
  assert.equal(await top.getByRole('button', { name: '查看物流', exact: true }).count(), 3)
  await tapAndWait('查看物流', 2)
  await phone.see('物流信息')
  await phone.see('林阿姨')
  await tapAndWait('返回')

  await tapAndWait('申请售后', 2)
  await phone.tap('换货')
  await phone.tap('换货原因')
  await phone.tap('颜色或款式发错')
  await phone.tap('确定')
  await phone.tap('换新商品')
  await phone.tap('炭黑')
  await phone.tap('确定')
  await phone.see('换为：炭黑 x1')
  await phone.tap('退货方式')
  await phone.tap('自行寄回')
  await phone.tap('确定')
  await phone.type('补充描述，有助于商家更好的处理售后问题', '想要黑色')
  await pickFile(phone, byText(page, '上传凭证'))
  await phone.tap('提交')
  await phone.see('换货申请提交成功')
  // The merchant approves after a few seconds.
  await page.waitForTimeout(9000)
  await phone.open('/pagesA/orderList/index')
  await phone.tap('产品代理')
  await phone.tap('退款/售后')
  await tapAndWait('售后详情')
  await phone.tap('填写单号')
  await phone.tap('请选择退货物流公司')
  await phone.tap('顺丰速运')
  await phone.type('请输入退货快递单号', 'SF1234567890')
  // Waits until the list of couriers has slid away.
  await page.waitForTimeout(500)
  await phone.tap('提交')
  await phone.see('请等待商家发货')
})
