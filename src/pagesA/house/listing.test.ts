import { expect, test } from 'vitest'
import type { HouseIlk, ListingTagGroup } from '@/api/houseListings'
import type { HouseRelease } from '@/api/houseReleases'
import { createPlatform } from '~platform/index'
import { demoUser, users } from '~platform/domains/people/records'
import { listingsOf } from '~platform/domains/housing/records/listings'
import { openPage, type Screen } from '~test/page'
import { tabBarOpacity } from './parts/detail/tabBarOpacity'

const LISTING = 3
const facilities: ListingTagGroup[] = [
  { id: 1, name: '厨房', list: [{ id: 1, name: '灶台', select: true }, { id: 2, name: '烤箱', select: false }] },
  { id: 2, name: '客厅', list: [{ id: 1, name: '躺椅', select: true }] },
] // prettier-ignore

type Properties = Partial<HouseRelease['properties']>

/** Opens a listing with the given property values. */
async function openListing(kind: string, ilk: HouseIlk, properties: Properties, layout?: object) {
  const platform = createPlatform()
  const { release } = platform.db(listingsOf[ilk]).get(LISTING)!
  Object.assign(
    release.properties,
    { title: '桂香里', address: '桂香里小区', houseTipList: ['可养猫', '近河'], describe: '窗外有树' },
    properties,
  )
  if (layout) release.propertiesLayoutList = [layout]
  else delete release.propertiesLayoutList
  const screen = await openPage(`/pagesA/house/categoryPage/${kind}/detail?id=${LISTING}&type=${ilk}`, { platform })
  await screen.see('查看周边设施')
  return screen
}

/** Texts of the cards about the listing itself, without white space. */
function readCards(screen: Screen) {
  const cards = screen.queryAll('.cards > section').map(({ textContent }) => textContent!.replace(/\s+/g, ''))
  return cards.filter((card) => !/^(房东信息|房源核验|相关房源推荐)/.test(card))
}
const readMarks = (screen: Screen) => screen.queryAll('li').filter((item) => item.querySelector('[alt=有]')).map(({ textContent }) => textContent!.trim()) // prettier-ignore

test('a home for rent shows everything its publisher has entered', async () => {
  const rent = { rentalType: 2, depositMonth: 2, payMonth: 3, paymentCycle: 2, deposit: 8600, waterBill: 3.1, electricityBill: 0.57, leaseTerm: 6 } as const // prettier-ignore
  const screen = await openListing(
    'rent',
    'rent',
    {
      price: 4300,
      propertyType: 2,
      floor: 0,
      managementFee: 280,
      moveInDate: '2026-07-09',
      viewHouseTimeText: '仅周日',
      propertiesRent: { ...rent, facilities: JSON.stringify(facilities) },
    },
    { room: 2, living: 0, bath: 1, areaSize: 76.5, orientation: '西' },
  )
  expect(readCards(screen)).toEqual([
    '桂香里4300/月可养猫近河2室1卫合租76.5㎡面积西朝向桂香里小区查看周边设施',
    '租金详情付款方式季付租金4300押金8600物业费280/季水电费说明3.1元/吨；0.57元/度最短租期6个月入住时间2026-07-09看房时间仅周日咨询租金详情',
    '基础设施厨房灶台烤箱客厅躺椅',
    '房源亮点咨询了解更多窗外有树',
  ])
  expect(readMarks(screen)).toEqual(['灶台', '躺椅'])
})

