import { expect, test } from 'vitest'
import { createPlatform } from '~platform/index'
import { certifications } from '~platform/domains/housing/records/people'
import { listingsOf } from '~platform/domains/housing/records/listings'
import { demoUser } from '~platform/domains/people/records'
import { openPage, type Screen } from '~test/page'

const office = (page: string) => `/pagesA/house/mine/business/${page}`

test('the back office of a new agency shows its name and links to every page', async () => {
  const platform = createPlatform()
  const [{ papers }] = platform.db(certifications).list({ userId: demoUser.seller, kind: 'agency' }) as [never]
  platform.db(certifications).add({
    userId: demoUser.newcomer,
    kind: 'agency',
    status: 2,
    text: '',
    papers: { ...(papers as object), licenseCName: '城北房产' } as never,
  })
  const screen = await openPage(office('intermediary/index'), { as: 'new', platform })
  await screen.see('城北房产')
  await screen.see('管理员')
  const links = {
    我要出租: ['/pagesA/house/add/rent/index', { isBusiness: 'true' }],
    二手房出售: ['/pagesA/house/add/sell/usedHouse', { isBusiness: 'true' }],
    商办出租: ['/pagesA/house/add/building/index', { isBusiness: 'true', id: '1', label: '商铺/写字楼出租' }],
    商办出售: ['/pagesA/house/add/building/index', { isBusiness: 'true', id: '2', label: '商铺/写字楼出售' }],
    房源管理: [office('intermediary/houseManagement/index'), {}],
    看房管理: [office('intermediary/prebookManage/index'), {}],
    员工管理: [office('intermediary/employee/index'), {}],
    用户评价: [office('intermediary/evaluate/index'), {}],
  }
  for (const [name, [path, query]] of Object.entries(links)) {
    await screen.tap(name)
    expect(screen.route()).toEqual({ path, query })
    await screen.back()
  }
  await screen.tap('切换用户页面')
  expect(screen.route().path).toBe('/pagesA/house/mine/index')
})

test.each([
  [2, '城北房产'],
  [3, '我的主页'],
  [4, '我的主页'],
] as const)('with a certification in state %i the back office shows the name %s', async (status, organisation) => {
  const platform = createPlatform()
  const papers = { licenseCName: '城北房产' } as never
  platform.db(certifications).add({ userId: demoUser.newcomer, kind: 'agency', status, text: '', papers })
  const screen = await openPage(office('intermediary/index'), { as: 'new', platform })
  await screen.see('管理员')
  expect(/城北房产|我的主页/.exec(screen.text())?.[0]).toBe(organisation)
})

test('an agency sees and manages the listings it has published as a business', async () => {
  const screen = await openPage(office('intermediary/houseManagement/index'), { as: 'seller' })
  const own = screen.platform.db(listingsOf.rent).list({ ownerId: demoUser.seller })
  const titles = (publishType: number) =>
    own.flatMap(({ release: { properties } }) => (properties.publishType === publishType ? properties.title! : []))
  for (const title of titles(2)) await screen.see(title)
  for (const title of titles(1)) expect(screen.text()).not.toContain(title)

  const shown = own.find(({ status, release }) => status === 2 && release.properties.publishType === 2)!
  await screen.tap('展示中')
  await screen.tap('立即下架', { near: shown.release.properties.title })
  await screen.tap('确定下架')
  expect(shown.status).toBe(5)
  await screen.tap('出售')
  await screen.tap('已下架')
  expect(screen.sent.last('/house/businessReleaseSaleList/1/10')?.body).toEqual({ propertyStatus: [5], publishTypes: [2] })
})

test('shows the permissions of one employee at a time, and the back key closes whatever is open', async () => {
  const screen = await openPage(office('company/employee/index'), { as: 'seller' })
  const rights = () => screen.queryAll('[role=checkbox]').map((box) => `${box.textContent!.trim()} ${box.getAttribute('aria-checked')}`)
  await screen.tap('示例员工1的权限')
  await screen.tap(screen.queryAll('[role=checkbox]')[1]!)
  expect(rights()).toEqual(['楼盘管理 true', '员工管理 true'])
  await screen.tap('示例员工2的权限')
  expect(rights()).toEqual(['楼盘管理 true', '员工管理 false'])
  await screen.back()
  expect(rights()).toEqual([])
  await screen.tap('移除示例员工2')
  await screen.see('确定要移除 示例员工2 吗？')
  await screen.tap('确定')
  await screen.see('已添加（2人）')
  await screen.gone('示例员工2')
  await screen.tap('添加员工')
  await screen.back()
  await screen.gone('确认添加')
  expect(screen.route().path).toBe(office('company/employee/index'))
})

test('towers can be added and renamed, and each press of the back key closes one layer', async () => {
  const screen = await openPage(office('company/buildingManage/buildingInfo'), { as: 'seller' })
  const towers = () => screen.queryAll('[role=option]').map(({ textContent }) => textContent!.trim())
  const field = (name: string) => screen.tap(screen.query(`button[aria-label="${name}"]`)!)
  await field('分期')
  await field('楼栋')
  await screen.tap('添加楼栋')
  await screen.tap('确认添加')
  expect(screen.toasts().at(-1)).toBe('请输入楼栋名称')
  await screen.type('请输入楼栋名称', '临湖栋')
  await screen.tap('确认添加')
  expect(towers()).toEqual(['1栋', '2栋', '3栋', '临湖栋'])
  await screen.tap('管理楼栋')
  await screen.type('请输入楼栋名称', '首栋')
  await screen.tap('保存信息')
  await screen.see('房源列表 - 首栋')

  await screen.tap('管理楼栋')
  await screen.tap('删除楼栋')
  for (const text of ['确认删除', '保存信息', '添加楼栋']) {
    await screen.see(text)
    await screen.back()
    await screen.gone(text)
  }
  await screen.tap('801')
  await screen.tap('编辑房源')
  await screen.see('共6套房源')
  expect(screen.queryAll('[role=dialog]')).toHaveLength(1)
  await screen.back()
  await screen.tap('删除房源')
  await screen.see('共5套房源')
  await screen.gone('801')
})

test('opens one list at a time for tower and floor, and the back key closes it', async () => {
  const screen: Screen = await openPage(office('company/index'), { as: 'seller' })
  await screen.tap('查看详情')
  const field = (name: string) => screen.query(`button[aria-label="${name}"]`)!
  await screen.tap(field('楼栋'))
  await screen.tap(field('楼层'))
  await screen.tap('7层')
  expect([field('楼栋').textContent, field('楼层').textContent]).toEqual(['1栋', '7层'])
  await screen.tap(field('楼栋'))
  await screen.back()
  expect(screen.queryAll('[role=option]')).toEqual([])
  await screen.back()
  expect(screen.route().path).toBe(office('company/index'))
})
