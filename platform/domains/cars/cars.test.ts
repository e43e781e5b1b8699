import { afterEach, beforeEach, expect, test } from 'vitest'
import { createPlatform, type Platform } from '../../index'
import { signIn, testCaller } from '../../testCaller'
import { messages } from '../messages/records'
import { cars } from './records/cars'
import { reservations } from './records/reservations'
import { employees } from './records/stores'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
/** Friday 10:30, local time. */
const NOW = new Date(2026, 4, 1, 10, 30).getTime()

let platform: Platform
let call: ReturnType<typeof testCaller>
let dealer: string
let buyer: string
let newcomer: string
beforeEach(async () => {
  platform = createPlatform({ now: NOW })
  call = testCaller(platform)
  dealer = await signIn(platform, '13800000001')
  buyer = await signIn(platform)
  newcomer = await signIn(platform, '13800000003')
})
afterEach(() => platform.close())

const advance = (ms: number) => platform.schedule.advance(ms)
const PAGE = { pageNum: 1, pageSize: 10 }
const ALL = { pageNum: 1, pageSize: 200 }
const PHONE = '13911112222'

/* eslint-disable @typescript-eslint/no-explicit-any -- the rows of replies */
const search = async (query: object) => (await call('POST /car/list', { ...ALL, ...query }, buyer)).data as any[]
const read = async (id: number, token = buyer) => (await call(`GET /car/${id}`, undefined, token)).data

/** A car on sale that the buyer has not booked yet: at the demo dealer's store (`isOwn`) or at a simulated one. */
async function findCar(isOwn: boolean) {
  for (const { id } of await search({ condition: 5 })) {
    const car = await read(id)
    const isFree = !(await call('POST /car/osa/get', { prodId: id }, buyer)).data
    if (isFree && car.businessId && (car.businessId === 1) === isOwn) return car
  }
  throw new Error('No matching car is on sale')
}

async function book({ id, businessId }: any, day = 1, token = buyer) {
  const days = (await call('POST /car/getOsa', { businessId }, token)).data
  const { start, end } = days[day].data[3]
  const form = { prodId: id, sellerId: businessId, date: days[day].localDate, timeRange: `${start}-${end}`, phone: PHONE }
  const reply = await call('POST /car/osa/add', form, token)
  return { form, reply, made: (await call('POST /car/osa/get', { prodId: id }, token)).data }
}

const real = { idCard: '/a.png', idCard1: '/b.png', trueName: '王新', card: '330106199003070028', phoneNumber: '13800000003' }

const newCar = {
  vin: 'LOV123', carNumber: '浙A12345', brandId: 2, brandName: '云骋', carId: 201, series: '云骋S3 1.5L 自动豪华型', year: '2022款', color: '白色', seats: '5',
  transmission: '自动挡', fuelType: '汽油', structure: '轿车', firstRegist: '2022-06-01', registEare: '杭州市', mileage: '3.5', mileageImg: '/km.png',
  transfers: 0, lastTransfers: '', strongInsuranceTime: '2026-12-01', accident: '无', serviceHistory: '4S店', maintenanceImg: '', insuranceImg: '',
  carImg: '/1.png,/2.png', carPic: '/1.png', carVideo: '', price: 6.5, bargaining: '否',
} // prettier-ignore

