import { expect, test } from 'vitest'
import { findError } from '@/components/form/formCheck'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { warehouseApplicationRecords } from '~platform/domains/mall/records/stores'
import { makePicture } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { changeRegion, chooseLevel, newWarehouse, newWarehouseForm, warehouseRules, type WarehouseForm } from './parts/warehouseForm'

const path = (...names: string[]) => names.map((name, at) => ({ id: at + 1, name, level: (at + 1) as 1, sortCode: 'A' }))

function completeForm(change: Partial<WarehouseForm> = {}): WarehouseForm {
  const item = {
    ...newWarehouse([]),
    businessName: '茶仓',
    area: '80平',
    ownership: ['/a.png'],
    storeBannerId: ['/b.png'],
    images: ['/c.png', '/d.png'],
  }
  changeRegion(item, path('浙江省', '杭州市', '西湖区', '北山街道'))
  item.addressInfo.info = '文苑路1号'
  chooseLevel(item, 1)
  return {
    ...newWarehouseForm(),
    idCard: '/1.png',
    idCard2: '/2.png',
    mobile: '13800000001',
    name: '林夏',
    idNumber: '3301',
    warehouses: [item],
    ...change,
  }
}

test.each([
  [{}, undefined],
  [{ warehouses: [], idCard: '' }, '请添加自云仓内容'],
  [{ idCard2: '', mobile: '' }, '请上传身份证照片'],
  [{ mobile: '' }, '手机号格式错误'],
  [{ mobile: '16612345678', phoneCode: '+852' }, '手机号格式错误'],
  [{ name: '', idNumber: '' }, '请填写联系人姓名'],
])('checks an application with %o', (change, message) => {
  expect(findError(completeForm(change), warehouseRules)?.message).toBe(message)
})

test('a new address replaces street and region, and numbers are not used twice', () => {
  const { warehouses } = completeForm()
  const [item] = warehouses
  expect(item).toMatchObject({ regionId: 2, addressInfo: { street_name: '北山街道' } })
  changeRegion(
    item!,
    path('上海市', '上海市').map((node) => ({ ...node, id: node.id + 10 })),
  )
  expect(item).toMatchObject({ regionId: 12, addressInfo: { city_name: '上海市', area_name: '', street_name: '', info: '文苑路1号' } })
  const three = [item!, { ...item!, index: 3 }]
  expect(newWarehouse(three).index).toBe(4)
})

test('keeps the form while the map is open, sends it, and shows the review on its record', async () => {
  const screen = await openPage('/pagesA/warehouse/application', { as: 'new' })
  await screen.tap('立即申请')
  await screen.tap('同意')
  await screen.see('还需阅读')
  await screen.see('同意协议')
  await screen.tap('同意协议')
  await screen.tap('添加自云仓')
  await screen.type('仓库名称', '拒绝茶仓')
  await screen.tap('省')
  expect(screen.toasts().at(-1)).toBe('请先选择仓库地址')
  await screen.tap('详细地址')
  expect(screen.route().path).toBe('/pagesA/map/app')
  Object.assign(
    globalStore.wareHouseData as object,
    completeForm({ warehouses: [{ ...completeForm().warehouses[0]!, businessName: '拒绝茶仓' }] }),
  )
  await screen.back()
  expect(screen.route()).toEqual({ path: '/pagesA/warehouse/applicationInfomation', query: { type: '1' } })
  expect(globalStore.wareHouseData).toBeNull()
  expect(screen.text()).toContain('文苑路1号')

  await screen.type('仓库大小', '')
  await screen.tap('确定')
  expect([screen.toasts().at(-1), screen.queryAll('.wrong .label').map(({ textContent }) => textContent)]).toEqual([
    '请将必填内容填写完整',
    ['仓库大小*'],
  ])
  await screen.type('仓库大小', '80平')
  await screen.tap('经营范围')
  const scope = screen.queryAll('[role=dialog] [role=radio]')[1]!
  const scopeName = scope.textContent!.trim()
  await screen.tap(scope)
  await screen.tap('确定')
  const { body } = screen.sent.last('/warehouse/apply')!
  expect(body.warehouses).toMatchObject([{ businessName: '拒绝茶仓', images: '/c.png,/d.png', regionId: 2 }])
  expect(JSON.stringify(body)).not.toMatch(/"index"|myHouseNumberCloseIndex/)
  await screen.see(/拒绝茶仓[^]*审核中…/)
  screen.platform.schedule.advance(6000)
  await screen.tap('拒绝茶仓')
  expect(screen.text()).toMatch(new RegExp(`经营范围\\s*${scopeName}`))
  expect(screen.text()).toMatch(/自云仓入驻认证审核失败，名称与证件信息不一致[^]*浙江省杭州市西湖区北山街道[^]*重新提交/)
})

