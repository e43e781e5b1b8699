import { expect, test } from 'vitest'
import { buildUrl } from '@/kit/nav'
import { createPlatform } from '~platform/index'
import { cars } from '~platform/domains/cars/records/cars'
import { enquiries, favourites, visits } from '~platform/domains/cars/records/buyerActivity'
import { complaints, reservations, type Reservation } from '~platform/domains/cars/records/reservations'
import { DEMO_STORE, profiles, stores } from '~platform/domains/cars/records/stores'
import { demoUser } from '~platform/domains/people/records'
import type { Account } from '~test/accounts'
import { openPage, type Screen } from '~test/page'
import { deadButtons } from '~test/visibleText'

const FOLDER = '/pagesA/usedCar/'
const CAR = 5
const VISIT = 902

/** A market with a single car, and records of two buyers about it. No two fields have the same value. */
function smallMarket() {
  const platform = createPlatform()
  const { db } = platform
  for (const clear of [favourites, visits, enquiries, complaints, reservations].map((table) => db(table as typeof visits)))
    clear.removeAll(() => true)
  db(cars).removeAll(({ id }) => id !== CAR)
  Object.assign(db(cars).get(CAR)!, {
    vin: 'LOV5', carNumber: '浙A55555', series: '云骋特别版', year: '2020款', color: '墨绿', seats: '7', transmission: '双离合', fuelType: '乙醇',
    structure: '敞篷车', firstRegist: '2021-03-04', registEare: '宁波市', mileage: 4.2, transfers: 3, lastTransfers: '2023-05-06', price: 7.5,
    newPrice: 9.9, strongInsuranceTime: '2099-07-08', accident: '剐蹭', serviceHistory: '朋友的店', bargaining: '当面谈', equipment: ['电动敞篷'],
    carPic: 'own/car', carImg: 'own/front,own/back', mileageImg: 'own/km', maintenanceImg: 'own/service', insuranceImg: 'own/claim', carVideo: 'own/film',
    carCover: 'own/cover',
  }) // prettier-ignore
  Object.assign(db(stores).get(DEMO_STORE)!, {
    businessName: '海曙车行', logoPic: 'own/logo', areaName: '浙江省宁波市', cityName: '宁波市', street: '海曙区中山路1号', phone: '13911110001',
    licenseImageId: 'own/licence', idCard: 'own/id1', idCard1: 'own/id2', businessPic: 'own/shop', storeLeasePic: 'own/lease',
  }) // prettier-ignore
  for (const [userId, userName, reservationId] of [
    [demoUser.newcomer, '别人', VISIT - 1],
    [demoUser.buyer, '买家', VISIT],
  ] as const) {
    const at = new Date(2024, 1, userId, 10, 30).getTime()
    const own = { userId, carId: CAR, at, createdAt: at }
    db(profiles).add({ id: userId, userName, pic: `own/${userId}` })
    db(favourites).add(own)
    db(visits).add(own)
    db(enquiries).add({ ...own, storeId: DEMO_STORE, phone: '13922220002', hasOldCar: true })
    db(reservations).add({
      ...own, id: reservationId, storeId: DEMO_STORE, date: '2024-02-29', timeRange: '14:00-15:00', phone: '13933330003', status: 5, refuse: '', refusePic: '',
      employeeId: 503, review: { score: 4, comment: `${userName}看过了`, isAnonymous: false, reply: `谢谢${userName}`, date: '2024-03-01 09:00:00' },
    }) // prettier-ignore
    db(complaints).add({
      ...own, reservationId, phone: '13944440004', info: `${userName}等了很久`, pic: 'own/proof', isHandled: true, feedback: `已向${userName}道歉`,
      feedbackTime: '2024-03-02 08:00:00',
    }) // prettier-ignore
  }
  return platform
}

const ROW = '云骋特别版|2021年/4.2万公里/宁波市|7.5万'
const PLACE = '浙江省宁波市海曙区中山路1号'

