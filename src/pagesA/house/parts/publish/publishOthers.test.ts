import { expect, test } from 'vitest'
import type { HouseIlk } from '@/api/houseListings'
import { nav } from '@/kit/nav'
import { demoUser } from '~platform/domains/people/records'
import { listingsOf } from '~platform/domains/housing/records/listings'
import { makePicture } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { tickedNames } from './options'
import { toDraft } from './release'

/** Labels to tap, and texts to type by field. */
type Steps = (string | Record<string, string>)[]

async function fill(screen: Screen, steps: Steps) {
  for (const step of steps)
    if (typeof step === 'string') await screen.tap(step)
    else for (const [label, text] of Object.entries(step)) await screen.type(label, text)
}

/** Chooses options by row, because several rows have the same options. */
async function choose(screen: Screen, options: Record<string, string>) {
  for (const [row, option] of Object.entries(options))
    await screen.tap(
      screen.queryAll(`[role=radiogroup][aria-label="${row}"] > button`).find(({ textContent }) => textContent!.trim() === option)!,
    )
}

async function upload(screen: Screen, box: string | Element, ...names: string[]) {
  await screen.tap(box)
  await screen.pick(...names.map(makePicture))
}

async function release(screen: Screen) {
  await screen.tap('下一步')
  for (const box of ['房本原件首页', '房本原件信息页']) await upload(screen, box, 'deed')
  await screen.tap('提交')
  await screen.see('认证信息正在审核')
}

/** The seller's newest listing, as its form would show it. */
function readNewest({ platform }: Screen, ilk: HouseIlk) {
  const { id, release } = platform.db(listingsOf[ilk]).list({ ownerId: demoUser.seller }).at(-1)!
  const { houseTipList, houseFacilityList, ...draft } = toDraft({ ...release, ilk, properties: { ...release.properties, id } })
  return { ...draft, tags: tickedNames(houseTipList), facilities: tickedNames(houseFacilityList) }
}

/** Texts of the listing's cards above the facilities, without white space, and the facilities it has. */
async function readDetail(screen: Screen, page: string, ilk: HouseIlk) {
  nav.push(`/pagesA/house/categoryPage/${page}/detail`, { id: readNewest(screen, ilk).id, type: ilk })
  await screen.see('查看周边设施')
  const cards = screen.queryAll('.cards > section').map(({ textContent }) => textContent!.replace(/\s+/g, ''))
  const ticked = screen.queryAll('li').filter((item) => item.querySelector('[alt=有]'))
  return [
    ...cards.slice(
      0,
      cards.findIndex((card) => card.startsWith('基础设施')),
    ),
    ticked.map(({ textContent }) => textContent!.trim()),
  ]
}

const region = ['当前城市', '浙江省', '杭州市', '西湖区']
const picture = expect.stringContaining('/uploads/')
const common = {
  id: expect.anything(),
  publishType: 1,
  papers: { houseBookIndexPageImg: picture, houseBookInfoPageImg: picture },
  areaString: ['浙江省', '杭州市', '西湖区'],
  areaIds: [330000, 330100, 330106],
}

