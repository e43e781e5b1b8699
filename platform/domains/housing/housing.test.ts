import { afterEach, beforeEach, expect, test } from 'vitest'
import type { HouseProperty, ListingTagGroup } from '@/api/houseListings'
import { createPlatform, type Platform } from '../../index'
import { signIn, testCaller } from '../../testCaller'
import { locateRegion } from '../places/map/regionsOnMap'
import { allListings } from './records/listings'

const REVIEW = 6_000

let platform: Platform
let call: ReturnType<typeof testCaller>
/** A call as a demo account, with the housing token. */
type Act = (address: string, body?: unknown) => ReturnType<typeof call>
let [agency, landlord, newcomer]: Act[] = []

async function logIn(phone: string): Promise<Act> {
  const { data } = await call('POST /house/user/login', undefined, await signIn(platform, phone))
  return (address, body = {}) => call(`POST /house/${address}`, body, data.access_token)
}
beforeEach(async () => {
  platform = createPlatform({ now: Date.UTC(2026, 4, 1) })
  call = testCaller(platform)
  ;[agency, landlord, newcomer] = [await logIn('13800000001'), await logIn('13800000002'), await logIn('13800000003')]
})
afterEach(() => platform.close())

const district = { area: '[310000,310100,310104]', areaStr: '["上海市","上海市","徐汇区"]' }
const inDistrict = locateRegion('上海市徐汇区')!
const groups = [
  { id: 1, name: '家电', list: [{ id: 1, name: '热水器', select: true }, { id: 2, name: '空调', select: false }] },
  { id: 2, name: '家具', list: [{ id: 1, name: '床', select: true }] },
] // prettier-ignore

/** The data that the form sends, with typed numbers as strings. */
const homeForm = (changes: object = {}) => ({
  propertiesLayoutList: [{ room: 2, living: 1, bath: 1, areaSize: '80', orientation: '南', layoutImage: '/uploads/1.png', price: '4800' }],
  properties: {
    publishType: 1,
    primary: 0,
    status: 1,
    agentRate: 0,
    ...district,
    title: '阳光两居近地铁',
    communityName: '漕溪新村',
    address: '漕溪新村',
    sitePlan: '/uploads/1.png',
    propertyType: 1,
    floor: '',
    totalFloor: '6',
    price: '4800',
    managementFee: '300',
    describe: '安静',
    houseTipList: ['近地铁', '可做饭'],
    houseImgList: ['/uploads/1.png', '/uploads/2.png'],
    viewHouseTimeText: '仅周末',
    houseBookIndexPageImg: '/uploads/3.png',
    houseBookInfoPageImg: '/uploads/4.png',
    propertiesRent: {
      rentalType: 1,
      depositMonth: '2',
      payMonth: '1',
      deposit: 9600,
      waterBill: '3.5',
      facilities: JSON.stringify(groups),
    },
    ...changes,
  },
})
const release = (who: Act, changes?: object) => who!('releaseEntireUnitProperties', homeForm(changes))
const own = async (who: Act): Promise<HouseProperty> => (await who('userReleaseRentList/1/10', { propertyStatus: [] })).rows[0]
const search = async (keywords: string): Promise<HouseProperty[]> =>
  (await newcomer!('rentProperties/1/10', { ...inDistrict, dis: '5km', keywords })).rows

test('a new listing appears near its district after the review, as it was entered', async () => {
  expect((await release(landlord!)).code).toBe(200)
  expect([(await own(landlord!)).status, await search('漕溪 两居')]).toEqual([1, []])
  platform.schedule.advance(REVIEW)
  const [found] = await search('漕溪 两居')
  expect(found).toMatchObject({
    ilk: 'rent',
    status: 2,
    price: 4800,
    totalFloor: 6,
    isTopFloor: 0,
    facilities: ['热水器', '床'],
    propertiesLayout: { areaSize: 80, avgPrice: 60 },
    qmUser: { username: '陈默', role: 1 },
  })
  const { data } = await newcomer!('properties/detailInfo', { id: found!.id, type: 'rent' })
  expect([found!.qmUser!.phone, data.qmUser.phone]).toEqual([undefined, '13800000002'])
  expect(JSON.parse(data.propertiesRent.facilities)).toEqual(groups)
  expect([JSON.parse(data.houseImgList), JSON.parse(data.houseTipList), JSON.parse(data.propertiesLayout.layoutImage)]).toEqual([
    ['/uploads/1.png', '/uploads/2.png'],
    ['近地铁', '可做饭'],
    ['/uploads/1.png'],
  ])
  // The owner's documents are not sent to others.
  expect(JSON.stringify(data)).not.toMatch(/uploads\/[34]/)
  expect(data).not.toHaveProperty('floor')
})

