import { beforeEach, expect, test, vi } from 'vitest'
import { findError } from '@/components/form/formCheck'
import { globalStore } from '@/core/store'
import { pickVideo, videoPoster } from '@/kit/device'
import { shrinkVideo } from '@/kit/device/shrinkVideo'
import { nav } from '@/kit/nav'
import { cars } from '~platform/domains/cars/records/cars'
import { demoUser, users } from '~platform/domains/people/records'
import { makePicture, setDevicePosition } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { toggleAccident } from '../parts/selling/accidents'
import { newCar, type CarDraft } from '../parts/selling/draft'
import { basicRules, historyRules, mediaRules, priceRules } from '../parts/selling/rules'

vi.mock('@/kit/device', async (load) => ({
  ...(await load<object>()),
  pickVideo: vi.fn(),
  videoPoster: vi.fn(() => Promise.reject(new Error('No poster'))),
}))
vi.mock('@/kit/device/shrinkVideo', () => ({ shrinkVideo: vi.fn() }))
beforeEach(() => void vi.mocked(shrinkVideo).mockReset())

const START = '/pagesA/usedCar/store/saleCar'
const completeCar: CarDraft = {
  ...newCar(),
  vin: 'LOV1', carNumber: '浙A1', brandName: '云骋', brandId: 2, carId: 201, series: '云骋S3', year: '2022款', color: '白', seats: 5, transmission: '自动挡',
  fuelType: '汽油', structure: '轿车', firstRegist: '2022-06-01', registEare: '杭州市', mileage: 0, mileageImg: '/km.png', transfers: 0,
  strongInsuranceTime: '2099-02-28', accident: '无', serviceHistory: '4S店', carImg: '/1.png', carVideo: '/v.mp4', carCover: '/c.png', price: '0', bargaining: '否',
} // prettier-ignore

test.each([
  [{}, undefined],
  [{ vin: '' }, '请输入VIN码'],
  [{ vin: 'x'.repeat(30), series: '车'.repeat(50), seats: '10000' }, undefined],
  [{ vin: 'x'.repeat(31) }, 'VIN码不得超过30个字符'],
  [{ series: '车'.repeat(51) }, '车系不得超过50个字符'],
  [{ seats: '0' }, '请输入座位数且座位数不能为0'],
  [{ seats: '05' }, '座位数格式不正确'],
  [{ seats: '10001' }, '座位数不得超过10000'],
  [{ firstRegist: '2099-01-01' }, '首次上牌时间格式不正确，请重新选择'],
  [{ firstRegist: '2022-02-30' }, '首次上牌时间格式不正确，请重新选择'],
  [{ mileage: '', mileageImg: '' }, '请输入当前里程数'],
  [{ mileage: '-1' }, '当前里程数格式不正确'],
  [{ transfers: null }, '请输入过户次数'],
  [{ transfers: 1 }, '请选择上次过户时间'],
  [{ transfers: 1, lastTransfers: '2099-01-01' }, '上次过户时间格式不正确，请重新选择'],
  [{ strongInsuranceTime: '2099-04-31' }, '交强险过期时间格式不正确，请重新选择'],
  [{ carImg: '', carCover: undefined }, '请上传车辆照片'],
  [{ carCover: undefined }, '请上传车辆视频封面'],
  [{ price: '' }, '请输入车辆价格'],
  [{ price: 0 }, '请输入车辆价格'],
  [{ price: '-1' }, '车辆价格格式不正确'],
  [{ price: '12万' }, '车辆价格格式不正确'],
])('checks a car with %o', (change, message) => {
  const car = { ...completeCar, ...change }
  expect(findError(car, [...basicRules, ...historyRules(car), ...mediaRules, ...priceRules])?.message).toBe(message)
})

test('selecting "无" clears all accidents, and selecting an accident clears "无"', () => {
  const taps = ['剐蹭', '换件', '剐蹭', '无', '无', '泡水']
  const states = taps.map(
    (
      (ticked: string[]) => (kind) =>
        (ticked = toggleAccident(ticked, kind)).join(',')
    )([]),
  )
  expect(states).toEqual(['剐蹭', '剐蹭,换件', '换件', '无', '无', '泡水'])
})

async function uploadPictures(screen: Screen, tile: string, ...names: string[]) {
  await screen.tap(tile)
  await screen.tap('相册')
  await screen.pick(...names.map(makePicture))
}
const mockVideo = (duration: number, size = 1000) => {
  const file = new File(['film'], 'film.mp4', { type: 'video/mp4' })
  Object.defineProperty(file, 'size', { value: size })
  vi.mocked(pickVideo).mockResolvedValueOnce({ file, url: 'blob:film', size, type: file.type, duration, width: 1920, height: 1080 })
}

