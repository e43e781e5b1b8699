import { existsSync } from 'node:fs'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createPlatform, type Platform } from '../../index'
import { signIn, testCaller } from '../../testCaller'
import { lifeServices } from './records/services'
import { lifeShops } from './records/shops'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
/** Friday 15:00, local time. */
const NOW = new Date(2026, 4, 1, 15).getTime()
const PICTURE = '/uploads/door.png'

const account = { seller: '13800000001', buyer: '13800000002', newcomer: '13800000003' }
const SHOP = { own: 1, hair: 2, appliances: 3 }

let platform: Platform
let call: ReturnType<typeof testCaller>
let store: ReturnType<typeof testCaller>
let admin: ReturnType<typeof testCaller>
let buyer: string
beforeEach(async () => {
  platform = createPlatform({ now: NOW })
  call = testCaller(platform)
  store = testCaller(platform, '/store-api')
  admin = testCaller(platform, '/life-admin')
  buyer = await signIn(platform)
})
afterEach(() => platform.close())

const advance = (ms: number) => platform.schedule.advance(ms)
const getOrder = async (id: number, token = buyer) => (await call(`GET /city/order/get/${id}`, undefined, token)).data
const balance = async (token = buyer) => (await call('GET /user/getBalance', undefined, token)).data.number

const menuOf = async (shopId: number) => {
  const { data } = await call('POST /city/product/list', { shopId })
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- the rows of a reply
  return data.flatMap((category: any) => category.data) as any[]
}

const bodyFor = async (shopId: number, serviceType: '1' | '2', num: number) => {
  const service = (await menuOf(shopId)).find((one) => one.serviceType === serviceType)
  const [address] = (await call('POST /city/order/getRangeShop', { shopIds: shopId }, buyer)).data.Y
  return { buyList: [{ skuId: service.skuList[0].id, num }], receiverInfo: { confirm_id: serviceType === '2' ? address.id : '' } }
}

async function buy(shopId: number, serviceType: '1' | '2', num = 1) {
  const { orderNumber } = (await call('POST /city/order/buy', { ...(await bodyFor(shopId, serviceType, num)), submit: 1 }, buyer)).data
  expect((await call('POST /city/order/pay/balance', { orderNumber }, buyer)).code).toBe(200)
  return (await call(`GET /city/order/getId/${orderNumber}`, undefined, buyer)).data
}

const enterConsole = async () =>
  (await admin('POST /city-store/login', {}, await signIn(platform, account.seller))).data.access_token as string

async function bookTomorrow({ storeId, qmOrderOsa: [ticket] }: Awaited<ReturnType<typeof buy>>, place = 0) {
  const service = { businessId: storeId, prodId: ticket.prodId, date: '2026-05-02' }
  const slot = (await call('POST /city/osa/list/v2', service)).data[place]
  const osaUserObj = { userName: ticket.userName, address: ticket.address, phone: ticket.userPhone }
  const reply = await call(
    'POST /city/order/osa/add',
    { id: ticket.id, date: service.date, osaId: slot.id, osaUserObj, businessId: storeId },
    buyer,
  )
  return { slot, reply }
}