test('publishes a second-hand home with every field of its form', async () => {
  const screen = await openPage('/pagesA/house/add/index', { as: 'seller' })
  await fill(screen, [
    '二手房售卖',
    { 房源标题: '带院子的老房子' },
    ...region,
    { 小区: '秋香苑', 建筑面积: '76.5' },
    '楼栋号', { 楼栋: '7', 单元: '2' }, '确认',
    { 所在楼层: '1', 总楼层: '6' },
    '户型', '3室', '2厅', '1卫', '确定',
    '房源类型', '平房', '确认',
    { 房本年限: '0', 售价: '2350000' },
    '学区名额', '无学区', '确认',
    '房源设施', '冰箱', '暖气', '确定',
    '+ 添加房源标签', '送花园', '急售', '确定',
    { 房源描述: '院子里有枇杷树' },
  ]) // prettier-ignore
  await choose(screen, { 朝向: '北', 装修情况: '毛坯', 满五唯一: '不满足', 权属人: '代理', 房源状态: '租客在住' })
  const [inside, plan, outside] = screen.queryAll('button').filter(({ textContent }) => textContent!.includes('添加图片'))
  await upload(screen, inside!, 'a', 'b')
  await upload(screen, plan!, 'c')
  await upload(screen, outside!, 'd')
  await release(screen)
  expect(readNewest(screen, 'sale')).toEqual({
    ...common,
    type: 'sell',
    title: '带院子的老房子',
    communityName: '秋香苑',
    areaSize: '76.5',
    buildingNumber: '7栋2单元',
    floor: '1',
    totalFloor: '6',
    room: 3,
    living: 2,
    bath: 1,
    propertyType: 4,
    orientation: '北',
    decoration: 3,
    viewHouseTimeText: '随时看房',
    viewHouseTimeTemplate: [],
    propertyAge: '0',
    price: '2350000',
    isFullFiveUnique: 0,
    schoolZone: '无学区',
    ownerType: '代理',
    propertyStatus: '租客在住',
    facilities: ['冰箱', '暖气'],
    houseImgList: [],
    houseDetailImgList: [picture, picture],
    houseTypeImgList: [picture],
    exteriorImgList: [picture],
    tags: ['送花园', '急售'],
    describe: '院子里有枇杷树',
  })
  await screen.tap('查看我的房源')
  await screen.see('带院子的老房子')
  expect(await readDetail(screen, 'used', 'sale')).toEqual([
    '待审核，仅您自己可见带院子的老房子235万元送花园急售30719元/m²单价3室2厅1卫房型76.5m²建筑面积位于秋香苑查看周边设施',
    '基础信息权属代理类型平房楼层1层（共6层）年代0年朝向北学区名额无学区装修毛坯房源状态租客在住满五唯一不满足',
    ['冰箱', '暖气'],
  ])
})

test('publishes a shop for rent with its transfer fee', async () => {
  const screen = await openPage('/pagesA/house/add/index', { as: 'seller' })
  await fill(screen, ['发布商铺/写字楼', '确认'])
  await screen.see('商铺/写字楼出租')
  await fill(screen, [
    { 房源标题: '转角的花店' },
    ...region,
    { 地址: '桂花路8号', 所在楼层: '1', 总楼层: '3' },
    '商铺类型', '临街门店', '确认',
    { 建筑面积: '45.5' },
    '面宽/层高/进深', '5', '确认', '层高', '3', '.', '5', '进深', '1', '2', '确认',
    '是', { 转让费: '2.0125' },
    { 租金: '6500', 水费: '4.1025', 电费: '0.9134' },
    '押付方式', '2', '确认', '付', '3', '确认',
    '起租期/免租期', '2个月', '免租期 0个月', '1个月', '确认',
    '房源设施', '上水', '扶梯', '确定',
    '+ 添加房源标签', '临街旺铺', '近地铁', '确定',
    { 房源描述: '带全部花架' },
  ]) // prettier-ignore
  await upload(screen, '添加文件', 'a', 'b')
  await release(screen)
  expect(screen.toasts()).toEqual(['请填写完整数据', '请完整填写支付方式'])
  expect(readNewest(screen, 'rent')).toEqual({
    ...common,
    type: 'rentShop',
    title: '转角的花店',
    address: '桂花路8号',
    areaSize: '45.5',
    rent: '6500',
    depositMonth: '2',
    payMonth: '3',
    rentPeriod: 2,
    freePeriod: 1,
    storeInfo: {
      floor: '1',
      totalFloor: '3',
      storeType: 4,
      cubicContent: { width: '5', height: '3.5', depth: '12' },
      isTransferId: 1,
      transferFee: '2.0125',
      waterBill: '4.1025',
      electricityBill: '0.9134',
    },
    officeInfo: {},
    facilities: ['上水', '扶梯'],
    houseImgList: [picture, picture],
    tags: ['临街旺铺', '近地铁'],
    describe: '带全部花架',
  })
  expect(await readDetail(screen, 'office', 'rent')).toEqual([
    '待审核，仅您自己可见转角的花店6500元/月(押2付3)临街旺铺近地铁4.76元/m²/天单价45.5m²建筑面积临街门面类型位于桂花路8号查看周边设施',
    '基础信息咨询了解更多楼层1支付押2付3转让费20125元租期起租期2个月,免租期1个月费用电费0.9134元/度,水费4.1025元/吨规格面宽5米,层高3.5米,进深12米',
    ['上水', '扶梯'],
  ])
})

