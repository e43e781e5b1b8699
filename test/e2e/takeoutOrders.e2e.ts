/*
 * Two separate scenarios that share the helpers for filling a basket and paying. The first pays
 * for the baskets of three shops in one go, then finds one order for each shop and follows them.
 * The second collects an order with a code. Both reload the page on the way, so what they check
 * afterwards cannot come from the memory of the page.
 */
import assert from 'node:assert/strict'
import { scenario, type Phone } from './scenario'

/**
 * Needs the payment sheet to be open already.
 */
const confirmPayment = async (phone: Phone) => {
  await phone.tap('微信支付')
  await phone.page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
  await phone.tap('支付成功')
}
/** Puts the first item of a shop into its basket. The item must have no specifications. */
async function fillBasket(phone: Phone, shopId: number, taps: number) {
  await phone.open(`/pagesA/takeout/store/index?shopId=${shopId}`)
  const plus = phone.page.getByLabel('增加').filter({ visible: true }).first()
  for (let tap = 0; tap < taps; tap++) await plus.tap()
  await phone.waitUntilIdle()
}
/**
 * Pages that are covered stay in the document, so cards that are not visible are left out before
 * the first match is taken.
 */
const cardOf = ({ page }: Phone, shop: string) => page.locator('article').filter({ visible: true, hasText: shop }).first()

scenario(
  'orders from three takeout shops at once',
  async (phone) => {
    const { page } = phone
    // The keys are shop ids. Object.keys returns them as strings, hence Number(id) below.
    const shops = { 5: '一品饺子馆', 7: '青柠奶茶铺', 12: '鲜果集' }
    for (const id of Object.keys(shops)) await fillBasket(phone, Number(id), 3)

    await phone.open('/pagesA/takeout/car/index')
    await phone.tap('全选')
    await phone.tap('一键结算')
    await phone.see('确认订单')
    await phone.waitUntilIdle()
    // A reload must not lose anything.
    await page.reload()
    for (const name of Object.values(shops)) await phone.see(name)
    await phone.waitUntilIdle()
    const total = await page.locator('.page-layer.is-top footer .price').last().innerText()
    await phone.tap('立即支付')
    const sheet = await page.getByRole('dialog', { name: '支付' }).innerText()
    // The sign is removed before the search, so a total of "￥36.00" is looked for as "36.00" in
    // the sheet.
    assert.ok(sheet.includes(total.replace('￥', '')), `${sheet} does not ask for ${total}`)
    await confirmPayment(phone)

    await phone.see('进行中')
    for (const name of Object.values(shops)) await cardOf(phone, name).getByText('取消订单').waitFor()
    await cardOf(phone, shops[5]).getByText('共3件').tap()
    await phone.see('商家未接单')
    // Waits until the shops have accepted the orders.
    await page.waitForTimeout(7_000)
    await page.getByLabel('刷新').tap()
    await phone.see('商家已接单')
    await page.goBack()
    for (const name of ['待评价', '进行中']) await page.getByRole('tab', { name }).tap()
    await cardOf(phone, shops[12]).getByText('催单').tap()
    await phone.see('已催促')
    await phone.open('/pagesA/takeout/car/index')
    await phone.see('购物车空空如也')
  },
  // No other scenario uses these baskets.
  { as: 'seller' },
)

scenario('picks up a takeout order with its code', async (phone) => {
  const { page } = phone
  await fillBasket(phone, 8, 2)
  await phone.tap('去结算')
  await phone.tap('到店自取')
  await phone.type('请填写手机号', '13900001111')
  await phone.tap('立即支付')
  await confirmPayment(phone)
  await cardOf(phone, '云上咖啡').getByText('共2件').tap()
  await phone.see('出示核销码/二维码取餐')
  // A locator searches again at each use, so the same constant finds the code in the reloaded page
  // too.
  const code = page.locator('.page-layer.is-top .pickup strong')
  const shown = await code.innerText()
  assert.match(shown, /^\d{6}$/)
  await page.reload()
  await phone.see('出示核销码/二维码取餐')
  assert.equal(await code.innerText(), shown)
  await phone.see('13900001111')
})