test('a service is bought with a coupon, and its code is redeemed at the shop', async () => {
  const body = await bodyFor(SHOP.own, '1', 3)
  const { usableCoupon, actualPay: before } = (await call('POST /city/order/buy', { ...body, submit: 0 }, buyer)).data
  const wanted = { ...body, couponId: usableCoupon[0].id }
  const quote = (await call('POST /city/order/buy', { ...wanted, submit: 0 }, buyer)).data
  expect(Number(quote.actualPay)).toBeCloseTo(Number(before) - Number(usableCoupon[0].value), 2)

  // A double tap creates only one order.
  const created = await Promise.all([1, 2].map(() => call('POST /city/order/buy', { ...wanted, submit: 1 }, buyer)))
  const [{ orderNumber, actualPay }] = created.map(({ data }) => data)
  expect([created[1]!.data.orderNumber, actualPay]).toEqual([orderNumber, quote.actualPay])
  const { data: payment } = await call('POST /city/order/pay/ali', { orderNumber, useBalance: '0' }, buyer)
  await testCaller(platform, '')('POST /pay-apps/paid', { way: 'alipay', order: payment })

  const { id, userId, qmOrderOsa } = (await call(`GET /city/order/getId/${orderNumber}`, undefined, buyer)).data
  const [first, second] = qmOrderOsa
  expect(qmOrderOsa.map(({ status }: { status: number }) => status)).toEqual([3, 3, 3])
  const worth = qmOrderOsa.reduce((sum: number, ticket: { actualPay: string }) => sum + Math.round(Number(ticket.actualPay) * 100), 0)
  expect(worth).toBe(Math.round(Number(actualPay) * 100))
  const { qrCode } = (await call('POST /city/order/qrcode', { userId, orderNumber, code: first.code }, buyer)).data
  expect(Buffer.from(qrCode, 'base64').subarray(1, 4).toString()).toBe('PNG')

  const seller = await enterConsole()
  const redeem = async (code: string) => (await store('POST /city-store/order/osaCode', { code }, seller)).code
  expect([await redeem('000000'), await redeem(first.code), await redeem(first.code), await redeem(second.code)]).toEqual([
    900, 200, 500, 200,
  ])
  expect(await getOrder(id)).toMatchObject({
    payType: '2',
    orderStatus: 2,
    qmOrderOsa: [{ status: 5, canServe: 1 }, { status: 5 }, { status: 3 }],
  })
  const owner = await signIn(platform, account.seller)
  const earned = await balance(owner)
  expect((await call('POST /city/order/confirm', { osaId: first.id }, buyer)).code).toBe(200)
  expect(await balance(owner)).toBeCloseTo(earned + Number(first.actualPay), 2)
})

test('the shop calls the person for whom a visit was booked, and finds the order by their number', async () => {
  const order = await buy(SHOP.own, '2')
  const [ticket] = order.qmOrderOsa
  await bookTomorrow({ ...order, qmOrderOsa: [{ ...ticket, userName: '外婆', userPhone: '13977776666' }] })
  const { rows } = await store('GET /city-store/order/list?pageNum=1&pageSize=10&keyword=13977776666', undefined, await enterConsole())
  expect(rows).toMatchObject([{ id: order.id, qmOrderInfo: { consignee: '外婆', phone: '13977776666' } }])
})