test('every filter finds cars, and only those that match', async () => {
  const all = await search({})
  expect(all.length).toBeGreaterThanOrEqual(60)
  expect(new Set(all.map(({ carPic }) => carPic)).size).toBe(all.length)
  const details = new Map<number, any>(await Promise.all(all.map(async ({ id }) => [id, await read(id)] as const)))
  expect(new Set([...details.values()].map(({ brandId }) => brandId)).size).toBeGreaterThanOrEqual(20)

  const groups = (await call('POST /car/select/list', undefined, buyer)).data as any[]
  const choose = (group: string, name: string) => ({ choices: [{ id: groups.find((one) => one.name === group).id, name }] })
  const cases: [query: object, holds: (car: any) => boolean][] = [
    [{ keyword: '奔驰' }, ({ brandName }) => brandName === '奔驰'],
    [{ keyword: '云骋S3' }, ({ carId }) => carId === 201],
    [{ keyword: '3万以内' }, ({ price }) => price <= 3],
    [{ keyword: '手动 5座' }, ({ transmission, seats }) => transmission === '手动挡' && Number(seats) === 5],
    [{ keyword: '准新车' }, ({ firstRegist, mileage }) => firstRegist >= '2023-11-01' && mileage <= 4],
    [{ keyword: '8-15万' }, ({ price }) => price >= 8 && price <= 15],
    [{ minPrice: 50, maxPrice: '' }, ({ price }) => price >= 50],
    [{ minAge: 0, maxAge: 2 }, ({ firstRegist }) => firstRegist >= '2024-04-30'],
    [{ minMileage: 5, maxMileage: 8 }, ({ mileage }) => mileage >= 5 && mileage <= 8],
    [{ minDisplacement: 2.5 }, ({ parameter }) => parseFloat(parameter.排量) >= 2.5],
    [{ source: 2 }, ({ bargaining }) => bargaining === '否'],
    [choose('级别', '皮卡'), ({ structure }) => structure === '皮卡'],
    [choose('变速箱', '手动挡'), ({ transmission }) => transmission === '手动挡'],
  ]
  for (const [query, holds] of cases) {
    const found = await search(query)
    const expected = all.filter(({ id }) => holds(details.get(id)))
    expect([found.length > 0, found.map(({ id }) => id)], JSON.stringify(query)).toEqual([true, expected.map(({ id }) => id)])
  }
  for (const { tags, transfers, mileage } of details.values())
    expect([tags.includes('一手车源') && transfers > 0, tags.includes('低里程') && mileage > 6]).toEqual([false, false])
  for (const keyword of ['3-5万', '5-8万', '15-20万', 'SUV', '准新车', '练手车', '城市代步'])
    expect((await search({ keyword })).length, keyword).toBeGreaterThan(0)
  expect(await search({ keyword: '没有这种车' })).toEqual([])
  const bounds = [0, 3, 5, 7, 9, 12, 15, 20, 30, 50, '']
  for (const [index, minPrice] of bounds.slice(0, -1).entries())
    expect((await search({ minPrice, maxPrice: bounds[index + 1] })).length, `from ${minPrice}`).toBeGreaterThan(0)

  const prices = (await search({ condition: 2 })).map(({ price }) => price)
  expect(prices).toEqual([...prices].sort((a, b) => a - b))
  expect((await search({ ...PAGE, pageNum: 2 })).map(({ id }) => id)).toEqual(all.slice(10, 20).map(({ id }) => id))
})

