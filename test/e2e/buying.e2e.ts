import assert from 'node:assert/strict'
import { road, type Phone } from './road'

/** Asks the platform itself, as the signed-in user. */
const ask = <Reply>({ page }: Phone, path: string, body?: object) =>
  page.evaluate(
    async ([address, text]) => {
      const token = JSON.parse(localStorage.getItem('userToken')!)
      const reply = await fetch(`/api${address}`, {
        method: text ? 'POST' : 'GET',
        headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
        body: text,
      })
      return reply.json()
    },
    [path, body && JSON.stringify(body)] as const,
  ) as Promise<Reply>

interface Goods {
  data: { skuList: { id: number; price: number; actualStocks: number }[] }
}
const stockOf = async (phone: Phone, id: number) => {
  const { data } = await ask<Goods>(phone, `/product/${id}`)
  return data.skuList.reduce((sum, { actualStocks }) => sum + actualStocks, 0)
}
const balanceOf = async (phone: Phone) => (await ask<{ data: { number: number } }>(phone, '/user/getBalance')).data.number
const usableCoupons = async (phone: Phone) =>
  (await ask<{ total: number }>(phone, '/activity/coupon/user/list/1/100', { state: 0, used: 0 })).total

async function putIntoCart(phone: Phone, id: number) {
  await phone.open(`/pages/commodity/index?ids=${id}`)
  await phone.tap('加入购物车')
  // Once in the page, once in the popup that it opens.
  await phone.see('已选：')
  await phone.tap('加入购物车')
  await phone.see('添加购物车成功')
}

road(
  'buys goods of three shops with a coupon from the balance, and every record agrees',
  async (phone) => {
    const { page } = phone
    const goods = [1, 4, 9]
    await phone.open('/pages/mine/index')
    for (const row of (await ask<{ data: { baskets: { basketId: number }[] }[] }>(phone, '/product/basket/list', {})).data)
      await ask(phone, '/product/basket/del', { ids: row.baskets.map(({ basketId }) => basketId) })
    const stocks = await Promise.all(goods.map((id) => stockOf(phone, id)))
    const [balance, coupons] = [await balanceOf(phone), await usableCoupons(phone)]

    for (const id of goods) await putIntoCart(phone, id)
    await phone.open('/pages/shoppingCart/unTarbarIndex')
    await phone.tap('全选')
    await phone.tap('结算')
    await phone.see('确认订单')
    await phone.quiet()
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
    assert.deepEqual(await Promise.all(goods.map((id) => stockOf(phone, id))), stocks.map((stock) => stock - 1))
    assert.deepEqual((await ask<{ data: unknown[] }>(phone, '/product/basket/list', {})).data, [])
  },
  // The other roads spend the buyer's balance.
  { as: 'seller' },
)