test('a home service runs from booking to review, across merchant, staff and buyer', async () => {
  const seller = await enterConsole()
  const staffUser = await signIn(platform, account.newcomer)
  const logIn = () => store('POST /city-store/cityEmployee/login', {}, staffUser)
  expect((await logIn()).code).toBe(500)
  const [invitation] = (await store('GET /city-store/cityEmployee/inviteList', undefined, staffUser)).rows
  expect(invitation).toMatchObject({ storeId: SHOP.own, status: 1, qmBusiness: { businessName: '林夏家政服务' } })
  await store(`GET /city-store/cityEmployee/invited?storeId=${SHOP.own}&status=2`, undefined, staffUser)
  const staff = (await logIn()).data.access_token

  const order = await buy(SHOP.own, '2')
  const [{ id: ticketId, code }] = order.qmOrderOsa
  const { slot, reply } = await bookTomorrow(order)
  expect(reply.code).toBe(200)
  advance(10 * MINUTE)
  expect((await getOrder(order.id)).qmOrderOsa[0]).toMatchObject({ status: 1, date: '2026-05-02', startTime: slot.start })

  const desk = async (path: string) =>
    (await store(`GET /city-store/order/${path}`, undefined, seller)).rows.find(({ id }: { id: number }) => id === order.id)
  const { qmOrderOsaList, childOrderList } = await desk('list?pageNum=1&pageSize=50')
  const { start: starHour, end: endHour } = qmOrderOsaList[0].onSiteAppointment
  const span = `date=2026-05-02&starHour=${starHour}&endHour=${endHour}`
  const free = async () => (await store(`GET /city-store/employee/availableEmployeeList?${span}`, undefined, seller)).rows
  const employee = (await free()).find(({ userId }: { userId: number }) => userId === 3)
  const assignment = {
    employeeId: employee.id,
    userId: 3,
    orderId: order.id,
    orderOsaId: ticketId,
    childOrderId: childOrderList[0].id,
    date: '2026-05-02',
    starHour,
    endHour,
  }
  expect((await store('POST /city-store/employee/assignment', [], seller)).code).toBe(500)
  expect((await store('POST /city-store/employee/assignment', [assignment], seller)).code).toBe(200)
  expect((await free()).map(({ userId }: { userId: number }) => userId)).not.toContain(3)

  const act = (path: string, body: object) => store(`POST /city-store/cityEmployee/${path}`, body, staff)
  const [job] = (await store('GET /city-store/cityEmployee/employeeCalendarOsaDayList?date=2026-05-02', undefined, staff)).data
  const evidence = { id: job.id, serviceEvidence: '已到达', servicePic: PICTURE }
  expect((await act('startService', evidence)).code).toBe(500)
  expect((await act('employeeOsaCode', { code })).code).toBe(200)
  expect((await act('startService', { ...evidence, servicePic: '' })).code).toBe(500)
  expect([(await act('startService', evidence)).code, (await act('endService', evidence)).code]).toEqual([200, 200])
  expect(await desk('inProgressList')).toMatchObject({
    qmOrderOsaList: [{ status: 5, employeeAppointmentList: [{ endServicePic: PICTURE }] }],
  })

  await call('POST /city/order/confirm', { osaId: ticketId }, buyer)
  expect(await getOrder(order.id)).toMatchObject({ orderStatus: 3, isComment: 0 })
  const [{ id: childId, prodId }] = order.orderChildList
  const business = { orderItemId: order.id, score: 5, content: '很干净', pics: '', isAnonymous: 0 }
  expect((await call('POST /city/product/comm/add', { business, list: [{ childId, satisfiedScore: 2 }] }, buyer)).code).toBe(200)
  expect((await call('POST /city/product/comm/store/1/5', { storeId: SHOP.own })).rows[0]).toMatchObject({ content: '很干净', score: 5 })
  expect((await call('POST /city/product/comm/1/5', { prodId })).rows[0]).toMatchObject({ score: 2 })
})

test('two of three tickets are refunded to the cent, and the third can still be used', async () => {
  const before = await balance()
  const order = await buy(SHOP.hair, '1', 3)
  const [first, second, third] = order.qmOrderOsa
  const refund = (ids: number[]) =>
    call('POST /city/order/refund', { orderId: order.id, orderOsaIds: ids, applyReasonId: 1, applyReason: '计划有变' }, buyer)
  expect((await refund([first.id, second.id])).code).toBe(200)
  expect((await refund([second.id, third.id])).code).toBe(500)
  advance(MINUTE)
  expect(await balance()).toBeCloseTo(before - Number(third.actualPay), 2)
  expect(await getOrder(order.id)).toMatchObject({
    payStatus: 2,
    qmOrderOsa: [{ serveStatus: 3 }, { serveStatus: 3 }, { isServe: '0', status: 3 }],
    qmServeOrderList: [{ onlyReturnSchedule: '4' }, {}],
  })

  // Showing the QR code doesn't redeem a ticket, scanning it does. A ticket that expires unused is refunded.
  await call('POST /city/order/qrcode', { orderNumber: order.orderNumber, code: third.code }, buyer)
  advance(10 * MINUTE)
  expect((await getOrder(order.id)).qmOrderOsa[2].status).toBe(3)
  const scan = async () => (await testCaller(platform, '')('POST /counter/scan', { code: third.code })).code
  expect([await scan(), await scan()]).toEqual([200, 500])
  expect((await getOrder(order.id)).qmOrderOsa[2].status).toBe(5)
  const unused = await buy(SHOP.hair, '1')
  const paid = await balance()
  advance(91 * DAY)
  buyer = await signIn(platform)
  expect(await balance()).toBeCloseTo(paid + Number(unused.actualPay), 2)
})

test("a visit does not look refunded on the shop's page of its day because another ticket was", async () => {
  const order = await buy(SHOP.own, '2', 3)
  await bookTomorrow(order)
  const refund = { orderId: order.id, orderOsaIds: [order.qmOrderOsa[1].id], applyReasonId: 1, applyReason: '计划有变' }
  expect((await call('POST /city/order/refund', refund, buyer)).code).toBe(200)
  advance(MINUTE)
  const { rows } = await store('GET /city-store/order/osaList?date=2026-05-02', undefined, await enterConsole())
  const visit = rows.find(({ id }: { id: number }) => id === order.id)
  expect([visit.qmOrderOsaList[0].status, visit.serveStatus]).toEqual([1, undefined])
})