test('a viewing with a dealer goes from booking to a review with a reply', async () => {
  const car = await findCar(true)
  const { form, reply, made } = await book(car)
  expect(reply.code).toBe(200)
  expect(made).toMatchObject({ ...form, date: '05-02', status: 0, carProduct: { series: car.series } })
  expect((await book(car, 2)).reply).toMatchObject({ code: 500, msg: '您已预约看这辆车，请勿重复预约' })

  const change = { id: made.id, date: '05-03', timeRange: '14:00-15:00' }
  expect((await call('POST /car/osa/update', change, dealer)).code).toBe(500)
  expect((await call('POST /car/osa/update', change, buyer)).code).toBe(200)

  advance(MINUTE)
  const [row] = (await call('POST /car/osa/list/byBusiness', { ...PAGE, status: 0, keyword: car.series, date: '2026-05-03' }, dealer)).data
  expect(row).toMatchObject({ id: made.id, date: '2026-05-03', status: 0, qmCarUser: { phone: PHONE }, qmBusinessUser: null })

  const staff = await call('POST /car/business/user/list', { ...PAGE, pageNum: 2, businessId: 1, userName: '' }, dealer)
  expect(staff.total).toBeGreaterThan(10)
  const [employee] = staff.rows
  expect((await call('POST /car/osa/accept', { id: made.id, businessUserId: employee.userId }, dealer)).code).toBe(500)
  expect((await call('POST /car/osa/accept', { id: made.id, businessUserId: employee.id }, newcomer)).code).toBe(500)
  expect((await call('POST /car/osa/accept', { id: made.id, businessUserId: employee.id }, dealer)).code).toBe(200)
  expect((await call('POST /car/osa/update', change, buyer)).msg).toBe('商家已接单，如需改期请取消后重新预约')
  expect((await call('POST /car/osa/business/osaByMoth', { sellerId: 1, year: 2026, month: 5 }, dealer)).data).toContain('2026-05-03')

  const review = { id: made.id, score: 4, comment: '车况很好', anonymous: 1 }
  expect((await call('POST /car/osa/comm', review, buyer)).code).toBe(500)
  advance(MINUTE)
  expect((await call('POST /car/osa/comm', review, buyer)).code).toBe(200)
  expect((await call('POST /car/osa/business/reply', { id: made.id, reply: '谢谢' }, dealer)).code).toBe(200)
  expect((await call('POST /car/osa/comm/list', { prodId: car.id }, newcomer)).rows[0]).toMatchObject({
    nickName: '匿名用户',
    avatar: '',
    comment: '车况很好',
    reply: '谢谢',
  })
  expect((await call(`GET /car/osa/business/get/osa/${made.id}`, undefined, dealer)).data).toMatchObject({
    status: 5,
    comment: '车况很好',
    reply: '谢谢',
    qmBusinessUser: { userName: employee.userName, phone: employee.phone },
  })
})

test('simulated stores accept bookings; a car can be booked again after a cancellation or refusal', async () => {
  const car = await findCar(false)
  const first = await book(car)
  advance(10_000)
  const { status, businessUserId } = (await call('POST /car/osa/get', { id: first.made.id }, buyer)).data
  expect([status, platform.db(employees).get(businessUserId)?.storeId]).toEqual([1, car.businessId])
  expect((await call('POST /car/osa/cancel', { id: first.made.id }, buyer)).code).toBe(200)
  expect((await book(car)).reply.code).toBe(200)
  advance(MINUTE)
  expect((await call('POST /car/osa/get', { prodId: car.id }, buyer)).data.status).toBe(2)
  expect((await call('POST /car/osa/get', { id: first.made.id }, buyer)).data.status).toBe(3)

  const own = await findCar(true)
  const { made } = await book(own)
  const refusal = { id: made.id, refuse: '已售出', refusePic: '/1.png,/2.png' }
  expect((await call('POST /car/osa/isAccept', refusal, dealer)).code).toBe(200)
  expect((await call('POST /car/osa/get', { id: made.id }, buyer)).data).toMatchObject({ ...refusal, status: 4 })
  expect((await book(own)).reply.code).toBe(200)
})

test('times that have passed can neither be booked nor accepted', async () => {
  const car = await findCar(true)
  const days = (await call('POST /car/getOsa', { businessId: 1 }, buyer)).data
  expect([days.length, days[0].dateStr, days[1].localDate]).toEqual([7, '05-01(周五)', '05-02'])
  const form = { prodId: car.id, sellerId: 1, date: '05-01', phone: PHONE }
  for (const [timeRange, code] of [
    ['10:00-11:00', 500],
    ['11:00-11:30', 500],
    ['11:00-12:00', 200],
  ])
    // prettier-ignore
    expect((await call('POST /car/osa/add', { ...form, timeRange }, buyer)).code, `${timeRange}`).toBe(code)

  const { id } = (await call('POST /car/osa/get', { prodId: car.id }, buyer)).data
  advance(2 * 60 * MINUTE)
  expect((await call('POST /car/osa/accept', { id, businessUserId: 501 }, dealer)).msg).toBe('预约时间已过，无法接单')
  expect((await book(car)).reply.code).toBe(200)
})