test('each dimension of a shop has its own limit', async () => {
  const screen = await openPage('/pagesA/house/add/building/index?id=1', { as: 'seller' })
  const tooMuch = ['1', '2', '3', '4']
  await fill(screen, ['面宽/层高/进深', '面宽', ...tooMuch, '层高', ...tooMuch, '进深', ...tooMuch, '确认'])
  await screen.see('999m/99m/999m')
})

test('switching from shop to office keeps the common fields, and clears the facilities', async () => {
  const screen = await openPage('/pagesA/house/add/building/index?id=2', { as: 'seller' })
  await fill(screen, [
    { 房源标题: '江景办公室' },
    ...region,
    { 地址: '滨江云座', 建筑面积: '120' },
    '房源设施', '上水', '确定',
    '写字楼',
    { 所在楼层: '9', 总楼层: '20' },
    '类型', '商务公寓', '确认',
    { 得房率: '71', 售价: '300.5678' },
    '房源设施', '宽带', '确定',
    '+ 添加房源标签', '灵活分割', '确定',
  ]) // prettier-ignore
  await choose(screen, { 装修情况: '简装', 是否分割: '是', 是否注册: '否' })
  await upload(screen, '添加文件', 'a')
  await release(screen)
  expect(readNewest(screen, 'sale')).toEqual({
    ...common,
    type: 'selloffice',
    title: '江景办公室',
    address: '滨江云座',
    areaSize: '120',
    storeInfo: { isTransferId: 2 },
    officeInfo: {
      floor: '9',
      totalFloor: '20',
      officeType: 5,
      decoration: 2,
      efficiencyRate: '71',
      isSplit: 1,
      isRegister: 2,
      price: '300.5678',
    },
    facilities: ['宽带'],
    houseImgList: [picture],
    tags: ['灵活分割'],
  })
  expect(await readDetail(screen, 'office', 'sale')).toEqual([
    '待审核，仅您自己可见江景办公室300.5678万元灵活分割25047元/m²单价120m²建筑面积商务公寓类型位于滨江云座查看周边设施',
    '基础信息咨询了解更多楼层9(总楼层20)装修简装得房率71%注册不可注册分割可分割',
    ['宽带'],
  ])
})

test('checks the form for a business transfer, then offers to publish the shop instead', async () => {
  const screen = await openPage('/pagesA/house/add/building/businessTransfer?label=生意转让', { as: 'seller' })
  expect(screen.query('h1')?.textContent).toBe('生意转让')
  await fill(screen, [
    { 房源标题: '转让带客源的面馆', 地址: '桂花路8号' },
    '商铺类型', '档口摊位', '确认',
    { 建筑面积: '45.5', 转让费: '0.4883', 租金: '6500' },
    '起租期/免租期', '确认',
    { 姓名: '林夏', 电话: '0006100001' },
    '+ 添加房源标签', '可做餐饮', '确定',
    '押付方式', '2', '付', '3', '确认',
  ]) // prettier-ignore
  await screen.see('1个月/0个月')
  expect(screen.query<HTMLInputElement>('[aria-label=转让费]')!.value).toBe('0.4883')
  await screen.tap('下一步')
  await choose(screen, { 商铺性质: '二手商铺' })
  await screen.tap('下一步')
  await upload(screen, '添加文件', 'a')
  await screen.tap('下一步')
  expect(screen.toasts()).toEqual(['请选择商铺性质', '请上传房源图片'])
  await screen.see('生意转让暂未开放发布')
  await screen.tap('发布商铺')
  expect(screen.route()).toEqual({ path: '/pagesA/house/add/building/index', query: { id: '1', label: '商铺/写字楼出租' } })
})