const linesOf = (screen: Screen) => screen.text().replaceAll('\n', '|')
/** "…" stands for any text that is not part of a record. */
const toPattern = (text: string) =>
  new RegExp(
    `^${text
      .replace(/\n\s*/g, '')
      .replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
      .replaceAll('…', '.*')}$`,
  )

test.each<[page: string, text: string, pictures: string]>([
  ['index', '…|云骋特别版|2021年/4.2万公里|7.5万|首页|…', 'car'],
  [
    `carDetail?carId=${CAR}`,
    `1/2|7.5万新车含税价：9.9万|预约看车|云骋特别版|低里程|电动敞篷|档案2021-03上牌时间4.2万公里表显里程3次过户次数宁波市上牌地|
    参数1.5L排量双离合变速箱乙醇燃料类型7座座位数|亮点低里程 · 电动敞篷|海曙车行 在售车辆1辆 地址：${PLACE}|全部车型|优惠咨询|
    评价（2）查看全部|别人|别人看过了|旧车卖高价|…`,
    'front front back back logo 3 cover front back',
  ],
  [
    `carBasicInfo?carId=${CAR}`,
    `…|基本信息|云骋|品牌|云骋特别版|车型|2020款|年款|墨绿|车身颜色|敞篷车|车身结构|7座|座位数|
    牌证信息|2021-03-04|首次上牌|宁波市|上牌地|3次|过户次数|2023-05-06|上次过户|2099-07-08|交强险到期|国六|排放标准|
    车况信息|4.2万公里|表显里程|剐蹭|事故记录|朋友的店|维保习惯|当面谈|议价|…`,
    '',
  ],
  [
    `carCommList?carId=${CAR}`,
    `评价|别人|2024-03-01 09:00:00|别人看过了|商家回复：谢谢别人|买家|2024-03-01 09:00:00|买家看过了|商家回复：谢谢买家`,
    '3 2',
  ],
  [`carShop?shopId=${DEMO_STORE}`, `二手车店铺|海曙车行|在售1|资质信息|${PLACE}导航|在售车辆1|更多|${ROW}|…`, 'logo car'],
  ['mine/footprint', `…|2024-02-02|${ROW}`, 'car'],
  ['mine/myCollect', `我的收藏|管理|${ROW}|删除`, 'car'],
  ['mine/askPrice', '我的询价|云骋特别版|询价时间：2024-02-02 10:30:00|海曙车行|在售车辆1辆|联系商家|没有更多了', 'car logo'],
  ['mine/reservationList', `…|已取消|预约时间：02-29 14:00-15:00已评价|云骋特别版|${PLACE}|联系商家`, 'car'],
  [`mine/reservationDetail?id=${VISIT}&prodId=${CAR}`, `…|海曙车行|联系商家|${ROW}|预约时间02-29 14:00-15:00|店铺地址${PLACE}`, 'logo car'],
  [`mine/evaluate?id=${VISIT}&carId=${CAR}`, `评价|云骋特别版|${PLACE} 海曙车行|评分|…`, 'car'],
  ['mine/myEvaluate', `我的评价|2024-03-01 09:00:00|公开|买家看过了|${ROW}|商家回复：谢谢买家`, 'car'],
  ['mine/myComplaint', '…|已处理|2024-02-02 10:30:00|已处理|买家等了很久|处理记录|已向买家道歉|2024-03-02 08:00:00', 'proof'],
  [
    `store/saleCarInfo?prodId=${CAR}`,
    `…|VIN码|LOV5|车牌号|浙A55555|品牌|云骋|车系|云骋特别版|年款|2020款|颜色|墨绿|座位数|7|变速箱类型|双离合|燃料类型|乙醇|车身结构|敞篷车|
    车辆信息|首次上牌|2021-03-04|上牌地|宁波市|当前里程|4.2万公里|里程图|过户次数|3|上次过户|2023-05-06|交强险到期|2099-07-08|
    事故记录|事故记录|剐蹭|维保习惯|维保习惯|朋友的店|…`,
    'km service claim front back cover',
  ],
  [
    `store/saleCar?prodId=${CAR}`,
    `…|VIN码|LOV5|车牌号|浙A55555|品牌/车系云骋|车型云骋特别版|年款|2020款|颜色|墨绿|座位数|7|
    变速箱类型双离合|燃料类型乙醇|车身结构敞篷车|下一步`,
    '',
  ],
  ['store/prod/prodList', '…|审核失败|已上架云骋特别版¥7.50万|查看|下架|添加商品', 'car'],
  [
    `store/order/orderDetail?id=${VISIT}`,
    `…|买家|${ROW}|预约时间|2024-02-29 14:00-15:00|店铺地址|${PLACE}|服务员工|沈卓 000-6000000|
    用户评价：|买家|买家看过了|海曙车行|谢谢买家`,
    '2 car 2 logo',
  ],
  [
    `creatShop/applyStoreInfo?businessId=${DEMO_STORE}`,
    '…|店铺名称*|海曙车行|店铺地址*浙江省宁波市|详细地址*海曙区中山路1号',
    'licence id1 id2 shop lease',
  ],
])('%s shows the whole record, and nothing of other users', async (page, text, pictures) => {
  const screen = await openPage(FOLDER + page, { as: /^(store|creat)/.test(page) ? 'seller' : 'buyer', platform: smallMarket() })
  expect(linesOf(screen)).toMatch(toPattern(text))
  const names = screen.queryAll('img').map((image) => image.getAttribute('src')!.split('own/')[1])
  expect(names.filter(Boolean).join(' ')).toBe(pictures)
  expect(deadButtons()).toEqual([])
})