test('a home for sale shows its facts and all its pictures', async () => {
  const screen = await openListing(
    'used',
    'sale',
    {
      price: 1_234_567,
      propertyType: 3,
      floor: 2,
      totalFloor: 4,
      decoration: 3,
      ownerType: '亲属',
      propertyStatus: '租客在住',
      communityName: '桂香里',
      houseDetailImgList: ['/a.png', '/b.png'],
      exteriorImgList: ['/c.png'],
      propertiesSale: { ownershipTerm: 12, schoolDistrictQuota: '已占用', fiveYearsOnly: 1, facilities: JSON.stringify(facilities) },
    },
    { room: 3, living: 2, bath: 1, areaSize: 100, layoutImage: ['/d.png'] },
  )
  expect(readCards(screen)).toEqual([
    '桂香里123.4567万元可养猫近河12346元/m²单价3室2厅1卫房型100m²建筑面积位于桂香里小区查看周边设施',
    '基础信息权属亲属类型别墅楼层2层（共4层）年代12年朝向南学区名额已占用装修毛坯房源状态租客在住满五唯一满足',
    '基础设施厨房灶台烤箱客厅躺椅',
    '房源亮点咨询了解更多窗外有树',
    '小区信息小区桂香里',
  ])
  await screen.tap('第1张图片')
  expect(screen.text()).toContain('1 / 4')
})

const rent = {
  depositMonth: 3,
  leaseTerm: 24,
  rentFreePeriod: 2,
  waterBill: 4,
  electricityBill: 0.9,
  facilities: JSON.stringify(facilities),
}
const sale = { facilities: JSON.stringify(facilities) }
const shop = { propertyType: 6, floor: 2, propertiesExt: { areaSize: 100, storeType: 4, frontage: 5, depth: 12 } } as const
const office = { propertyType: 7, floor: 9, totalFloor: 20, decoration: 2 } as const
const officeSpace = { areaSize: 120, officeType: 4, efficiencyRate: 71, register: 1 } as const

test.each<[string, HouseIlk, Properties, head: string, info: string]>([
  [
    'a shop for rent',
    'rent',
    { ...shop, price: 3000, transferFee: 50_000, propertiesRent: rent },
    '3000元/月(押3付1)可养猫近河1.00元/m²/天单价100m²建筑面积临街门面类型',
    '楼层2支付押3付转让费50000元租期起租期24个月,免租期2个月费用电费0.9元/度,水费4元/吨规格面宽5米,,进深12米',
  ],
  [
    'a shop for sale',
    'sale',
    { ...shop, price: 2_000_000, transferFee: 0, propertiesSale: sale },
    '200万元可养猫近河20000元/m²单价100m²建筑面积临街门面类型',
    '楼层2规格面宽5米,,进深12米',
  ],
  [
    'an office for sale',
    'sale',
    { ...office, price: 3_000_000, propertiesExt: officeSpace, propertiesSale: sale },
    '300万元可养猫近河25000元/m²单价120m²建筑面积商业综合体类型',
    '楼层9(总楼层20)装修简装得房率71%注册可注册分割不可分割',
  ],
  [
    'a factory',
    'rent',
    { propertyType: 8, price: 9000, propertiesExt: { areaSize: 600 }, propertiesRent: { ...rent, payMonth: 6 } },
    '9000元/月(押3付6)可养猫近河0.50元/m²/天单价600m²建筑面积',
    '',
  ],
])('the page of %s shows the facts for its type', async (_, ilk, properties, head, info) => {
  const screen = await openListing('office', ilk, properties)
  expect(readCards(screen).slice(0, 3)).toEqual([
    `桂香里${head}位于桂香里小区查看周边设施`,
    `基础信息咨询了解更多${info}`,
    '基础设施灶台烤箱',
  ])
  const { body } = screen.sent.last('/house/recommendProperties/1/5')!
  expect(body).toEqual({ id: LISTING, type: ilk, recommendType: 1, propertyTypes: [properties.propertyType] })
})

test('recommended listings change with the tab, and open on top of the current listing', async () => {
  const screen = await openPage('/pagesA/house/categoryPage/rent/detail?id=3')
  const names = () => screen.queryAll('.houses b').map(({ textContent }) => textContent!)
  const nearby = names()
  await screen.tap(nearby[1]!)
  expect(screen.query('h1')!.textContent).toBe(nearby[1])
  await screen.back()
  screen.fail('/house/recommendProperties/1/5')
  await screen.tap('同价位房源')
  await screen.see('加载失败，点击重试')
  screen.reply('/house/recommendProperties/1/5', { code: 200, rows: [] }, { once: true })
  await screen.tap('加载失败，点击重试')
  expect([nearby.length, names().length, screen.sent.last('/house/recommendProperties/1/5')?.body]).toEqual([
    5,
    0,
    { id: 3, type: 'rent', recommendType: 3, propertyTypes: [1, 2, 3, 4, 5] },
  ])
})