test('only the owner sees the building and door number of a home', async () => {
  const door = '7栋1单元403室'
  await release(landlord!, { buildingNumber: door })
  platform.schedule.advance(REVIEW)
  const { id } = await own(landlord!)
  const key = { id, ilk: 'rent' }
  const read = [
    await call('POST /house/homeProperties/1/10', { ...inDistrict, keywords: '漕溪' }),
    await newcomer!('rentProperties/1/10', { ...inDistrict, keywords: '漕溪' }),
    await newcomer!('properties/detailInfo', { id, type: 'rent' }),
  ]
  for (const reply of read) expect(JSON.stringify(reply)).toMatch(/^(?!.*7栋).*漕溪新村/)
  expect((await newcomer!('own/read', key)).code).toBe(500)
  await landlord!('own/takeDown', key)
  expect((await landlord!('own/read', key)).data.properties.buildingNumber).toBe(door)
})

test.each([
  [{ title: ' ' }, '请输入房源标题'],
  [{ title: '房'.repeat(31) }, '房源标题不得超过30个字符'],
  [{ communityName: '苑'.repeat(31) }, '小区名称不得超过30个字符'],
  [{ areaStr: '上海' }, '请选择所在城区'],
  [{ price: '0' }, '请输入有效的价格'],
  [{ floor: '30' }, '所在楼层不能高于总楼层'],
  [{ houseBookInfoPageImg: undefined }, '请上传房产证件材料'],
  [{ propertyType: 7 }, '房源类型不正确'],
  [{ publishType: 2 }, '请先完成企业或中介认证'],
  [{ id: 1 }, '房源不存在'],
])('refuses a listing with %j', async (changes, msg) => {
  expect(await release(landlord!, changes)).toMatchObject({ code: 500, msg })
})

test('a refused listing gives the reason, can be edited, and shows once it is corrected', async () => {
  await release(landlord!, { describe: '请拒绝' })
  platform.schedule.advance(REVIEW)
  const refused = await own(landlord!)
  expect([refused.status, refused.refuseReason]).toEqual([0, expect.stringContaining('不符')])
  const key = { id: refused.id, ilk: 'rent' }
  expect((await agency!('own/read', key)).code).toBe(500)
  const { data } = await landlord!('own/read', key)
  expect(data).toMatchObject({ ilk: 'rent', properties: { id: refused.id, houseBookInfoPageImg: '/uploads/4.png', price: 4800 } })

  await landlord!('releaseEntireUnitProperties', { ...data, properties: { ...data.properties, describe: '', publishType: 2 } })
  platform.schedule.advance(REVIEW)
  expect(await own(landlord!)).toMatchObject({ id: refused.id, status: 2, publishType: 1 })
})

test('a listing can be taken down and put up again, with a review if it has not passed one', async () => {
  await release(landlord!)
  const { id } = await own(landlord!)
  const act = async (name: string, who = landlord!) => (await who(`own/${name}`, { id, ilk: 'rent' })).code
  const state = async () => (await own(landlord!)).status
  expect([await act('takeDown'), await act('cancelReview'), await state(), await act('putUpAgain'), await state()]).toEqual([
    500, 200, 5, 200, 1,
  ])
  platform.schedule.advance(REVIEW)
  expect([await act('takeDown', agency!), await act('takeDown'), await search('漕溪'), await act('putUpAgain'), await state()]).toEqual([
    500,
    200,
    [],
    200,
    2,
  ])
  expect([await act('delete', newcomer!), await act('delete'), (await search('漕溪')).length]).toEqual([500, 200, 0])
})

test('a rental and a sale with the same id are two listings', async () => {
  const read = async (type: string) => (await newcomer!('properties/detailInfo', { id: 1, type })).data
  expect([(await read('rent')).ilk, (await read('sale')).ilk, await read('other')]).toEqual(['rent', 'sale', null])
})

test('the lists of the home page find matching listings in every town', async () => {
  const lists: [name: string, types: number[], isRight: (house: HouseProperty) => boolean][] = [
    ['rentProperties', [1, 2, 3, 4, 5], ({ ilk, primary, propertyType }) => ilk === 'rent' && !primary && Number(propertyType) <= 5],
    ['saleProperties', [1, 2, 3, 4, 5], ({ ilk, primary, propertyType }) => ilk === 'sale' && !primary && Number(propertyType) <= 5],
    ['typeProperties', [6, 7], ({ propertyType }) => [6, 7].includes(Number(propertyType))],
    ['typeProperties', [9], ({ propertyType }) => propertyType === 9],
    ['primaryProperties', [], ({ primary }) => primary === 1],
  ]
  let total = 0
  for (const place of [
    { longitude: 120.13, latitude: 30.26 },
    { longitude: '87.6', latitude: '43.8' },
  ])
    // prettier-ignore
    for (const [name, propertyTypes, isRight] of lists) {
      const reply = await newcomer!(`${name}/1/200`, { ...place, dis: '50000', propertyTypes })
      expect([name, reply.rows.length > 4, reply.rows.every(isRight)]).toEqual([name, true, true])
      total += reply.total
    }
  expect(total / 2).toBeGreaterThan(80)
  expect((await call('POST /house/rentProperties/1/10')).code).toBe(401)
})

