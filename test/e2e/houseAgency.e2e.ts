import { scenario, type Phone } from './scenario'
import { pickFile, top } from './steps'

/** How long the operator takes to review a listing. */
const REVIEW_MS = 6500

async function openOffice({ tap }: Phone) {
  await tap('我的')
  await tap('切换商家页面')
  await tap('中介机构端页面')
}

const fill = async ({ page }: Phone, fields: Record<string, string>) => {
  for (const [label, text] of Object.entries(fields)) await top(page).getByLabel(label, { exact: true }).fill(text)
}
const choose = async ({ page }: Phone, options: Record<string, string>) => {
  for (const [row, option] of Object.entries(options))
    await top(page).getByRole('radiogroup', { name: row }).getByRole('radio', { name: option, exact: true }).tap()
}
const openRow = ({ page }: Phone, label: string) => top(page).getByRole('button', { name: label }).tap()

/** Fills in what every form asks for, and uploads the owner's documents. */
async function publishListing(agent: Phone, title: string, facility: string) {
  const { page, tap, see } = agent
  await fill(agent, { 房源标题: title, 地址: '桂花路8号', 建筑面积: '45' })
  await openRow(agent, '当前城市')
  for (const region of ['浙江省', '杭州市', '西湖区']) await tap(region)
  await openRow(agent, '房源设施')
  await tap(facility)
  await tap('确定')
  await pickFile(agent, top(page).getByRole('button', { name: '添加文件' }))
  await tap('+ 添加房源标签')
  await tap('近地铁')
  await tap('确定')
  await tap('下一步')
  await fill(agent, { 产权人姓名: '周明' })
  for (const paper of ['身份证人像面', '身份证国徽面', '房本原件首页', '房本原件信息页'])
    await pickFile(agent, top(page).getByRole('button', { name: paper }))
  await tap('提交')
  await see('认证信息正在审核')
}

scenario(
  'an agency publishes an office and a shop',
  async (agent) => {
    const { page, tap, see } = agent
    const sheet = page.getByRole('dialog').filter({ visible: true })
    await agent.open('/pagesA/house/index')
    await openOffice(agent)
    await see('林夏房产经纪')

    await tap('商办出租')
    await choose(agent, { 房源类型: '写字楼', 装修情况: '简装', 是否分割: '是', 是否注册: '否', 含物业费: '含有' })
    await openRow(agent, '类型')
    await sheet.getByText('确认', { exact: true }).tap()
    await fill(agent, { 得房率: '71', 租金: '8800' })
    await openRow(agent, '押付方式')
    for (const [name, digit] of Object.entries({ 押: '2', 付: '3' })) {
      await sheet.getByRole('radio', { name }).tap()
      await sheet.getByRole('button', { name: digit, exact: true }).tap()
    }
    await tap('确认')
    await publishListing(agent, '桂花路口的办公室', '宽带')

    await tap('返回首页')
    await openOffice(agent)
    await tap('商办出售')
    await openRow(agent, '商铺类型')
    await sheet.getByText('确认', { exact: true }).tap()
    await fill(agent, { 售价: '260' })
    await publishListing(agent, '桂花路口的花店', '上水')

    await page.waitForTimeout(REVIEW_MS)
    await tap('返回首页')
    await openOffice(agent)
    await tap('房源管理')
    const own = (title: string) => top(page).locator('.own', { hasText: title })
    await own('桂花路口的办公室').getByText('展示中').waitFor()
    await tap('出售')
    await own('桂花路口的花店').getByText('260万').waitFor()
    await own('桂花路口的花店').getByRole('button', { name: '立即下架' }).tap()
    await tap('确定下架')
    await own('桂花路口的花店').getByText('重新上架').waitFor()
  },
  { as: 'seller' },
)