test('an edited service keeps only the stock that is left after its sales', async () => {
  const seller = await enterConsole()
  const [service] = (await store('GET /city-store/prod/list?status=1', undefined, seller)).rows
  const stored = async () => (await store(`GET /city-store/prod/${service.prodId}`, undefined, seller)).data
  const { totalStocks, skuList } = await stored()
  const [address] = (await call('POST /city/order/getRangeShop', { shopIds: SHOP.own }, buyer)).data.Y
  const order = { buyList: [{ skuId: skuList[0].skuId, num: 3 }], receiverInfo: { confirm_id: address.id }, submit: 1 }
  expect((await call('POST /city/order/buy', order, buyer)).code).toBe(200)
  expect((await store('PUT /city-store/prod', { ...(await stored()), price: 120 }, seller)).code).toBe(200)
  expect(await stored()).toMatchObject({ price: 120, totalStocks: totalStocks - 3, skuList: [{ actualStocks: totalStocks - 3 }] })
})

test('a shop decides on the after-sales of its own orders only', async () => {
  const seller = await enterConsole()
  const order = await buy(SHOP.own, '1', 2)
  for (const { code } of order.qmOrderOsa) await store('POST /city-store/order/osaCode', { code }, seller)
  const apply = (ids: number[]) =>
    call(
      'POST /city/order/serveOrder',
      { orderId: order.id, orderOsaIds: ids, applyReasonId: 101, applyReason: '未完成', supplement: '少洗了一只', supplementPic: '' },
      buyer,
    )
  await apply(order.qmOrderOsa.map(({ id }: { id: number }) => id))
  advance(MINUTE)
  const paid = await balance()
  const decide = async (act: string, serveOrderId: number) =>
    (await store(`POST /city-store/serveOrder/${act}`, { serveOrderId, reason: '已当面确认', pic: PICTURE }, seller)).code
  const list = (await store('GET /city-store/serveOrder/list?pageNum=1&pageSize=50', undefined, seller)).rows
  const own = list.filter(({ qmOrder }: { qmOrder: { id: number } }) => qmOrder.id === order.id)
  expect(own).toMatchObject([{ serveStatus: 2 }, { serveStatus: 2 }])

  expect(await decide('refuseRefund', own[0].id)).toBe(200)
  // The calendar pages send the order's id, which only decides the cases of that order.
  const others = list.filter(
    ({ serveStatus, qmOrder }: { serveStatus: number; qmOrder: { id: number } }) => serveStatus === 2 && qmOrder.id !== order.id,
  ).length
  expect([await decide('agreeRefund', 99_999), await decide('agreeRefund', order.id), await decide('agreeRefund', order.id)]).toEqual([
    500, 200, 500,
  ])
  advance(MINUTE)
  const later = (await store('GET /city-store/serveOrder/list?pageNum=1&pageSize=50', undefined, seller)).rows
  expect(later.filter(({ serveStatus }: { serveStatus: number }) => serveStatus === 2)).toHaveLength(others)
  expect(await balance()).toBeCloseTo(paid + Number(order.qmOrderOsa[0].actualPay), 2)

  const { qmServeOrderList } = await getOrder(order.id)
  const refused = qmServeOrderList.find(({ serveStatus }: { serveStatus: number }) => serveStatus === 4)
  expect((await call(`POST /city/order/serveOrder/interfere/${refused.id}`, undefined, buyer)).code).toBe(200)
  advance(MINUTE)
  expect(await getOrder(order.id)).toMatchObject({ payStatus: 4 })
})

test('booked orders are sorted by their next appointment', async () => {
  const { rows } = await store('GET /city-store/order/osaList?pageNum=1&pageSize=50', undefined, await enterConsole())
  const starts = rows.map(({ qmOrderOsaList: [ticket] }: { qmOrderOsaList: { date: string }[] }) => ticket!.date)
  expect(starts.length).toBeGreaterThan(5)
  expect(starts).toEqual([...starts].sort())
})

