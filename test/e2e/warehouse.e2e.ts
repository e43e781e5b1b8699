import assert from 'node:assert/strict'
import { road } from './road'

road(
  'somebody near a cloud warehouse buys there, and names who picks the goods up',
  async (phone) => {
    const { page } = phone
    await phone.open('/pagesA/warehouse/index')
    await phone.see('浙江省杭州市')
    await phone.tap('上城自云仓')
    await phone.tap('食品零食')
    const goods = page.locator('article').filter({ visible: true }).first()
    const name = await goods.locator('.name').innerText()
    await goods.getByText('选规格').tap()
    await phone.see('已选：')
    await phone.tap('加入购物车')
    await phone.see('去结算')
    await phone.tap('去结算')
    // A reload loses nothing.
    await page.reload()
    await phone.see(name)
    await phone.tap('确认订单')
    await phone.see('请填写提货人')
    await phone.tap('提货人：')
    await phone.tap('添加提货人')
    await phone.type('请输入收件人', '王小明')
    await phone.type('请输入手机号', '13912345678')
    await phone.tap('保存')
    await phone.see('已设为默认')
    await page.goBack()
    await phone.see('王小明 139****45678')
    await page.getByRole('button', { name: '确认订单' }).tap()
    await phone.see('余额')
    await phone.tap('微信支付')
    await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
    await phone.tap('支付成功')
    await phone.tap('查看订单')
    await phone.tap('自云仓订单')
    await phone.tap(name)
    await phone.see('需您自提')
    assert.match(phone.address(), /^\/pagesA\/warehouse\/payMent\?orderNumber=W\d+$/)
    await phone.see('王小明 139****45678')
  },
  { as: 'new' },
)