test('the demo accounts have reservations, cars and complaints in every state', async () => {
  const states = async (address: string, token: string) =>
    new Set((await call(address, { ...ALL, status: '', keyword: '', date: '' }, token)).data.map(({ status }: any) => status))
  expect(await states('POST /car/osa/list', buyer)).toEqual(new Set([0, 1, 2, 3, 4, 5]))
  expect(await states('POST /car/osa/list/byBusiness', dealer)).toEqual(new Set([0, 1, 2, 3, 4, 5]))
  // The buyer is also an employee of this store.
  expect(await states('POST /car/osa/list/byBusiness', buyer)).toEqual(new Set([0, 1, 2, 3, 4, 5]))
  expect((await call('POST /car/osa/list/byBusiness', ALL, newcomer)).code).toBe(500)

  const { rows } = await call('POST /car/business/prod/list', { ...ALL, status: '', keyword: '', businessId: 1 }, dealer)
  expect(new Set(rows.map(({ status }: any) => status))).toEqual(new Set([0, 1, 2, 3]))
  expect((await call('POST /car/osa/complaint/list', { ...PAGE, status: 1 }, buyer)).rows).toHaveLength(1)
  expect((await call('POST /car/osa/complaint/list', { ...PAGE, status: 2 }, buyer)).rows[0].feedback).not.toBe('')
})

test.each([{ vin: '1'.repeat(31) }, { color: '白'.repeat(31) }, { series: '车'.repeat(51) }])(
  'refuses a car with an overlong field: %o',
  async (change) => {
    expect((await call('POST /car', { ...newCar, ...change }, dealer)).msg).toBe('车辆信息过长，请精简后重新提交')
  },
)

test("a dealer's car is reviewed after every edit, and can be taken off sale and deleted", async () => {
  const { data: id } = await call('POST /car', newCar, dealer)
  // The car belongs to the dealer's store although the form names none.
  expect(await read(id, dealer)).toMatchObject({ ...newCar, id, businessId: 1, status: 2 })
  expect(await search({ keyword: '云骋S3', condition: 5 })).not.toContainEqual(expect.objectContaining({ id }))
  advance(6000)
  expect((await search({ condition: 5 }))[0]).toMatchObject({ id, price: 6.5 })

  expect((await call('PUT /car', { ...newCar, id, price: 1 }, buyer)).code).toBe(500)
  expect((await call('PUT /car', { ...newCar, id, color: '拒绝', status: 1 }, dealer)).code).toBe(200)
  advance(6000)
  expect(await read(id, dealer)).toMatchObject({ status: 3, reason: expect.stringMatching(/./) })
  for (const address of ['', 'info/', 'parameter/']) expect((await call(`GET /car/${address}${id}`, undefined, buyer)).code).toBe(500)

  await call('PUT /car', { ...newCar, id }, dealer)
  await call('POST /car/business/prod/isLaunch', { id }, dealer)
  advance(6000)
  expect((await read(id, dealer)).status).toBe(0)
  // The car has not passed its review yet, so putting it on sale starts a new one.
  await call('POST /car/business/prod/launch', { id }, dealer)
  expect((await read(id, dealer)).status).toBe(2)
  advance(6000)
  const none = { vin: '', carNumber: '', mileageImg: '', maintenanceImg: '', insuranceImg: '' }
  expect(await read(id)).toMatchObject({ ...newCar, ...none, status: 1 })

  const { made } = await book(await read(id))
  await call('PUT /car', { ...newCar, id }, dealer)
  // A buyer with a reservation still sees the car during a review.
  expect([(await read(id)).status, (await read(id, newcomer)) ?? 'hidden']).toEqual([2, 'hidden'])
  expect((await call(`DELETE /car/business/prod/${id}`, undefined, buyer)).code).toBe(500)
  expect((await call(`DELETE /car/business/prod/${id}`, undefined, dealer)).code).toBe(200)
  expect(await search({ condition: 5 })).not.toContainEqual(expect.objectContaining({ id }))
  expect((await call('POST /car/osa/get', { id: made.id }, buyer)).data.carProduct.series).toBe(newCar.series)
})