test('sorts by price across pages', async () => {
  const page = async (number: number): Promise<HouseProperty[]> =>
    (await call(`POST /house/homeProperties/${number}/10`, { ...inDistrict, priceSort: 'asc', keywords: '整租' })).rows
  const prices = [...(await page(1)), ...(await page(2))].map(({ price }) => Number(price))
  expect(prices).toEqual([...prices].sort((a, b) => a - b))
  expect(new Set(prices).size).toBeGreaterThan(10)
})

test.each([1, 2, 3])('recommendations of type %i are other listings that match', async (recommendType) => {
  const { data: house } = await newcomer!('properties/detailInfo', { id: 3, type: 'rent' })
  const query = { id: 3, type: 'rent', recommendType, propertyTypes: [1, 2, 3, 4, 5] }
  const { rows } = (await newcomer!('recommendProperties/1/5', query)) as { rows: HouseProperty[] }
  expect(rows.length).toBeGreaterThan(0)
  expect(rows.every(({ id, ilk, propertyType }) => id !== 3 && ilk === 'rent' && Number(propertyType) <= 5)).toBe(true)
  if (recommendType === 2) expect(new Set(rows.map(({ communityName }) => communityName))).toEqual(new Set([house.communityName]))
  if (recommendType === 3) expect(rows.every(({ price }) => Math.abs(Number(price) / house.price - 1) <= 0.25)).toBe(true)
})

const papers = {
  type: 1,
  licenseCName: '新家房产',
  licenseLegalName: '何新',
  bankCAccount: '6225',
  certOrg: '9133',
  licenseLegalIdcardImageFront: '/a.png',
  licenseLegalIdCardImageBack: '/b.png',
  licenseImage: '/c.png',
  certIns: '/d.png',
  certOffice: '/e.png',
}

test('a certified agency publishes as a business, and its listings show the name', async () => {
  const status = async () => (await newcomer!('business/intermediaryStatus')).data
  expect(await status()).toEqual({ status: 1, text: '' })
  expect((await newcomer!('business/register', { ...papers, certIns: '' })).code).toBe(500)
  await newcomer!('business/register', { ...papers, licenseCName: '拒绝房产' })
  expect([(await status()).status, (await newcomer!('business/register', papers)).code]).toEqual([3, 500])
  platform.schedule.advance(REVIEW)
  expect(await status()).toMatchObject({
    status: 4,
    text: expect.stringContaining('不一致'),
    papers: { licenseCName: '拒绝房产', certOffice: '/e.png' },
  })
  await release(newcomer!)
  await newcomer!('business/register', papers)
  platform.schedule.advance(REVIEW)
  expect((await status()).status).toBe(2)
  // A listing published earlier as a private person does not show the certification.
  expect((await search('漕溪'))[0]!.qmUser).toMatchObject({ role: 1, roleTag: '' })

  await release(newcomer!, { publishType: 2 })
  platform.schedule.advance(REVIEW)
  const { rows } = await newcomer!('businessReleaseRentList/1/10', { propertyStatus: [2], publishTypes: [2] })
  expect(rows[0].qmUser).toMatchObject({ role: 2, roleTag: '新家房产' })
  expect((await own(newcomer!)).publishType).toBe(1)
  expect((await landlord!('publisher/detail', { id: rows[0].qmUser.id })).data).toMatchObject({
    role: 2,
    company: { licenseCName: '新家房产' },
  })
})

test('the demo accounts start with listings in every state', async () => {
  const statesOf = async (who: Act, list: string) =>
    [...new Set<number>((await who(`${list}/1/50`, { propertyStatus: [] })).rows.map(({ status }: HouseProperty) => status))].sort()
  expect([await statesOf(agency!, 'userReleaseRentList'), await statesOf(agency!, 'businessReleaseSaleList')]).toEqual([
    [0, 1, 2, 3, 5],
    [0, 1, 2, 4, 5],
  ])
  expect([await statesOf(landlord!, 'userReleaseRentList'), await statesOf(newcomer!, 'userReleaseSaleList')]).toEqual([[2, 5], []])
  expect((await agency!('business/intermediaryStatus')).data.status).toBe(2)
})