test('a place from the map sets the region, which is not repeated in the address', async () => {
  const screen = await openPage('/pagesA/warehouse/applicationInfomation', { as: 'new' })
  await screen.tap('添加自云仓')
  await screen.tap('详细地址')
  const place = { type: '1', address: '浙江省杭州市西湖区清波巷649号', latitude: '30.2741', longitude: '120.1551' }
  await nav.redirect('/pagesA/warehouse/applicationInfomation', place)
  await screen.see('浙江省杭州市西湖区')
  await screen.settle()
  expect(screen.queryAll('.field').flatMap(({ textContent }) => /^(仓库|详细)地址\*(.+)/.exec(textContent!)?.[2] ?? [])).toEqual([
    '浙江省杭州市西湖区',
    '清波巷649号',
  ])
})

/** Opens the form with two warehouses filled in, as after the map. */
async function openFilledForm(): Promise<Screen> {
  const screen = await openPage('/pagesA/warehouse/application', { as: 'new' })
  const [item] = completeForm().warehouses
  const warehouses = [item!, { ...structuredClone(item!), index: 2, businessName: '米仓', storeBannerId: ['/e.png'] }]
  globalStore.wareHouseData = { ...completeForm({ warehouses }), myHouseNumberCloseIndex: 1 }
  nav.push('/pagesA/warehouse/applicationInfomation', { type: '1' })
  await screen.see('2号仓')
  return screen
}
const countWarehouses = (screen: Screen) => screen.platform.db(warehouseApplicationRecords).count()

test('applies once for two warehouses, although the reply was lost and the form is sent again from below the records', async () => {
  const screen = await openFilledForm()
  const before = countWarehouses(screen)
  screen.loseReply('/warehouse/apply')
  await screen.tap('确定')
  expect(screen.route().path).toBe('/pagesA/warehouse/applicationInfomation')
  await screen.tap('确定')
  await screen.see(/米仓[^]*茶仓/)
  await screen.back()
  await screen.tap('确定')
  await screen.see(/米仓[^]*茶仓/)
  expect(countWarehouses(screen) - before).toBe(2)
})

test.each([
  ['a first application', false],
  ['a change to an accepted application', true],
])('%s that never reached the server is sent by the next tap', async (_, hasApplied) => {
  const screen = await openFilledForm()
  if (hasApplied) {
    await screen.tap('确定')
    await screen.back()
    await screen.type('联系人姓名', '陈默')
  }
  const before = countWarehouses(screen)
  screen.fail('/warehouse/apply', { once: true })
  await screen.tap('确定')
  if (!hasApplied) screen.reply('/warehouse/getApply', { code: 200, data: {} }, { once: true })
  await screen.tap('确定')
  expect(countWarehouses(screen) - before).toBe(2)
})

test('tells those who have left the form that the application has arrived', async () => {
  const screen = await openFilledForm()
  const arrive = screen.hold('/warehouse/apply')
  await screen.tap('确定')
  await screen.back()
  await screen.tap('离开')
  await arrive()
  expect([screen.route().path, screen.toasts().at(-1)]).toEqual(['/pagesA/warehouse/application', '申请已提交'])
})

test('warns before the map if pictures are still being uploaded, because they would be lost', async () => {
  const screen = await openFilledForm()
  const arrive = screen.hold('/file/upload')
  await screen.tap(screen.queryAll('[aria-label=添加文件]')[2]!)
  await screen.pick(makePicture('仓库'))
  await screen.tap(screen.queryAll('.field').findLast(({ textContent }) => textContent!.startsWith('详细地址'))!)
  await screen.tap('继续等待')
  await arrive()
  expect(screen.queryAll('.tiles img')).toHaveLength(9)
})

test('choices that failed to load can be loaded again, without losing what was typed', async () => {
  const screen = await openPage('/pagesA/warehouse/applicationInfomation', {
    before: ({ fail }) => fail('/warehouse/prod/getCateTop', { once: true }),
  })
  await screen.tap('添加自云仓')
  await screen.type('仓库名称', '茶仓')
  await screen.tap('经营范围加载失败，点击重试')
  await screen.tap('经营范围')
  await screen.tap('生鲜水果')
  await screen.see('经营范围*生鲜水果')
  expect(screen.query<HTMLInputElement>('[placeholder=请输入仓库名称]')?.value).toBe('茶仓')
})
