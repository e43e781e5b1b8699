/*
 * Plays one takeout order from both sides, with the seller on the scenario's own phone and the
 * buyer on a second one. The four steps must run in this order, because each needs what the one
 * before left on the platform: a paid order, a completed pickup, a refund, and then the reviews.
 * The steps hand nothing to each other directly. They find the order again by the shop's name, the
 * pick number or a text typed earlier.
 */
import assert from 'node:assert/strict'
import { openPhone, scenario, type Phone } from './scenario'
import { top } from './steps'

/** Places an order to be picked up at the shop. */
async function order(buyer: Phone) {
  const { page } = buyer
  await buyer.open('/pagesA/takeout/store/index?shopId=1')
  // Three taps make the "共3件" by which both sides later recognise the order.
  for (let tap = 0; tap < 3; tap += 1) await top(page).getByLabel('增加').first().tap()
  await buyer.waitUntilIdle()
  await buyer.tap('去结算')
  await buyer.tap('到店自取')
  // cookAndHandOver looks for the last four digits, 0002, on the seller's card. Change both
  // together.
  await buyer.type('请填写手机号', '13800000002')
  await buyer.tap('立即支付')
  await buyer.tap('微信支付')
  await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
  await buyer.tap('支付成功')
  await buyer.waitUntilIdle()
}

const cardOf = ({ page }: Phone, text: string) => top(page).locator('article', { hasText: text }).first()
const confirm = async (phone: Phone) => {
  await phone.page.getByRole('dialog').getByRole('button', { name: '确定', exact: true }).tap()
  await phone.waitUntilIdle()
}

/**
 * Switches between the phones: the seller's card gives the pick number, and the buyer's order
 * gives the code that the seller types in.
 */
async function cookAndHandOver(seller: Phone, buyer: Phone) {
  const { page } = seller
  // Once the order is paid, it appears in the console by itself.
  const card = top(page).locator('article', { hasText: /手机尾号0002.*共3件/s, has: page.getByText('接单', { exact: true }) })
  // Nothing is tapped or reloaded to bring up the card, hence the long limit.
  await card.waitFor({ timeout: 45_000 })
  // The card above is found by its "接单", so it cannot be relied on once the order is accepted. A
  // number such as "#12" finds the order from then on.
  const pickNo = /#\d+/.exec(await card.innerText())![0]
  await card.getByText('接单', { exact: true }).tap()
  await seller.see('接受订单成功')
  await seller.tap('待出餐')
  await cardOf(seller, pickNo).getByText('出餐完成', { exact: true }).tap()
  await confirm(seller)

  await buyer.open('/pagesA/takeout/order/index')
  await cardOf(buyer, '林夏的小厨房').getByText('共3件').tap()
  const code = await top(buyer.page).locator('.pickup strong').innerText()
  await seller.tap('输入出餐码')
  await page.getByLabel('验证码').fill(code)
  await seller.see('订单详情')
  await seller.see(pickNo)
  await seller.tap('核销完成')
  await confirm(seller)
  await seller.see('已自取')
}

async function refundOne(seller: Phone, buyer: Phone) {
  await buyer.open('/pagesA/takeout/order/index')
  await cardOf(buyer, '林夏的小厨房').getByText('申请售后', { exact: true }).tap()
  await buyer.tap('退款原因')
  const reasons = top(buyer.page).getByRole('dialog')
  await reasons.getByRole('radio').first().tap()
  await reasons.getByRole('button').last().tap()
  // The seller finds the application by this text below.
  await buyer.type('必填,请详细填写申请说明', '西兰花少了一份')
  // Of the three portions, two steps down leave one, for which ￥12 is expected.
  const less = top(buyer.page).getByLabel('减少')
  await less.tap()
  await less.tap()
  await buyer.see('￥12')
  await buyer.tap('提交')
  // The platform checks the application first.
  await buyer.page.waitForTimeout(7000)

  await seller.open('/pagesA/takeoutSeller/index')
  await seller.tap('退款')
  await cardOf(seller, '西兰花少了一份').getByText('同意退款', { exact: true }).tap()
  await seller.see('同意退款成功')
}

/**
 * The text of the review identifies its card for the seller's reply and for the buyer's addition.
 */
async function talkAboutIt(seller: Phone, buyer: Phone) {
  await buyer.open('/pagesA/takeout/order/index')
  await buyer.tap('待评价')
  await cardOf(buyer, '林夏的小厨房').getByText('去评价', { exact: true }).tap()
  // The first field is for the shop, the others are for its goods.
  await top(buyer.page).getByPlaceholder('写评价').first().fill('西兰花火候刚好')
  await buyer.tap('提交')
  await buyer.see('评价成功')
  await buyer.page.waitForTimeout(1500)

  await seller.open('/pagesA/takeoutSeller/index')
  await seller.tap('查看评价')
  await cardOf(seller, '西兰花火候刚好').getByText('回复', { exact: true }).tap()
  await seller.page.getByRole('dialog').getByRole('textbox').fill('欢迎再来')
  await seller.page.getByRole('dialog').getByRole('button', { name: '回复' }).tap()
  await seller.see('欢迎再来')

  await buyer.open('/pagesA/takeout/mine/evaluate/index')
  await cardOf(buyer, '西兰花火候刚好').getByText('追评', { exact: true }).tap()
  await buyer.type('来补充点使用后的真实体验吧，短短几句就行～', '第二天热了也好吃')
  await buyer.tap('提交')
  await buyer.page.waitForTimeout(1500)
  await seller.open('/pagesA/takeoutSeller/evaluate')
  await seller.see('第二天热了也好吃')
}

scenario(
  'a takeout shop cooks, refunds and answers a review',
  async (seller) => {
    // Opened first, because the address of this page supplies the origin for the buyer's phone.
    await seller.open('/pagesA/takeoutSeller/index')
    const { phone: buyer, errors, close } = await openPhone(seller.page.context().browser()!, new URL(seller.page.url()).origin)
    try {
      await order(buyer)
      await cookAndHandOver(seller, buyer)
      await refundOne(seller, buyer)
      await talkAboutIt(seller, buyer)
      assert.deepEqual(errors, [])
    } catch (error) {
      // Must happen before the finally block closes the buyer's phone. The error is thrown again
      // so that the scenario still fails.
      await buyer.page.screenshot({ path: '.cache/shots/e2e-takeoutShop-buyer.png' })
      throw error
    } finally {
      await close()
    }
  },
  { as: 'seller' },
)