async function fillFirst(screen: Screen) {
  const texts = {
    请输入VIN码: 'LOV9',
    请输入车牌号: '浙A99999',
    '请输入年款 如2022款': '2023款',
    请输入车辆颜色: '蓝色',
    请输入车辆座位数: '7',
  }
  for (const [placeholder, text] of Object.entries(texts)) await screen.type(placeholder, text)
  await screen.tap('请选择品牌/车系')
  await screen.tap('奔驰')
  await screen.tap('奔驰远峰')
  for (const [row, choice] of [
    ['请选择车型', '奔驰远峰 2.0L 自动豪华型'],
    ['请选择变速箱类型（手动/自动）', '自动挡'],
    ['请选择燃料类型（汽油/新能源）', '柴油'],
    ['请输入车身结构（SUV/轿车）', 'SUV'],
  ] as const) {
    await screen.tap(row)
    await screen.tap(choice)
  }
}

test("a car is entered on four pages, with steps back in between, and appears in the dealer's list", async () => {
  const screen = await openPage('/pagesA/usedCar/store/prod/prodList', { as: 'seller' })
  await screen.tap('添加商品')
  await fillFirst(screen)
  await screen.tap('下一步')

  await screen.type('首次上牌', '2023-03-04')
  await screen.tap('请选择车辆上牌地')
  await screen.tap('浙江省')
  await screen.tap('宁波市')
  await screen.type('请输入当前里程(万公里)', '4.25')
  await uploadPictures(screen, '请上传当前里程图', 'km')
  await screen.tap('请输入过户次数')
  await screen.tap('2')
  await screen.type('上次过户', '2025-06-07')
  await screen.type('交强险到期', '2099-08-09')
  await screen.tap('请选择事故类型')
  await screen.tap('剐蹭')
  await screen.tap('换件')
  await screen.tap('确认选择')
  await screen.tap('上一步')
  expect(screen.text()).toContain('奔驰/奔驰远峰')
  await screen.tap('下一步')
  expect(screen.text()).toContain('剐蹭,换件')
  await screen.tap('下一步')

  await screen.tap('请选择维保习惯')
  await screen.tap('混合')
  const [service, claims, photos] = screen.queryAll('[aria-label=添加文件]')
  for (const [tile, names] of [
    [service, ['s1']],
    [claims, ['c1']],
    [photos, ['p1', 'p2']],
  ] as const) {
    await screen.tap(tile!)
    await screen.tap('相册')
    await screen.pick(...names.map(makePicture))
  }
  mockVideo(59)
  await screen.tap('上传视频')
  await screen.tap('摄影')
  expect(screen.toasts().at(-1)).toBe('视频时长不得少于1分钟')
  mockVideo(60)
  await screen.tap('上传视频')
  await screen.tap('摄影')
  await uploadPictures(screen, '上传视频封面', 'cover')
  await screen.tap('上一步')
  await screen.tap('下一步')
  await screen.tap('下一步')

  await screen.type('请输入车辆售卖价格(万元)', '12.50')
  await screen.tap('请设置议价')
  await screen.tap('可小范围议价')
  await screen.back()
  await screen.tap('下一步')
  screen.reply('POST /car', { code: 500, msg: '系统维护中' }, { once: true })
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('系统维护中')
  void screen.tap('提交')
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('发布成功，请等待管理员审核')
  await screen.see('审核中')
  expect(screen.route().path).toBe('/pagesA/usedCar/store/prod/prodList')

  const sent = screen.sent.to('/car').filter(({ method }) => method === 'POST')
  expect(sent).toHaveLength(2)
  const made = screen.platform.db(cars).list({ userId: demoUser.seller }).at(-1)!
  const address = expect.stringMatching(/^\S+$/)
  expect(made).toMatchObject({
    vin: 'LOV9', carNumber: '浙A99999', brandId: 1, brandName: '奔驰', carId: 102, series: '奔驰远峰 2.0L 自动豪华型', year: '2023款', color: '蓝色', seats: '7',
    transmission: '自动挡', fuelType: '柴油', structure: 'SUV', firstRegist: '2023-03-04', registEare: '宁波市', mileage: '4.25', mileageImg: address,
    transfers: 2, lastTransfers: '2025-06-07', strongInsuranceTime: '2099-08-09', accident: '剐蹭,换件', serviceHistory: '混合', maintenanceImg: address,
    insuranceImg: address, carVideo: address, carCover: address, price: 12.5, bargaining: '可小范围议价', businessId: 1, status: 2,
  }) // prettier-ignore
  const pictures = made.carImg.split(',')
  expect([pictures.length, made.carPic]).toEqual([2, pictures[0]])
  expect(new Set([...pictures, made.mileageImg, made.maintenanceImg, made.insuranceImg, made.carCover, made.carVideo]).size).toBe(7)

  // The draft is cleared, so that the next car starts with an empty form.
  expect(globalStore.usedCarSeller.usedCarSellerCarInfo).toBeNull()
  await screen.tap('添加商品')
  expect(screen.query<HTMLInputElement>('[placeholder=请输入VIN码]')!.value).toBe('')
})

