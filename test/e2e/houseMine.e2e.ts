import { scenario } from './scenario'
import { pickFile, top } from './steps'

/** How long the operator takes to review a listing or a certification. */
const REVIEW_MS = 6500

scenario(
  'takes a listing down, publishes it again and edits it',
  async (landlord) => {
    const { page, tap, see } = landlord
    const show = async (state: string) => {
      await top(page).getByRole('tab', { name: state }).tap()
      await landlord.waitUntilIdle()
    }
    await landlord.open('/pagesA/house/index')
    await tap('我的')
    await tap('房源管理')
    await show('展示中')
    const title = (await top(page).locator('.own b').first().textContent())!
    const own = () => top(page).locator('.own', { hasText: title })
    const act = (name: string) => own().getByRole('button', { name, exact: true }).tap()

    await act('立即下架')
    await tap('确定下架')
    await own().waitFor({ state: 'detached' })
    await show('已下架')
    await act('重新上架')
    await own().waitFor({ state: 'detached' })
    await show('展示中')
    await act('编辑房源')
    await top(page).getByLabel('房源标题').fill(`${title} 新装修`)
    await tap('下一步')
    await tap('提交')
    await see('认证信息正在审核')

    await tap('查看我的房源')
    await own().getByText('待审核').waitFor()
    await page.waitForTimeout(REVIEW_MS)
    await show('展示中')
    await own().getByText(`${title} 新装修`).tap()
    await top(page).locator('h1', { hasText: '新装修' }).waitFor()
  },
  { as: 'seller' },
)

scenario(
  'an agency is certified',
  async (agent) => {
    const { page, tap, see, type } = agent
    await agent.open('/pagesA/house/mine/index')
    await tap('去认证')
    await tap('中介机构认证')
    await type('请输入机构名称', '城北房产经纪')
    await type('请输入法人姓名', '王新')
    await type('请输入对公银行账户', '6222000011112222')
    await type('请输入代码信息', '91330106MA2B0NEW1K')
    const papers = ['法人身份证人像面', '法人身份证国徽页', '营业执照/经营证明', '房地产经纪机构备案证明', '办公场所证明']
    for (const name of papers) await pickFile(agent, top(page).getByRole('button', { name }))
    await tap('确认')
    await see('入驻申请正在审核...')
    await page.waitForTimeout(REVIEW_MS)
    await tap('返回首页')
    await tap('我的')
    await tap('切换商家页面')
    await see('中介机构端页面')
  },
  { as: 'new' },
)
