/*
 * Takes one article through its whole life: the owner gets a warehouse approved and publishes
 * goods, a neighbour buys and collects them, returns them and is refunded. Each function plays one
 * side on its own phone, and the scenario runs them in the only order that works. They are linked
 * by the state of the platform, by the two names below, and by the page that a phone was left on.
 */
import assert from 'node:assert/strict'
import { byText } from './browser'
import { openPhone, scenario, type Phone } from './scenario'
import { addSpecification, fillSkus, pickFile, top } from './steps'

/**
 * These names are typed into forms and later used to find the warehouse and the goods, so both
 * sides must share them.
 */
const WAREHOUSE = '清波自云仓'
const GOODS = '手工桂花糕'
/** How long the platform takes to review something. */
const REVIEW_MS = 7000

const confirm = ({ page }: Phone) => page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()

async function applyForWarehouse(owner: Phone) {
  const { page } = owner
  await owner.open('/pagesA/warehouse/application')
  await owner.tap('立即申请')
  await owner.tap('同意')
  await owner.tap('同意协议')
  // Here the tap opens the file picker at once, without asking for album or camera, so pickFile is
  // enough.
  for (const side of ['正面', '反面']) await pickFile(owner, byText(page, `上传${side}`))
  for (const [placeholder, text] of Object.entries({
    请输入姓名: '林夏',
    请输入身份证号: '33010619900307002X',
    请输入手机号: '13800000001',
  }))
    await owner.type(placeholder, text)
  await owner.tap('添加自云仓')
  await owner.type('请输入仓库名称', WAREHOUSE)
  await owner.type('请输入仓库大小', '80平方米')
  await owner.tap('仓库地址')
  // From the largest region to the smallest, since each choice leads to the next list.
  for (const region of ['浙江省', '杭州市', '上城区']) await owner.tap(region)
  await owner.tap('经营范围')
  await page.getByRole('dialog').getByRole('radio').first().tap()
  // The map replaces the form, which must come back complete.
  await owner.tap('详细地址')
  await owner.tap('使用此地址')
  await owner.tap('区')
  for (const at of [0, 1, 2]) await pickFile(owner, top(page).getByText('添加照片').nth(at))
  await owner.tap('确定')
  await owner.see('审核中…')
  // publishGoods opens the warehouse next, which has to be approved by then.
  await page.waitForTimeout(REVIEW_MS)
}

async function publishGoods(owner: Phone) {
  await owner.open('/pagesA/warehouse/myStore/advance')
  await owner.tap(WAREHOUSE)
  await owner.tap('新增商品')
  await owner.type('请输入商品名称', GOODS)
  await owner.tap('商品分类')
  for (const category of ['食品零食', '饼干糕点', '糕点']) await owner.tap(category)
  await owner.tap('保存')
  await owner.tap('添加商品规格')
  // Two values give two SKUs, which fillSkus then fills in together.
  await addSpecification(owner, '盒装', ['六块', '十二块'])
  await fillSkus(owner, { 请输入库存量: '10', 请输入预警量: '2', 请输入商品价格: '28' })
  await owner.type('请输入商品价格', '28')
  // Agrees with the table: two SKUs with a stock of 10 each make 20.
  await owner.type('请输入商品库存', '20')
  await owner.tap('提交审核')
  await owner.see('商品发布成功!运营商会尽快为您审核')
  await owner.page.waitForTimeout(REVIEW_MS)
}