test('a publisher can be reached from a listing by chat, by phone and through their profile', async () => {
  const screen = await openPage('/pagesA/house/categoryPage/rent/detail?id=3')
  const { ownerId } = screen.platform.db(listingsOf.rent).get(3)!
  await screen.tap('预约看房')
  await screen.see('看房时间：工作日晚上和周末')
  await screen.tap('在线联系')
  expect(screen.route()).toMatchObject({ path: '/pagesA/message/chatPage', query: { receiver: `${ownerId}`, receiverType: '1' } })
  await screen.back()
  await screen.tap(screen.button('咨询')!)
  expect(screen.route()).toMatchObject({ path: '/pagesA/message/chatPage', query: { receiver: `${ownerId}` } })
  await screen.back()
  await screen.tap('致电')
  await screen.see(screen.platform.db(users).get(ownerId)!.phone)
  await screen.tap('取消')
  await screen.tap('查看详情')
  expect(screen.route()).toEqual({ path: '/pagesA/house/ownerInfo/person', query: { id: `${ownerId}` } })
})

const publisher = {
  id: 77,
  username: '秦一',
  avatar: '',
  phone: '000-7654321',
  creditScore: 61,
  view: 17,
  viewingsList: [{ id: 1, qmUser: { username: '许诺' }, score: 3, osaDate: '2026-03-04', comment: '准时' }],
}

test.each([
  ['A landlord', { role: 1, serviceTime: 4 }, '秦一已实名信用分6161信用分4服务年限17近期带看用户评价共1条许诺2026-03-04准时'],
  [
    'An agent',
    { role: 2, company: { licenseCName: '远山房产' } },
    '秦一已实名远山房产信用分6161信用分0服务年限17近期带看用户评价共1条许诺2026-03-04准时',
  ],
  ['A landlord without a credit score', { role: 1, creditScore: null }, '秦一已实名0服务年限17近期带看用户评价共1条许诺2026-03-04准时'],
])('%s is shown with figures and comments', async (_, fields, shown) => {
  const screen = await openPage('/pagesA/house/ownerInfo/person?id=77', {
    before: ({ reply }) => reply('/house/publisher/detail', { code: 200, data: { ...publisher, ...fields } }),
  })
  expect(screen.query('.card-column')!.textContent!.replace(/\s+/g, '')).toBe(shown)
  expect(screen.query('[role=img][aria-label]')!.getAttribute('aria-label')).toBe('评分3分')
  await screen.tap('电话咨询')
  await screen.see('0007654321')
  if (fields.role === 1) return
  await screen.tap('取消')
  await screen.tap('远山房产')
  expect(screen.route().path).toBe('/pagesA/house/ownerInfo/company')
  await screen.see('以下为示例内容')
})

test('publishers see the state of their own listing, and no buttons to contact themselves', async () => {
  const platform = createPlatform()
  const inReview = platform.db(listingsOf.rent).find({ ownerId: demoUser.seller, status: 1 })!
  const url = `/pagesA/house/categoryPage/rent/detail?id=${inReview.id}`
  const screen = await openPage(url, { as: 'seller', platform })
  await screen.see('待审核，仅您自己可见')
  expect(screen.text()).not.toMatch(/预约看房|平台已核验/)
})

test.each([
  [153, 0, 0],
  [154, 20, 20 / 88],
  [200, 20, 66 / 88],
  [300, 20, 1],
])('scrolled by %i px with a status bar of %i px, the tab bar has an opacity of %f', (offset, statusBar, visible) => {
  expect(tabBarOpacity(offset, 330, statusBar)).toBeCloseTo(visible)
})
