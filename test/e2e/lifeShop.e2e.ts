import assert from 'node:assert/strict'
import { openPhone, scenario, type Phone } from './scenario'
import { pickFile, top } from './steps'

const inDialog = async ({ page, waitUntilIdle }: Phone, button: string) => {
  await page.getByRole('dialog').getByRole('button', { name: button, exact: true }).last().tap()
  await waitUntilIdle()
}

/** Buys one item from the balance, and opens the order. */
async function buy(buyer: Phone, prodId: number) {
  const { page } = buyer
  await buyer.open(`/pagesA/lifeServices/dish/index?shopId=1&prodId=${prodId}`)
  await buyer.tap('立即抢购')
  await buyer.waitUntilIdle()
  await buyer.tap('立即支付')
  await buyer.tap('可用余额')
  await page.getByRole('button', { name: '支付', exact: true }).filter({ visible: true }).last().tap()
  await buyer.see('支付成功 ￥')
  await page.getByRole('button', { name: '查看订单' }).filter({ visible: true }).last().tap()
  await buyer.see('订单详情')
  await buyer.waitUntilIdle()
}

async function bookForTomorrow(buyer: Phone) {
  await buyer.tap('预约上门时间')
  await buyer.page.getByRole('tab', { name: '明天' }).tap()
  await top(buyer.page).getByRole('radio').first().tap()
  await buyer.tap('提交')
  await buyer.see('预约结果')
}

async function acceptInvitation(employee: Phone) {
  await employee.open('/pages/mine/index')
  await employee.tap('员工接单')
  await inDialog(employee, '同意')
}

async function assign(merchant: Phone, name: string, customer: string) {
  await merchant.open('/pagesA/lifeServicesSeller/index')
  const order = top(merchant.page).locator('article', { hasText: customer })
  await order.getByRole('button', { name: '处理', exact: true }).tap()
  await merchant.page.getByRole('dialog').getByText(name).first().tap()
  await inDialog(merchant, '分配')
  await merchant.see('分配成功')
}

async function typeCode(phone: Phone, area: string, code: string) {
  await phone.open(`/pagesA/${area}/scanByHand`)
  await phone.page.getByLabel('请输入验券码').fill(code)
  await phone.tap('确定')
  await phone.see('验券成功')
}

/** On a phone without a camera, the code can be typed. */
async function scanCode(merchant: Phone, code: string) {
  await merchant.open('/pagesA/lifeServicesSeller/mine')
  await merchant.tap('扫码验券')
  await merchant.tap('输入内容')
  await merchant.type('请输入码的内容', JSON.stringify({ code }))
  await merchant.tap('确定')
  await merchant.see('验券成功')
}

async function doJob(employee: Phone, code: string) {
  await typeCode(employee, 'lifeServicesStaff', code)
  await employee.open('/pagesA/lifeServicesStaff/index')
  await employee.tap('进行中')
  for (const [button, words] of [
    ['确定服务', '已到门口'],
    ['结束服务', '打扫完了'],
  ] as const) {
    await employee.tap(button)
    const report = employee.page.getByRole('dialog')
    await report.getByRole('textbox').fill(words)
    await pickFile(employee, report.getByRole('button', { name: '上传凭证' }))
    await inDialog(employee, '确定')
    await employee.see('操作成功')
  }
}

scenario(
  'a life service is booked, done and confirmed',
  async (merchant) => {
    await merchant.open('/pagesA/lifeServicesSeller/index')
    const browser = merchant.page.context().browser()!
    const { origin } = new URL(merchant.page.url())
    const { phone: buyer, errors, close } = await openPhone(browser, origin)
    const { phone: employee, errors: staffErrors, close: closeStaff } = await openPhone(browser, origin, { as: 'new' })
    const codeOf = async () => /\d{8,}/.exec(await top(buyer.page).locator('.code').first().innerText())![0]
    try {
      await acceptInvitation(employee)
      await buy(buyer, 1001)
      await bookForTomorrow(buyer)
      await assign(merchant, '新来的朋友', '陈默')
      await buyer.tap('查看订单')
      await doJob(employee, await codeOf())
      await buyer.page.reload()
      await buyer.tap('确认完成')
      await inDialog(buyer, '确认')
      await buyer.see('服务已完成')

      await buy(buyer, 1012)
      await typeCode(merchant, 'lifeServicesSeller', await codeOf())
      await buy(buyer, 1012)
      await scanCode(merchant, await codeOf())
      assert.deepEqual([...errors, ...staffErrors], [])
    } catch (error) {
      await buyer.page.screenshot({ path: '.cache/shots/e2e-lifeShop-buyer.png' })
      await employee.page.screenshot({ path: '.cache/shots/e2e-lifeShop-staff.png' })
      throw error
    } finally {
      await close()
      await closeStaff()
    }
  },
  { as: 'seller' },
)