test('another series clears the model, the same series keeps it, and a rejected car can be submitted again', async () => {
  const screen = await openPage('/pagesA/usedCar/store/releaseCarStatus?prodId=37', { as: 'seller' })
  const stored = { ...screen.platform.db(cars).get(37)! }
  await screen.see('您提交的申请中车辆照片与所填颜色不一致的地方审核未通过')
  await screen.tap('重新申请')
  const choose = async (brand: string, series: string) => {
    await screen.tap('品牌/车系')
    await screen.tap(brand)
    await screen.tap(series)
  }
  await choose('安途', '安途安家')
  expect(screen.text()).toContain(stored.series)
  await choose('安途', '安途安行')
  expect(screen.text()).not.toContain(stored.series)
  await screen.tap('请选择车型')
  await screen.tap('安途安行 1.5L 手动舒适型')
  await screen.type('颜色', '墨绿')
  for (let step = 0; step < 3; step++) await screen.tap('下一步')
  await screen.tap('提交')
  await screen.see('审核中...')
  expect(screen.platform.db(cars).get(37)).toMatchObject({
    ...stored,
    carId: 1201,
    series: '安途安行 1.5L 手动舒适型',
    newPrice: 6.49,
    color: '墨绿',
    status: 2,
    reason: '',
    createdAt: expect.any(Number),
  })
  screen.platform.schedule.advance(6000)
  await nav.push('/pagesA/usedCar/store/releaseCarStatus', { prodId: 37 })
  await screen.see('审核通过')
  await screen.tap('查看车辆')
  expect(screen.route()).toEqual({ path: '/pagesA/usedCar/carDetail', query: { carId: '37' } })
})

test('compresses a large video while the user goes on, and can be cancelled', async () => {
  const screen = await openPage(`${START}?prodId=1`, { as: 'seller' })
  const next = () => screen.tap('下一步')
  await next()
  await next()
  await screen.tap('删除视频')
  const calls: Parameters<typeof shrinkVideo>[1][] = []
  const resolvers: ((shrunk: Awaited<ReturnType<typeof shrinkVideo>>) => void)[] = []
  vi.mocked(shrinkVideo).mockImplementation((_, options) => {
    calls.push(options)
    return new Promise((resolve) => resolvers.push(resolve))
  })
  const add = async () => {
    mockVideo(300, 90e6)
    await screen.tap('上传视频')
    await screen.tap('摄影')
    await vi.waitFor(() => expect(calls).toHaveLength(resolvers.length))
    await screen.see('压缩中')
  }

  await add()
  calls[0]!.signal!.addEventListener('abort', () => resolvers[0]!({ failure: 'canceled' }))
  await screen.tap('取消')
  await screen.see('上传视频')
  expect(screen.toasts()).toEqual([])

  await add()
  resolvers[1]!({ failure: 'codec' })
  await screen.see('请用手机相册或剪辑软件把视频压缩到10MB以内')
  await screen.tap('知道了')

  await add()
  calls[2]!.onProgress!(0.426)
  await screen.see('42%')
  await next()
  expect(screen.toasts().at(-1)).toBe('请等待视频上传完成')
  await screen.tap('上一步')
  // Without a chosen cover, a picture from the video is used.
  vi.mocked(videoPoster).mockResolvedValueOnce('/poster.jpg')
  screen.reply('/poster.jpg', new Response('picture'))
  resolvers[2]!({ video: new Blob(['small'], { type: 'video/mp4' }), seconds: 300 })
  await screen.settle()
  await next()
  await vi.waitFor(() => expect(screen.query('[aria-label=播放视频]')).toBeTruthy())
  expect(screen.sent.last('/file/upload')?.headers ?? {}).not.toHaveProperty('Authorization')
  await next()
  expect(screen.route().path).toBe('/pagesA/usedCar/store/saleCarThird')
})

test('opening a later page without a draft leads to the first one, and leaving a form with input asks for confirmation', async () => {
  const screen = await openPage('/pagesA/usedCar/store/saleCarThird', { as: 'seller' })
  expect(screen.route().path).toBe(START)
  await screen.type('请输入VIN码', 'LOV9')
  await screen.back()
  await screen.tap('继续填写')
  expect(screen.query<HTMLInputElement>('[placeholder=请输入VIN码]')!.value).toBe('LOV9')
  await screen.back()
  await screen.tap('离开')
  expect(screen.route().path).not.toBe(START)
})