test("buyers can book the template's slots within the opening hours", async () => {
  const seller = await enterConsole()
  const order = await buy(SHOP.own, '2')
  const [{ prodId }] = order.qmOrderOsa
  const starts = async (date = '2026-05-02') =>
    (await call('POST /city/osa/list/v2', { businessId: 1, prodId, date })).data.map(({ start }: { start: string }) => start)
  expect((await call('POST /city/osa/list', { businessId: 1, prodId })).data).toHaveLength(14)
  expect([await starts(), await starts('2026-05-20')]).toEqual([['08:00', '10:00', '13:00', '15:00', '17:00'], []])
  // Today's slots that have begun are not offered.
  expect(await starts('2026-05-01')).toEqual(['17:00'])

  const [template] = (await store('GET /city-store/storeAppointment/list', undefined, seller)).rows
  const saturday = {
    week: 6,
    allDay: 0,
    appointmentTimeDTOList: [
      { startTime: '09:00:00', endTime: '10:00:00', num: 1 },
      { startTime: '14:00:00', endTime: '16:00:00', num: 2 },
    ],
  }
  const save = async (rules: object[]) =>
    (await store('POST /city-store/storeAppointment/addOrUpdate', { ...template, storeAppointmentRulesList: rules }, seller)).code
  expect(await save([{ ...saturday, appointmentTimeDTOList: [{ startTime: '11:00:00', endTime: '14:00:00', num: 1 }] }])).toBe(500)
  expect(await save([saturday])).toBe(200)
  expect(await starts()).toEqual(['09:00', '14:00'])
  expect((await call(`GET /city/product/${prodId}`)).data.availableUseTime).toMatch(/^周六 [\d:、-]+$/)
  expect((await bookTomorrow(order)).reply.code).toBe(200)
  const late = await buy(SHOP.own, '2')
  expect((await bookTomorrow(late)).reply.msg).toBe('该时段已约满，请重新选择')

  const hours = [{ week: 6, allDay: 0, appointmentTimeDTOList: [{ startTime: '08:00:00', endTime: '12:00:00' }] }]
  await store('POST /city-store/business/addOrUpdateBusinessTimeRules', hours, seller)
  expect((await store('GET /city-store//business/businessTime', undefined, seller)).data).toHaveLength(1)
  expect(await starts()).toEqual(['09:00'])
  expect((await call('POST /city/business', { id: SHOP.own })).data.workTime).toBe('周六 08:00-12:00')
})

test('appointments can be made and cancelled until an hour before they start, whole-day ones until the evening', async () => {
  const seller = await enterConsole()
  const order = await buy(SHOP.own, '2')
  const [{ id, prodId, userName, address, userPhone: phone }] = order.qmOrderOsa
  const slots = async () => (await call('POST /city/osa/list/v2', { businessId: SHOP.own, prodId, date: '2026-05-01' })).data
  advance(60 * MINUTE)
  expect(await slots()).toMatchObject([{ start: '17:00' }])
  advance(MINUTE)
  expect(await slots()).toEqual([])

  const friday = [{ week: 5, allDay: 1, appointmentTimeDTOList: [{ startTime: '00:00:00', endTime: '23:59:59', num: 5 }] }]
  await store('POST /city-store/business/addOrUpdateBusinessTimeRules', friday, seller)
  const [template] = (await store('GET /city-store/storeAppointment/list', undefined, seller)).rows
  await store('POST /city-store/storeAppointment/addOrUpdate', { ...template, storeAppointmentRulesList: friday }, seller)
  const [{ id: osaId }] = await slots()
  const book = () => call('POST /city/order/osa/add', { id, date: '2026-05-01', osaId, osaUserObj: { userName, address, phone } }, buyer)
  const cancel = () => call('POST /city/order/osa/cancel', { orderOsaId: id }, buyer)
  expect([(await book()).code, (await cancel()).code, (await book()).code]).toEqual([200, 200, 200])
  advance(7 * 60 * MINUTE)
  expect([await slots(), (await cancel()).code]).toEqual([[], 500])
})

