import assert from 'node:assert/strict'
import { byText } from './browser'
import { openPhone, scenario, type Phone } from './scenario'
import { addSpecification, fillSkus, pickFile, top } from './steps'

async function applyForStore(seller: Phone) {
  const { page } = seller
  await seller.open('/pagesA/createStore/personApplyStore')
  for (const side of ['正面', '反面']) await pickFile(seller, byText(page, `点击拍摄/上传${side}`))
  const form = {
    请输入店主姓名: '周小棠', 请输入店主身份证号码: '33010619900307002X', 请输入手机号码: '13800000003', 请输入店铺名称: '小棠茶铺',
    请输入真实有效的经营地址: '龙井路1号', 请输入开户银行名称: '招商银行', 请输入开户名称: '周小棠', 请输入银行账号: '6225880100005678',
  } // prettier-ignore
  for (const [placeholder, text] of Object.entries(form)) await seller.type(placeholder, text)
  for (const label of ['店铺类型', '经营范围']) {
    await seller.tap(label)
    await page.getByRole('dialog').getByRole('radio').first().tap()
  }
  await seller.tap('经营地址')
  for (const region of ['浙江省', '杭州市', '西湖区']) await seller.tap(region)
  await seller.tap('区')
  await seller.tap('提交')
  await seller.see('申请开店审核中...')
  await page.waitForTimeout(7000)
}

async function publishGoods(seller: Phone, name: string) {
  const { page } = seller
  await seller.open('/pagesA/myStore/index')
  await seller.open('/pagesA/myStore/editProd')
  await seller.type('请输入商品名称', name)
  await seller.tap('商品分类')
  for (const category of ['酒水茶饮', '茶咖饮品', '茶叶']) await seller.tap(category)
  await seller.tap('保存')

  await seller.tap('添加商品规格')
  await addSpecification(seller, '口味', ['清香', '浓香'])
  await addSpecification(seller, '罐型', ['小罐', '中罐', '大罐'])
  assert.equal(await top(page).getByText('修改', { exact: true }).count(), 6)
  await fillSkus(seller, { 请输入库存量: '10', 请输入预警量: '2', 请输入商品价格: '88', 请输入直播价格: '80' })

  await seller.tap('发货地址')
  await seller.tap('新增寄货地址')
  await seller.tap('所在地区')
  for (const region of ['浙江省', '杭州市', '西湖区']) await seller.tap(region)
  const address = { 请输入门店名称: '龙井总仓', 请输入寄件人: '周小棠', 请输入手机号: '13800000003', 请填写详细地址: '龙井路1号' }
  for (const [placeholder, text] of Object.entries(address)) await seller.type(placeholder, text)
  await seller.tap('保存')
  await seller.tap('龙井总仓')
  await seller.type('请输入商品价格', '88')
  await seller.type('请输入商品库存', '60')
  await seller.type('请输入商品分销佣金', '5')
  await seller.tap('提交审核')
  await seller.see('商品发布成功!运营商会尽快为您审核')

  await seller.open('/pagesA/myStore/prod')
  await seller.tap('仓库中')
  await seller.see(name)
  await page.waitForTimeout(6000)
  await seller.tap('已上架')
  await seller.see(name)
}

async function buyTwoSkus(buyer: Phone, name: string) {
  const { page } = buyer
  await buyer.open('/pages/searchPage/index?target=product')
  await page.getByRole('searchbox').or(page.locator('input')).first().fill('手炒龙井')
  await buyer.tap('搜索')
  await buyer.tap(name)
  for (const sku of [
    ['清香', '小罐'],
    ['浓香', '大罐'],
  ]) {
    await buyer.tap('加入购物车')
    for (const value of sku) await buyer.tap(value)
    await buyer.tap('加入购物车')
    await buyer.see('添加购物车成功')
    await page.waitForTimeout(2000)
  }
  await buyer.open('/pages/shoppingCart/unTarbarIndex')
  for (const at of [0, 1]) await top(page).getByLabel(`选择${name}`).nth(at).tap()
  await buyer.waitUntilIdle()
  await buyer.tap('结算')
  await buyer.see('确认订单')
  await buyer.waitUntilIdle()
  await buyer.tap('提交订单')
  await buyer.tap('支付宝')
  await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
  await buyer.tap('支付成功')
  await buyer.waitUntilIdle()
}

/**
 * The buyer, whose chat is open, sends the cards that are offered there, and the seller receives the same ones. Resolves with the
 * number on the last card.
 */
async function sendCards(seller: Phone, buyer: Phone) {
  const cardsOf = ({ page }: Phone) => top(page).locator('.chat-row .chat-card')
  const existingCount = await cardsOf(buyer).count()
  const links = top(buyer.page).getByText('发送订单', { exact: true })
  await links.first().waitFor()
  const count = await links.count()
  for (let at = 0; at < count; at += 1) {
    await links.nth(at).tap()
    await cardsOf(buyer)
      .nth(existingCount + at)
      .waitFor()
  }
  await seller.open('/pagesA/myStore/messageList')
  await seller.tap('[订单卡片]')
  await cardsOf(seller)
    .nth(existingCount + count - 1)
    .waitFor()
  const cards = await cardsOf(seller).allInnerTexts()
  assert.deepEqual(cards, await cardsOf(buyer).allInnerTexts())
  return /订单号\s+(\S+)/.exec(cards.at(-1)!)![1]!
}

