import assert from 'node:assert/strict'
import { scenario, type Phone } from './scenario'
import { sendRequest } from './steps'

interface Goods {
  data: { skuList: { id: number; price: number; actualStocks: number }[] }
}
const stockOf = async (phone: Phone, id: number) => {
  const { data } = await sendRequest<Goods>(phone, `/product/${id}`)
  return data.skuList.reduce((sum, { actualStocks }) => sum + actualStocks, 0)
}
const balanceOf = async (phone: Phone) => (await sendRequest<{ data: { number: number } }>(phone, '/user/getBalance')).data.number
const usableCoupons = async (phone: Phone) =>
  (await sendRequest<{ total: number }>(phone, '/activity/coupon/user/list/1/100', { state: 0, used: 0 })).total

async function putIntoCart(phone: Phone, id: number) {
  await phone.open(`/pages/commodity/index?ids=${id}`)
  await phone.tap('加入购物车')
  // The button exists on the page, and again in the popup that it opens.
  await phone.see('已选：')
  await phone.tap('加入购物车')
  await phone.see('添加购物车成功')
}

scenario(
  'buys from three shops with a coupon',
  async (phone) => {
    const { page } = phone
    const goods = [1, 4, 9]
    await phone.open('/pages/mine/index')
    for (const row of (await sendRequest<{ data: { baskets: { basketId: number }[] }[] }>(phone, '/product/basket/list', {})).data)
      await sendRequest(phone, '/product/basket/del', { ids: row.baskets.map(({ basketId }) => basketId) })
    const stocks = await Promise.all(goods.map((id) => stockOf(phone, id)))
    const [balance, coupons] = [await balanceOf(phone), await usableCoupons(phone)]

    for (const id of goods) await putIntoCart(phone, id)
    await phone.open('/pages/shoppingCart/unTarbarIndex')
    await phone.tap('全选')
    await phone.tap('结算')
    await phone.see('确认订单')
    await phone.waitUntilIdle()
    await phone.tap('有可使用优惠券')
    await phone.tap('满200减30')
    await phone.see('总计优惠¥30.00')
    const shown = await page.locator('.page-layer.is-top footer .total p').textContent()
    const total = Number(shown!.replace(/[^\d.]/g, ''))
    await phone.tap('提交订单')
    await phone.tap('可用余额')
    await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
    await phone.see('支付成功')

    assert.equal(Math.round((balance - (await balanceOf(phone))) * 100), Math.round(total * 100))
    assert.equal(await usableCoupons(phone), coupons - 1)
    assert.deepEqual(
      await Promise.all(goods.map((id) => stockOf(phone, id))),
      stocks.map((stock) => stock - 1),
    )
    assert.deepEqual((await sendRequest<{ data: unknown[] }>(phone, '/product/basket/list', {})).data, [])
  },
  // The other scenarios spend the buyer's balance.
  { as: 'seller' },
)

scenario(
  'a new buyer pays at the fourth attempt',
  async (phone) => {
    const { page } = phone
    const pay = async (way: string, outcome: string) => {
      await phone.tap(way)
      await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
      await phone.tap(outcome)
    }
    const payFromList = () => page.locator('.page-layer.is-top').getByText('支付', { exact: true }).first().tap()
    interface Orders {
      rows: { orderStatus: string; remark: string }[]
    }

    await phone.open('/pages/index/index')
    for (const welcome of ['欢迎来到 Orvane', '新人专享券']) await page.getByRole('dialog', { name: welcome }).getByLabel('关闭').tap()
    await phone.tap('商品分类')
    await phone.tap('生鲜水果')
    await phone.tap('莓果葡萄')
    await phone.tap('丹东红颜草莓')
    await page.getByRole('button', { name: '购买', exact: true }).tap()
    await phone.see('已选：')
    await page.getByText('确定', { exact: true }).filter({ visible: true }).last().tap()
    await phone.tap('暂未选择收货地址')
    await phone.tap('新增地址')
    await phone.tap('新增收货地址')
    await phone.type('请输入收件人', '王小明')
    await phone.type('请输入手机号', '13912345678')
    await phone.tap('请选择所在地区')
    for (const region of ['浙江省', '杭州市', '西湖区']) await phone.tap(region)
    await phone.type('请填写详细地址', '文三路100号')
    await phone.tap('保存')
    await phone.see('新增收货地址')
    await page.goBack()
    await phone.see('应付')
    await phone.type('无备注', '请放门口')
    await phone.tap('提交订单')
    await pay('支付宝', '未安装')
    await phone.see('请先安装支付宝!')
    await pay('支付宝', '取消')
    await phone.see('用户取消支付')

    await phone.see('待支付')
    await payFromList()
    await pay('微信支付', '支付失败')
    await page.waitForTimeout(2000)
    await payFromList()
    await pay('微信支付', '支付成功')
    await phone.see('待发货')
    const { rows } = await sendRequest<Orders>(phone, '/order/list?pageNum=1&pageSize=1', {})
    assert.deepEqual([rows[0]!.orderStatus, rows[0]!.remark], ['1', '请放门口'])
  },
  { as: 'new' },
)