test('a new user sells a car privately, then opens a store', async () => {
  expect((await call('POST /car', newCar, newcomer)).msg).toBe('请先进行实名认证')
  await call('POST /user/real', real, newcomer)
  const { data: id } = await call('POST /car', newCar, newcomer)
  advance(6000)
  const car = await read(id)
  expect([car.status, car.businessId]).toEqual([1, undefined])
  expect((await book({ ...car, businessId: 0 })).reply.msg).toBe('该车辆不支持预约看车')

  const form = {
    id: '', businessName: '拒绝车行', logoPic: '/logo.png', areaName: '浙江省宁波市', street: '海曙区中山路1号', longitude: 121.5, latitude: 29.8,
    licenseImageId: '/1.png', idCard: '/2.png', idCard1: '/3.png', businessPic: '/4.png,/5.png', storeLeasePic: '/6.png',
  } // prettier-ignore
  const profile = async () => (await call('GET /car/user', undefined, newcomer)).data
  await call('POST /car/business/add', form, newcomer)
  const { businessId, businessCertification } = await profile()
  expect(businessCertification).toBe('2')
  expect((await call('POST /car/business/add', form, newcomer)).msg).toBe('您的申请正在审核中')
  advance(6000)
  expect((await profile()).businessCertification).toBe('3')
  const store = async (token: string) => call(`GET /car/business/${businessId}`, undefined, token)
  expect((await store(newcomer)).data.reason).not.toBe('')
  expect((await store(buyer)).code).toBe(500)

  const second = { ...form, id: businessId, businessName: '海曙车行' }
  await call('POST /car/business/add', second, newcomer)
  advance(6000)
  expect(await profile()).toMatchObject({ businessCertification: '1', businessId })
  // The car that was published earlier belongs to the store now, and can be booked.
  expect((await store(newcomer)).data).toMatchObject({ ...second, cityName: '宁波市', phone: '13800000003', carNum: 1 })
  expect((await book(await read(id))).reply.code).toBe(200)
  // Other users don't get the documents that name the owner.
  expect((await store(buyer)).data).toMatchObject({ businessName: '海曙车行', idCard: '', idCard1: '', storeLeasePic: '' })
  expect((await call('POST /car/business/user/list', { ...PAGE, businessId, userName: '' }, newcomer)).total).toBe(1)
  expect((await call('PUT /car/business', { id: businessId, businessName: '别人的店' }, dealer)).code).toBe(500)
  expect((await call('PUT /car/business', { id: businessId, businessName: '<店>' }, newcomer)).code).toBe(500)
})

test('the dealer sees the name that a buyer has chosen since their first look at used cars', async () => {
  await call('GET /car/user', undefined, buyer)
  await call('POST /user/update', { nickName: '爱车的陈默' }, buyer)
  const { made } = await book(await findCar(true))
  expect((await call(`GET /car/osa/business/get/osa/${made.id}`, undefined, dealer)).data.qmCarUser.userName).toBe('爱车的陈默')
})

test('a newly published car has no reservations', () => {
  const { id } = platform.db(cars).add({ ...platform.db(cars).find({ businessId: 2 })!, id: 100 })
  expect(platform.db(reservations).list({ carId: id })).toEqual([])
})