test("simulated shops send staff within two minutes, then wait for the buyer's confirmation", async () => {
  const order = await buy(SHOP.appliances, '2')
  expect((await bookTomorrow(order)).reply.code).toBe(200)
  const state = async () => (await getOrder(order.id)).qmOrderOsa[0].status
  advance(20_000)
  expect(await state()).toBe(6)
  const [{ id }] = order.qmOrderOsa
  expect((await call('POST /city/order/osa/cancel', { orderOsaId: id }, buyer)).code).toBe(200)
  advance(5 * MINUTE)
  expect(await state()).toBe(2)
  expect((await bookTomorrow(order, 1)).reply.code).toBe(200)
  advance(2 * MINUTE)
  expect(await state()).toBe(5)
  advance(8 * DAY)
  expect(await state()).toBe(4)
})

test("users cannot read or change other people's records", async () => {
  const order = await buy(SHOP.own, '2')
  const [{ id, code, address, userName, userPhone }] = order.qmOrderOsa
  const { reply } = await bookTomorrow(order)
  expect(reply.code).toBe(200)
  const stranger = await signIn(platform, account.newcomer)
  const contact = { userName, address, phone: userPhone }
  const attempts: [address: string, body?: object][] = [
    [`GET /city/order/get/${order.id}`],
    [`GET /city/order/getId/${order.orderNumber}`],
    ['POST /city/order/qrcode', { orderNumber: order.orderNumber, code }],
    ['POST /city/order/confirm', { osaId: id }],
    ['POST /city/order/osa/cancel', { orderOsaId: id }],
    ['POST /city/order/osa/update', { id, date: '2026-05-02', osaId: 1, osaUserObj: contact }],
    ['POST /city/order/refund', { orderId: order.id, orderOsaIds: [id], applyReason: '不要了' }],
    ['POST /city/order/buy', { ...(await bodyFor(SHOP.own, '2', 1)), submit: 1 }],
  ]
  for (const [path, body] of attempts) {
    expect([path, (await call(path, body, stranger)).code]).toEqual([path, 500])
    expect([path, (await call(path, body)).code]).toEqual([path, 401])
  }

  // The same for another shop's merchant, an employee who is not assigned, and a buyer in the console.
  const seller = platform.tokens.issue('lifeSeller', 3, SHOP.hair)
  const staff = (await store('POST /city-store/cityEmployee/login', {}, buyer)).data.access_token
  const osa = { orderOsaId: id, userId: 4, employeeId: 2 }
  expect((await store('POST /city-store/order/osaCode', { code }, seller)).code).toBe(900)
  expect((await store(`GET /city-store/order/cancelOrder?code=${code}`, undefined, seller)).code).toBe(500)
  expect((await store(`GET /city-store/order/saleInfo?orderId=${order.id}`, undefined, seller)).code).toBe(500)
  expect((await store('POST /city-store/employee/assignment', [osa], seller)).code).toBe(500)
  expect((await store('POST /city-store/cityEmployee/employeeOsaCode', { code }, staff)).code).toBe(500)
  expect((await store('GET /city-store/order/list', undefined, buyer)).code).toBe(401)
  expect((await store('GET /city-store/cityEmployee/employeeOsaList', undefined, seller)).code).toBe(401)
  expect(
    (await admin('PUT /city-store/business', { id: SHOP.own, businessName: '我的了', serviceType: 1, address: '路' }, stranger)).code,
  ).toBe(500)
})

test('there are thirty shops near every place, and every picture has its file', async () => {
  const near = async (place: object, filter = {}) =>
    (await call('POST /city/products/1/100', { dis: '5km', categoryId: 1, ...place, ...filter })).data
  for (const [longitude, latitude] of [
    [120.13, 30.26],
    [120.17, 30.24],
    [120.21, 30.21],
    ['110.3071', '25.35478'],
    [13.4, 52.5],
  ])
    expect([longitude, (await near({ longitude, latitude })).length >= 30]).toEqual([longitude, true])
  const [cheap, dear] = (await near({ longitude: 120.13, latitude: 30.26 }, { keywords: '空调', priceSort: 'asc' })).map(
    ({ prods }: { prods: { price: number }[] }) => Math.min(...prods.map(({ price }) => price)),
  )
  expect(cheap).toBeLessThanOrEqual(dear)
  expect(await menuOf(SHOP.appliances)).toHaveLength(200)
  const pictures = new Set([
    ...platform
      .db(lifeServices)
      .list()
      .map(({ pic }) => pic),
    ...platform
      .db(lifeShops)
      .list()
      .map(({ logoPic }) => logoPic),
  ])
  expect([...pictures].filter((picture) => !existsSync(`public${picture}`))).toEqual([])
})