test('a shop shows each document under its name', async () => {
  const screen = await openPage(`${FOLDER}carShop?shopId=${DEMO_STORE}`, { platform: smallMarket() })
  await screen.tap('资质信息')
  const documents = screen.queryAll('section.licence').map((part) => part.textContent! + part.querySelector('img')!.getAttribute('src'))
  expect(documents).toEqual(['营业执照own/licence', '门店照片own/shop'])
})

test.each([
  ['商家端', 'store/index'],
  ['用户端', 'mine/index'],
  ['员工端', 'staff/index'],
])('the role %s opens its own page', async (role, page) => {
  const screen = await openPage(`${FOLDER}selectRole?type=user`)
  await screen.tap(role)
  expect(screen.route().path).toBe(FOLDER + page)
})

test('a photo of a car opens in full screen', async () => {
  const screen = await openPage(`${FOLDER}carDetail?carId=${CAR}`, { platform: smallMarket() })
  await screen.tap('查看第2张实拍图')
  await screen.see('2 / 2')
})

test('a store sees the state of each booking, and can assign an employee to a new one', async () => {
  const platform = smallMarket()
  platform.db(reservations).remove(VISIT - 1)
  const booking = platform.db(reservations).get(VISIT)!
  const car = '云骋特别版|预约时间：2099-02-28 14:00-15:00'
  for (const [status, row, state] of [
    [5, `买家已评价|${car}`, '订单已评价|此订单已评价服务，详情可在下方查看|买家'],
    [4, `买家已拒绝|${car}`, '订单已拒绝|您已拒绝用户的预约申请|商家拒绝原因：已售出|买家'],
    [3, `买家已取消|${car}`, '预约已取消|此订单已取消服务，详情可在下方查看|买家'],
    [2, `买家已完成|${car}`, '订单已完成|此订单已完成服务，详情可在下方查看|买家'],
    [1, `买家待看车|${car}`, '已接单，等待用户上门看车|您已接受用户的看车预约，请耐心等待用户上门看车|买家'],
    [0, `分配员工|待接单|${car}|拒绝接单|接单`, '新的看车预约，请尽快处理|用户已提交看车申请，请在预约单列表中处理|买家'],
  ] as const) {
    Object.assign(booking, { status, date: '2099-02-28', refuse: '已售出', employeeId: status && 503 } satisfies Partial<Reservation>)
    const screen = await openPage(`${FOLDER}store/order/orderList`, { as: 'seller', platform })
    expect(linesOf(screen)).toMatch(toPattern(`…|已拒绝|${row}`))
    await screen.tap('云骋特别版')
    expect(linesOf(screen)).toMatch(toPattern(`预约详情|${state}|…`))
    if (status) continue
    await screen.back()
    await screen.tap('分配员工')
    await screen.tap('沈卓')
    await screen.tap('确定')
    expect(booking).toMatchObject({ status: 1, employeeId: 503 })
  }
})