async function buyNearby(buyer: Phone) {
  const { page } = buyer
  await buyer.open('/pagesA/warehouse/index')
  await buyer.see('浙江省杭州市')
  await buyer.tap(WAREHOUSE)
  await buyer.tap('食品零食')
  await top(page).locator('article', { hasText: GOODS }).getByText('选规格').tap()
  await buyer.tap('十二块')
  await buyer.see('已选：十二块')
  await buyer.tap('加入购物车')
  await buyer.tap('去结算')
  await buyer.see('提货人：')
  // A reload must not lose anything.
  await page.reload()
  await buyer.see(GOODS)
  // The first attempt is made without a person to collect the goods, and must be refused with the
  // message below.
  await buyer.tap('确认订单')
  await buyer.see('请填写提货人')
  await buyer.tap('提货人：')
  await buyer.tap('添加提货人')
  await buyer.type('请输入收件人', '王小明')
  await buyer.type('请输入手机号', '13912345678')
  await buyer.tap('保存')
  await buyer.see('已设为默认')
  await page.goBack()
  await buyer.see('王小明 139****45678')
  await page.getByRole('button', { name: '确认订单' }).tap()
  await buyer.see('余额')
  await buyer.tap('微信支付')
  // Covered pages stay in the document and may hold a button of the same name, so the last visible
  // one is taken.
  await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
  await buyer.tap('支付成功')
  await buyer.tap('查看订单')
  await buyer.tap('自云仓订单')
  await buyer.tap(GOODS)
  await buyer.see('备货中')
  // The scenario reads this address right afterwards to come back to the order, so it must contain
  // the order number.
  assert.match(buyer.address(), /^\/pagesA\/warehouse\/payMent\?orderNumber=W\d+$/)
  await buyer.see('王小明 139****45678')
}

async function handOver(owner: Phone) {
  await owner.open('/pagesA/warehouse/myStore/orderList?status=1')
  await owner.tap('一键备货')
  await owner.see('备货完成')
  // The next button appears at the same place, and ignores a hasty tap.
  await owner.page.waitForTimeout(1000)
  await owner.tap('一键自提')
  await owner.see('自提成功')
}

/**
 * Starts on the order that buyNearby left open. The reload fetches the state that the owner's
 * phone has changed in the meantime.
 */
async function askForReturn(buyer: Phone) {
  await buyer.page.reload()
  await buyer.see('交易完成')
  await buyer.tap('申请售后')
  await buyer.tap('十二块')
  await buyer.tap('申请售后')
  await buyer.tap('退货退款（已提货）')
  await buyer.tap('退款原因')
  await buyer.tap('不喜欢/不想要了')
  await buyer.tap('确定')
  await buyer.type('补充描述', '买多了')
  await pickFile(buyer, byText(buyer.page, '上传凭证'))
  await buyer.page.getByRole('button', { name: '提交', exact: true }).filter({ visible: true }).last().tap()
  await buyer.see('提交成功')
}

/**
 * Agreeing and confirming the receipt are two separate actions. The refund is checked only after
 * the wait at the end.
 */
async function agreeToReturn(owner: Phone) {
  await owner.open('/pagesA/warehouse/myStore/orderList?status=7')
  await owner.tap('同意退货')
  await confirm(owner)
  await owner.tap('确认收货')
  await owner.see('已确认收货')
  await owner.page.waitForTimeout(REVIEW_MS)
}

scenario(
  'opens a cloud warehouse and sells to a neighbour',
  async (buyer) => {
    // The owner's phone takes its origin from the address of this page, so the page is opened
    // first.
    await buyer.open('/pagesA/warehouse/index')
    const {
      phone: owner,
      errors,
      close,
    } = await openPhone(buyer.page.context().browser()!, new URL(buyer.page.url()).origin, { as: 'seller' })
    try {
      await applyForWarehouse(owner)
      await publishGoods(owner)
      await buyNearby(buyer)
      // Kept because askForReturn leads away from the order, and the refund is checked there at
      // the end.
      const order = buyer.address()
      await handOver(owner)
      await askForReturn(buyer)
      await agreeToReturn(owner)
      await buyer.open(order)
      await buyer.see('已退款')
      // Covers the owner's phone, over the whole scenario.
      assert.deepEqual(errors, [])
    } catch (error) {
      // Taken while the owner's phone is still open, as the finally block closes it.
      await owner.page.screenshot({ path: '.cache/shots/e2e-warehouse-owner.png' })
      throw error
    } finally {
      await close()
    }
  },
  { as: 'new' },
)