test('shops in every town can be reported', async () => {
  const search = { longitude: 13.4, latitude: 52.5, dis: '5km', categoryId: 1 }
  const { businessId } = (await call('POST /city/products/1/100', search)).data.at(-1)
  const report = { businessId, reason: '冒名顶替', phone: '13900001111', intro: '来的不是本人', pic: '' }
  expect((await call('POST /takeout/report/business', report, buyer)).msg).toMatch(/^JB\d+$/)
})

test('a merchant opens a shop, and sells a service once it is approved', async () => {
  const form = { businessName: '拒绝家政', serviceType: 2, address: '文苑路1号', longitude: 120.13, latitude: 30.26, phone: '13800000002' }
  const current = async () => (await admin('GET /city-store/business/list', undefined, buyer)).rows.at(-1)
  expect((await admin('POST /city-store/business', form, buyer)).code).toBe(200)
  advance(10_000)
  const refused = await current()
  expect(refused).toMatchObject({ isAuditing: 0, reason: expect.stringContaining('不一致') })
  await admin('PUT /city-store/business', { ...refused, businessName: '陈默家政', isAuditing: 2 }, buyer)
  expect(await current()).toMatchObject({ isAuditing: 1 })
  advance(10_000)

  const { access_token: seller, QmBusiness: shop } = (await admin('POST /city-store/login', {}, buyer)).data
  const send = async (address: string, body?: object) => {
    const reply = await store(address, body, seller)
    expect([address, reply.code]).toEqual([address, 200])
    return reply
  }
  const saturday = [{ week: 6, allDay: 1, appointmentTimeDTOList: [{ startTime: '00:00:00', endTime: '23:59:59', num: 5 }] }]
  await send('POST /city-store/business/addOrUpdateBusinessTimeRules', saturday)
  await send('POST /city-store/storeAppointment/addOrUpdate', { id: null, name: '周六', storeAppointmentRulesList: saturday })
  await send('POST /city-store/shopProdCategory/add', { shopCategoryName: '保洁', sort: 1 })
  advance(10_000)
  const [template] = (await send('GET /city-store/storeAppointment/list')).rows
  const [category] = (await send('GET /city-store/shopProdCategory/list?status=4')).rows
  const service = {
    prodName: '擦玻璃', imgs: PICTURE, categoryId: 2, shopCategoryIds: category.shopCategoryId, serviceType: 2, price: '99.9', totalStocks: '10', validDay: '30',
    storeAppointmentId: String(template.id), employeeNum: 1, qmProdDetailsDescriptionList: [{ title: '面积', description: '20平米' }], buyDescriptionDTOList: [], skuList: [{ properties: '1:1;' }],
  } // prettier-ignore
  const { prodId } = (await send('POST /city-store/prod', service)).data
  expect(await menuOf(shop.id)).toEqual([])
  advance(10_000)
  expect(JSON.parse((await call(`GET /city/product/${prodId}`)).data.content)).toEqual([{ title: '面积', description: '20平米' }])

  // Saved edits are reviewed again. Taking the service off sale is not an edit.
  const stored = async () => (await send(`GET /city-store/prod/${prodId}`)).data
  await send('PUT /city-store/prod', { ...(await stored()), price: 120 })
  expect(await stored()).toMatchObject({ status: 3, price: 120 })
  await send('PUT /city-store/prod', { ...(await stored()), status: 0 })
  advance(10_000)
  expect(await stored()).toMatchObject({ status: 0 })
  await send(`POST /city-store/prod/${prodId}`)
  // Baskets and orders still refer to the deleted service by its id.
  expect((await send('POST /city-store/prod', service)).data.prodId).not.toBe(prodId)
})
