import assert from 'node:assert/strict'
import { openPhone, scenario, type Phone } from './scenario'
import { pickFile, top } from './steps'

const sheetOf = ({ page }: Phone) => page.getByRole('dialog').filter({ visible: true })

/** Enters figures on a number pad, each in its own box. */
async function press(phone: Phone, figures: Record<string, string>) {
  for (const [name, digits] of Object.entries(figures)) {
    await sheetOf(phone).getByRole('radio', { name }).tap()
    for (const digit of digits) await sheetOf(phone).getByRole('button', { name: digit, exact: true }).tap()
  }
  await phone.tap('确认')
}

async function describeFlat(landlord: Phone) {
  const { page, tap, type } = landlord
  const fill = (label: string, text: string) => top(page).getByLabel(label, { exact: true }).fill(text)
  const choose = (row: string, option: string) =>
    top(page).getByRole('radiogroup', { name: row }).getByRole('radio', { name: option, exact: true }).tap()

  await fill('房源标题', '桂花树下的两居室')
  await tap('选择城区名称')
  for (const region of ['浙江省', '杭州市', '西湖区']) await tap(region)
  await fill('小区', '秋香苑')
  await fill('房屋面积', '76.5')
  await top(page).getByRole('button', { name: '户型' }).tap()
  for (const rooms of ['2室', '1厅', '1卫']) await sheetOf(landlord).getByText(rooms, { exact: true }).tap()
  await tap('确定')
  await landlord.see('2房1厅1卫')
  await choose('朝向', '南')

  await choose('入住时间', '随时')
  for (const [label, amount] of Object.entries({ 租金: '4300', 物业费: '280', 水费: '3.1', 电费: '0.56' })) await fill(label, amount)
  await top(page).getByRole('button', { name: '支付方式' }).tap()
  await press(landlord, { 押: '1', 付: '3' })
  await landlord.see('押1付3')
  await choose('最短租期', '6个月')

  await top(page).getByRole('button', { name: '房源设施' }).tap()
  await tap('洗衣机')
  await tap('电梯')
  await tap('确定')
  await landlord.see('已添加 2 个')
  await pickFile(landlord, top(page).getByRole('button', { name: '添加文件' }))
  await tap('+ 添加房源标签')
  await tap('近地铁')
  await tap('确定')
  await type('核心亮点...', '窗外就是桂花树')
}

scenario(
  'publishes a flat for rent, and another user finds it',
  async (landlord) => {
    const { page, tap } = landlord
    await landlord.open('/pagesA/house/add/index')
    await tap('我要出租')
    await describeFlat(landlord)
    await tap('下一步')
    await pickFile(landlord, top(page).getByRole('button', { name: '房本原件首页' }))
    await pickFile(landlord, top(page).getByRole('button', { name: '房本原件信息页' }))
    await tap('提交')
    await landlord.see('认证信息正在审核')
    await page.waitForTimeout(7000)

    const seeker = await openPhone(page.context().browser()!, new URL(page.url()).origin, { as: 'buyer' })
    try {
      const { phone } = seeker
      // The home page finds the user's position.
      await phone.open('/pagesA/house/index')
      await phone.tap('小区/地铁/商圈/通勤地')
      await top(phone.page).locator('input').first().fill('秋香苑')
      await phone.tap('搜索')
      await phone.tap('桂花树下的两居室')
      for (const text of ['2室1厅1卫', '76.5', '4300', '近地铁', '洗衣机']) await phone.see(text)
      assert.match(phone.address(), /^\/pagesA\/house\/categoryPage\/rent\/detail/)
    } finally {
      await seeker.close()
    }
  },
  { as: 'seller' },
)
