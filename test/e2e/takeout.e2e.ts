/*
 * Orders one dish with a specification for delivery tomorrow, from the shop's menu through
 * checkout to the paid order. The price in the checkout's footer is read at three points: before
 * and after a coupon is chosen, to prove that it changes, and just before payment, to find the
 * same amount in the order.
 */
import assert from 'node:assert/strict'
import { scenario } from './scenario'

scenario('orders a meal for tomorrow at ten', async (phone) => {
  const { page } = phone
  const sheet = page.locator('.checkout')
  await phone.open('/pagesA/takeout/index')
  // Another scenario uses the basket of the first shop.
  await phone.tap('老街片儿川面馆')
  await page.getByRole('button', { name: '选规格' }).filter({ visible: true }).first().tap()
  await phone.tap('大份')
  await phone.tap('加入购物车')
  await page.getByRole('button', { name: '购物车，1件' }).last().tap()
  await phone.see('已选商品')
  await page.getByRole('button', { name: '增加' }).filter({ visible: true }).last().tap()
  await phone.tap('去结算')

  const full = await sheet.locator('.foot .price').innerText()
  await phone.tap('优惠券')
  await phone.tap('确定')
  await sheet.getByText('-￥').waitFor()
  // This comparison reads the price once and does not retry, so the discount line has to be on the
  // screen first.
  assert.notEqual(await sheet.locator('.foot .price').innerText(), full)
  await phone.tap('订单备注')
  await phone.tap('微辣')
  await phone.tap('不要香菜')
  await phone.tap('确定保存')
  await phone.see('微辣,不要香菜')
  await phone.tap('预约配送')
  await phone.tap('明天')
  await phone.tap('10:00-10:30')
  await sheet.getByText(/^明天.*10:00-10:30$/).waitFor()

  const total = await sheet.locator('.foot .price').innerText()
  await phone.tap('立即支付')
  await phone.tap('可用余额')
  await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
  await phone.see('支付成功')
  await page.getByText('共2件').filter({ visible: true }).first().tap()
  await phone.see('商家未接单')
  await phone.see(total)
  await phone.see('大份')
})