test('favourites, browsing history and price enquiries belong to one buyer', async () => {
  const car = await findCar(true)
  const favourite = { prodId: car.id, prodName: car.series, shopI: 1 }
  const { data: favoriteId } = await call('POST /car/favorite', favourite, buyer)
  expect((await call('POST /car/favorite', favourite, buyer)).data).toBe(favoriteId)
  expect(await read(car.id)).toMatchObject({ isFavorite: '1', favoriteId })
  expect(await read(car.id, newcomer)).toMatchObject({ isFavorite: '0', favoriteId: null })
  await call('POST /car/business/prod/isLaunch', { id: car.id }, dealer)
  expect((await call('POST /car/favorite/list', PAGE, buyer)).data[0]).toMatchObject({ favoriteId, status: 0 })
  expect((await call(`DELETE /car/del/favorite/${favoriteId}`, undefined, newcomer)).code).toBe(500)
  expect((await call(`DELETE /car/del/favorite/${favoriteId}`, undefined, buyer)).code).toBe(200)

  const seen = async (prodName: string | null) => (await call('POST /car/record/list', { ...ALL, prodName }, buyer)).rows
  const before = (await seen(null)).length
  await call('POST /car/record/add', { prodId: car.id }, buyer)
  await call('POST /car/record/add', { prodId: car.id }, buyer)
  advance(DAY)
  await call('POST /car/record/add', { prodId: car.id }, buyer)
  expect((await seen(null)).length).toBe(before + 2)
  expect((await seen(car.series))[0]).toMatchObject({ prodId: car.id, createTime: '2026-05-02 10:30:00' })

  const other = await findCar(true)
  const enquiry = { businessId: 1, prodId: other.id, isOldId: 1, phone: PHONE }
  expect((await call('POST /car/discount', { ...enquiry, businessId: 2 }, buyer)).code).toBe(500)
  expect((await call('POST /car/discount', enquiry, buyer)).code).toBe(200)
  expect(platform.db(messages).list().at(-1)).toMatchObject({
    sender: 2,
    receiver: 1,
    content: expect.stringMatching(`${other.series}.+有旧车.+${PHONE}`),
  })
  expect((await call('POST /car/discount/user/list', { ...PAGE, status: '' }, buyer)).rows[0]).toMatchObject({
    phone: PHONE,
    qmCarProduct: { series: other.series },
    business: { businessName: '林夏优选二手车', phone: '13800000001' },
  })
})

test('a complaint can be withdrawn until it is handled', async () => {
  const [visit] = (await call('POST /car/osa/list', { ...PAGE, status: 2 }, buyer)).data
  const form = { phone: PHONE, info: '里程与描述不符', pic: '/1.png,/2.png', prodId: visit.prodId, osaId: visit.id }
  expect((await call('POST /car/osa/complaint/add', form, newcomer)).code).toBe(500)
  await call('POST /car/osa/complaint/add', form, buyer)
  const list = async () => (await call('POST /car/osa/complaint/list', { ...PAGE, status: '' }, buyer)).rows
  const [made] = await list()
  expect(made).toMatchObject({ ...form, status: 1, feedback: '' })
  expect((await call(`DELETE /car/osa/complaint/${made.id}`, undefined, buyer)).code).toBe(200)
  await call('POST /car/osa/complaint/add', form, buyer)
  advance(MINUTE)
  const [handled] = await list()
  expect([handled.status, (await call(`DELETE /car/osa/complaint/${handled.id}`, undefined, buyer)).code]).toEqual([2, 500])
})

test('the geocoder returns province and city, but no city for a municipality', async () => {
  const site = testCaller(platform, '')
  const { addresses } = await import('../../index')
  const ask = async (location: string) =>
    (await site(`GET ${addresses.map}/v3/geocode/regeo?key=k&location=${location}`)).regeocode.addressComponent
  expect(await ask('120.15,30.27')).toMatchObject({ province: '浙江省', city: '杭州市' })
  expect(await ask('116.40,39.90')).toMatchObject({ province: '北京市', city: [] })
})