test('the review pages of a car and of a store show each state', async () => {
  const platform = smallMarket()
  const [car, store] = [platform.db(cars).get(CAR)!, platform.db(stores).get(DEMO_STORE)!]
  const expectReview = async (page: string, text: string) =>
    expect(linesOf(await openPage(FOLDER + page, { as: 'seller', platform }))).toBe(text)
  for (const [status, text] of [
    [0, '已下架|这辆车不在售，可在商品管理中重新上架'],
    [1, '审核通过|您的车辆已上架，买家现在可以看到它了|查看车辆'],
    [2, '审核中...|请您耐心等待，您提交的卖车申请还在审核中...'],
    [3, '审核不通过|根据系统审批，您提交的申请照片模糊的地方审核未通过，请调整后重新申请|重新申请'],
  ] as const) {
    Object.assign(car, { status, reason: '照片模糊的' })
    await expectReview(`store/releaseCarStatus?prodId=${CAR}`, `汽车发布|${text}`)
  }
  for (const [state, text] of [
    [1, '审核通过|恭喜您成为商家，现在可以发布和管理车辆了|进入商家端'],
    [2, '审核中|请您耐心等待，您提交的申请还在审核中…'],
    [3, '审核不通过|根据系统审批，您提交的申请被驳回，驳回原因如下：|执照过期|重新申请'],
  ] as const) {
    Object.assign(store, { state, reason: '执照过期' })
    await expectReview('creatShop/applyStoreStatus', `入驻信息登记已提交|${text}`)
  }
})

test.each<[page: string, account: Account, ways: Record<string, string>]>([
  [
    'index',
    'buyer',
    { 更多品牌: 'brandCar', 更多条件: 'filterCar', 准新车: 'searchResult?keyword=准新车', 云骋特别版: `carDetail?carId=${CAR}` },
  ],
  [
    'mine/index',
    'seller',
    {
      足迹: 'mine/footprint',
      收藏: 'mine/myCollect',
      询价: 'mine/askPrice',
      预约: 'mine/reservationList',
      卖车: 'store/saleCar',
      我的点评: 'mine/myEvaluate',
      我的投诉: 'mine/myComplaint',
      我卖的车: 'store/prod/prodList',
      切换角色: 'selectRole?type=user',
    },
  ],
  [
    `carDetail?carId=${CAR}`,
    'buyer',
    {
      全部车型: `carShop?shopId=${DEMO_STORE}`,
      店铺: `carShop?shopId=${DEMO_STORE}`,
      '评价（2）查看全部': `carCommList?carId=${CAR}`,
      亮点: `carBasicInfo?carId=${CAR}`,
    },
  ],
  [`mine/reservationDetail?id=${VISIT}&prodId=${CAR}`, 'buyer', { 云骋特别版: `carDetail?carId=${CAR}` }],
  [
    'store/index',
    'seller',
    { 商品管理: 'store/prod/prodList', 预约: 'store/order/orderList', 云骋特别版: `store/order/orderDetail?id=${VISIT - 1}` },
  ],
  [`store/saleCarInfo?prodId=${CAR}`, 'seller', { 重新编辑: `store/saleCar?prodId=${CAR}` }],
])('every link on %s opens the right page', async (page, as, ways) => {
  const screen = await openPage(FOLDER + page, { as, platform: smallMarket() })
  for (const [name, to] of Object.entries(ways)) {
    await screen.tap(name)
    const { path, query } = screen.route()
    expect(decodeURIComponent(buildUrl(path, query)), name).toBe(FOLDER + to)
    await screen.back()
  }
})