test('a user without a verified name is told at the start, and can verify it at the end without losing the draft', async () => {
  const screen = await openPage(START, { as: 'new' })
  await screen.tap('稍后认证')
  globalStore.usedCarSeller.setCarInfo({ ...completeCar })
  await nav.push('/pagesA/usedCar/store/saleCarThird')
  await screen.tap('提交')
  await screen.tap('去认证')
  expect(screen.route().path).toBe('/pagesA/usedCar/mine/realName')
  screen.platform.db(users).get(demoUser.newcomer)!.realName = { trueName: '新', card: '', phone: '', pictures: [] }
  await screen.back()

  // Going back is blocked while the car is being submitted, so that it is not submitted twice.
  const arrive = screen.hold('POST /car', { code: 500, msg: '系统维护中' })
  await screen.tap('提交')
  await screen.back()
  expect(screen.toasts().at(-1)).toBe('正在提交，请稍候')
  expect(screen.route().path).toBe('/pagesA/usedCar/store/saleCarThird')
  await arrive()
  expect(screen.toasts().at(-1)).toBe('系统维护中')

  await screen.tap('提交')
  expect(screen.platform.db(cars).find({ userId: demoUser.newcomer })).toMatchObject({ vin: 'LOV1', price: 0, status: 2 })
})

test('after a lost reply, a car is published only once, with the latest price', async () => {
  const screen = await openPage(START, { as: 'seller' })
  const made = () => screen.platform.db(cars).list({ carPic: '/own.png' })
  const publish = async (times: number) => {
    globalStore.usedCarSeller.setCarInfo({ ...completeCar, carImg: '/own.png', price: '6.5' })
    await nav.push('/pagesA/usedCar/store/saleCarThird')
    for (let tap = 0; tap < times; tap++) await screen.tap('提交')
  }
  screen.loseReply('POST /car')
  await publish(2)
  expect(screen.toasts().at(-1)).toBe('发布成功，请等待管理员审核')
  expect(made()).toMatchObject([{ price: 6.5 }])

  screen.platform.db(cars).removeAll({ carPic: '/own.png' })
  screen.loseReply('POST /car')
  await publish(1)
  await screen.type('价格', '7.2')
  await screen.tap('提交')
  expect(made()).toMatchObject([{ price: 7.2, status: 2 }])
})

test('after a lost reply, submitting again updates the same car, even with another picture, and no other car', async () => {
  const screen = await openPage(START, { as: 'seller' })
  const own = () => screen.platform.db(cars).list({ userId: demoUser.seller })
  const before = structuredClone(own())
  const changePicture = (picture: string) => ((globalStore.usedCarSeller.usedCarSellerCarInfo as CarDraft).carImg = picture)
  const begin = async (vin: string) => {
    globalStore.usedCarSeller.setCarInfo({ ...completeCar, vin, carImg: '/own.png', price: '6.5' })
    await nav.push('/pagesA/usedCar/store/saleCarThird')
    screen.loseReply('POST /car')
    await screen.tap('提交')
  }
  await begin('LOV2')
  changePicture('/other.png')
  screen.loseReply('PUT /car')
  await screen.tap('提交')
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('发布成功，请等待管理员审核')

  await begin('LOV3')
  await nav.relaunch(START)
  await begin('LOV4')
  changePicture('/third.png')
  // This change never reaches the server.
  screen.fail('PUT /car', { once: true })
  await screen.tap('提交')
  await screen.tap('提交')
  const made = [['LOV2', '/other.png'], ['LOV3', '/own.png'], ['LOV4', '/third.png']] // prettier-ignore
  expect(own()).toEqual([...before, ...made.map(([vin, carPic]) => expect.objectContaining({ vin, carPic }))])
})

test("the place of registration can be a municipality or the phone's location", async () => {
  setDevicePosition()
  const screen = await openPage(`${START}?prodId=1`, { as: 'seller' })
  await screen.tap('下一步')
  await screen.tap('上牌地')
  await screen.tap('北京市')
  expect(screen.text()).toContain('北京市')
  await screen.tap('上牌地')
  await screen.tap('浙江省 杭州市')
  expect(screen.route().path).toBe('/pagesA/usedCar/store/saleCarFirst')
  expect(screen.text()).toContain('杭州市')
  expect(screen.text()).not.toContain('北京市')
})

test.each([
  ['new', ['卖车']],
  ['buyer', ['我卖的车', '添加商品']],
  ['buyer', ['首页', '发布']],
] as const)('for the account "%s", a late reply after %j opens nothing on the page where the user is by now', async (as, steps) => {
  const screen = await openPage('/pagesA/usedCar/mine/index', { as })
  const replies = [screen.hold('/car/user'), screen.hold('/car/user')]
  for (const step of steps) await screen.tap(step)
  await screen.back()
  const pages = nav.pages()
  for (const arrive of replies) await arrive()
  expect(nav.pages()).toEqual(pages)
  expect(screen.query('[role=dialog]')).toBeNull()
})