test('a keyword finds a listing in a distant town; without one, only nearby listings are shown', async () => {
  await release(landlord!)
  platform.schedule.advance(REVIEW)
  const beijing = locateRegion('北京市朝阳区')!
  const look = async (body: object): Promise<HouseProperty[]> => (await newcomer!('homeProperties/1/200', { ...beijing, ...body })).rows
  const isFlat = ({ title }: HouseProperty) => title === '阳光两居近地铁'
  const [found] = await look({ keywords: '漕溪新村' })
  const { data } = await newcomer!('properties/detailInfo', { id: found!.id, type: 'rent' })
  expect([(await look({})).some(isFlat), isFlat(found!), Math.round(data.longitude), Math.round(data.latitude)]).toEqual([
    false,
    true,
    Math.round(inDistrict.longitude),
    Math.round(inDistrict.latitude),
  ])
})

test('a keyword finds the demo homes of one town only, and "整租" finds no shops', async () => {
  const look = async (region: string): Promise<HouseProperty[]> =>
    (await newcomer!('homeProperties/1/300', { ...locateRegion(region)!, keywords: '整租' })).rows
  const near = await look('浙江省杭州市西湖区')
  const far = await look('北京市朝阳区')
  expect([near.length > 10, near.every(({ propertyType }) => Number(propertyType) <= 5)]).toEqual([true, true])
  // Listings of the demo accounts are found from anywhere, so they don't count here.
  const isFound = ({ id, qmUser }: HouseProperty) => Number(qmUser!.id) > 3 && near.some((other) => other.id === id)
  expect([far.length > 10, far.some(isFound)]).toEqual([true, false])
  expect((await look('浙江省杭州市西湖区')).length).toBe(near.length)
})

test('a listing keeps its place when another user searches in a distant town', async () => {
  const around = async (ask: typeof newcomer, region: string): Promise<HouseProperty[]> =>
    (await ask!('rentProperties/1/200', { ...locateRegion(region)!, dis: '50000' })).rows
  const [near] = await around(newcomer, '浙江省杭州市西湖区')
  const read = async () => (await newcomer!('properties/detailInfo', { id: near!.id, type: 'rent' })).data
  const before = await read()
  const far = await around(landlord, '北京市朝阳区')
  expect([far.length > 20, far.some(({ id }) => id === near!.id), await read()]).toEqual([true, false, before])
})

test('other users see a changed profile', async () => {
  expect((await landlord!('user/updateUserInfo', { username: '', avatar: '', phone: '000-1' })).code).toBe(500)
  await landlord!('user/updateUserInfo', { username: '默默', avatar: '/a.png', phone: '000-7000002' })
  const { data } = await newcomer!('publisher/detail', { id: 2 })
  expect(data).toMatchObject({ username: '默默', avatar: '/a.png', phone: '000-7000002', role: 1 })
  const { data: login } = await call('POST /house/user/login', undefined, await signIn(platform, '13800000002'))
  expect(login.QmUser).toEqual({ id: 2, username: '默默', avatar: '/a.png', phone: '000-7000002' })
})

test('every suggested search finds a listing', async () => {
  const words: { keywords: string }[] = []
  for (let round = 0; round < 5; round++) words.push(...(await call('POST /house/search/guess')).data)
  for (const { keywords } of words) {
    const { total } = await call('POST /house/homeProperties/1/10', { ...inDistrict, keywords })
    expect([keywords, total > 0]).toEqual([keywords, true])
  }
  expect(words.length).toBeGreaterThan(20)
})

test("the details of a demo listing don't contradict each other", () => {
  const problems = allListings(platform.db).flatMap(({ release: { properties, propertiesLayoutList: [layout] = [] } }) => {
    const { title = '', floor, decoration, buildingNumber = '', propertiesRent, propertiesSale } = properties
    if (!layout || !buildingNumber) return []
    const groups = JSON.parse((propertiesRent ?? propertiesSale)!.facilities!) as ListingTagGroup[]
    const has = groups.flatMap(({ list }) => list.filter(({ select }) => select).map(({ name }) => name))
    return [
      Number(floor) > 6 && !has.includes('电梯') && `${title}: floor ${floor} without a lift`,
      decoration === 3 && has.includes('电视') && `${title}: a television in an empty home`,
      title.includes('合租') && Number(layout.room) < 2 && `${title}: shared by one`,
      !buildingNumber.includes(`单元${floor}0`) && `${title}: ${buildingNumber} on floor ${floor}`,
    ].filter(Boolean)
  })
  expect(problems).toEqual([])
})