async function askAboutOrder(seller: Phone, buyer: Phone, name: string) {
  await buyer.open('/pagesA/orderList/index?curOrderStatus=1&orderStatusIndex=2')
  await buyer.tap(name)
  await buyer.tap('联系卖家')
  const orderNumber = await sendCards(seller, buyer)
  await seller.open('/pagesA/myStore/orderList?status=1')
  await seller.see(`订单号:${orderNumber}`)
}

async function correctAddress(seller: Phone) {
  await seller.open('/pagesA/myStore/orderList?status=1')
  await seller.tap('查看详情')
  await seller.tap('修改地址')
  for (const [placeholder, text] of Object.entries({ 请输入收件人: '陈默', 请输入手机号: '13800000002', 请填写详细地址: '文三路199号' }))
    await seller.type(placeholder, text)
  await seller.tap('所在地区')
  for (const region of ['浙江省', '杭州市', '西湖区']) await seller.tap(region)
  await seller.tap('保存')
  await seller.see('修改成功')
  await seller.see('文三路199号')
}

async function shipAll(seller: Phone) {
  const { page } = seller
  for (const parcel of ['SF000001', 'SF000002']) {
    await seller.open('/pagesA/myStore/orderList?status=1')
    await top(page).getByText('去发货', { exact: true }).first().tap()
    await seller.tap('物流公司')
    await seller.tap('顺丰')
    await seller.tap('发货地址')
    await seller.tap('龙井总仓')
    await seller.type('请输入物流单号', parcel)
    await seller.tap('确认')
    await seller.see('发货成功')
  }
}

async function askForReturn(buyer: Phone) {
  const { page } = buyer
  await buyer.open('/pagesA/orderList/index?curOrderStatus=2&orderStatusIndex=3')
  await top(page).locator('article', { hasText: '小棠茶铺' }).getByText('申请售后', { exact: true }).tap()
  await buyer.tap('浓香大罐')
  await buyer.tap('申请售后')
  await buyer.tap('退货退款')
  await buyer.tap('退款原因')
  await buyer.tap('不喜欢/不想要了')
  await buyer.tap('确定')
  await buyer.type('请输入退款金额', '88')
  await buyer.tap('退货方式')
  await buyer.tap('自行寄回')
  await buyer.tap('确定')
  await buyer.type('补充描述', '买多了')
  await pickFile(buyer, byText(page, '上传凭证'))
  await page.getByRole('button', { name: '提交', exact: true }).filter({ visible: true }).last().tap()
  await buyer.see('退货退款申请提交成功')
}

async function openReturn(buyer: Phone, button: string) {
  await buyer.open('/pagesA/orderList/index?curOrderStatus=2&orderStatusIndex=3')
  await top(buyer.page).locator('article', { hasText: '小棠茶铺' }).getByText(button, { exact: true }).tap()
}

async function askAboutReturn(seller: Phone, buyer: Phone) {
  await openReturn(buyer, '售后详情')
  await buyer.see('退货信息')
  await buyer.tap('联系商家')
  const serveNumber = await sendCards(seller, buyer)
  await seller.open('/pagesA/myStore/orderList?status=7')
  await seller.see(`服务单号:${serveNumber}`)
}

async function settleReturn(seller: Phone, buyer: Phone) {
  const openRecord = async () => {
    await seller.open('/pagesA/myStore/orderList?status=7')
    await seller.tap('查看详情')
  }
  await openRecord()
  await seller.tap('同意退货')
  await seller.page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await seller.waitUntilIdle()

  await openReturn(buyer, '售后详情')
  await buyer.tap('填写单号')
  await buyer.tap('请选择退货物流公司')
  await buyer.tap('圆通')
  await buyer.type('请输入退货快递单号', 'YT123456')
  await buyer.tap('提交')
  await buyer.waitUntilIdle()

  await openRecord()
  await seller.tap('确认收货')
  await seller.see('请等待平台退款')
  await buyer.page.waitForTimeout(6000)
  await openReturn(buyer, '退款详情')
  await buyer.see('已退款成功')
  await buyer.see('¥88.00')
}

scenario(
  'a new user opens a store and sells',
  async (seller) => {
    const name = '狮峰手炒龙井礼盒'
    await applyForStore(seller)
    await publishGoods(seller, name)
    const { phone: buyer, errors, close } = await openPhone(seller.page.context().browser()!, new URL(seller.page.url()).origin)
    try {
      await buyTwoSkus(buyer, name)
      await askAboutOrder(seller, buyer, name)
      await correctAddress(seller)
      await shipAll(seller)
      await askForReturn(buyer)
      await askAboutReturn(seller, buyer)
      await settleReturn(seller, buyer)
      assert.deepEqual(errors, [])
    } catch (error) {
      await buyer.page.screenshot({ path: '.cache/shots/e2e-newStore-buyer.png' })
      throw error
    } finally {
      await close()
    }

    // One of the two items sold has come back.
    await seller.open('/pagesA/myStore/prod')
    await seller.tap('查看')
    await seller.see('59')
    await seller.open('/pagesA/myStore/orderApply')
    for (const state of ['不可结算(配送中)', '失效']) await seller.see(state)
  },
  { as: 'new' },
)
