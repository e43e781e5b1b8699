import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import { bus } from '@/kit/bus'
import { cars, isOnSale, ageInYears, type Car } from '~platform/domains/cars/records/cars'
import { openPage, type Screen } from '~test/page'

const seriesShown = (screen: Screen) => screen.queryAll('.cars h3').map(({ textContent }) => textContent)
const lastBody = (screen: Screen) => screen.sent.last('/car/list')?.body

/** Expects the first page of the matching cars, in any order. */
function expectCars(screen: Screen, matches: (car: Car, years: number) => boolean) {
  const { db, schedule } = screen.platform
  const wanted = db(cars).list((car) => isOnSale(car) && matches(car, ageInYears(car, schedule.now())))
  const shown = seriesShown(screen)
  expect(wanted.length).toBeGreaterThan(0)
  expect(shown).toHaveLength(Math.min(wanted.length, 10))
  expect(wanted.map(({ series }) => series)).toEqual(expect.arrayContaining(shown))
}

test('price, age and keyword filter the list together, and removing a chip removes its filter', async () => {
  const screen = await openPage('/pagesA/usedCar/searchResult?keyword=SUV')
  const isSuv = ({ structure }: Car) => ['SUV', '越野车'].includes(structure)
  await screen.tap('价格')
  await screen.tap('7-9万')
  expectCars(screen, (car) => isSuv(car) && Number(car.price) >= 7 && Number(car.price) <= 9)
  await screen.type('最高', '20')
  await screen.tap('确定')
  await screen.tap('车龄/里程')
  await screen.type('最高', '4', { at: 0 })
  await screen.tap('确定')
  // Confirming the panel again without a change keeps the filter.
  await screen.tap('车龄/里程')
  await screen.tap('确定')
  const isPriced = ({ price }: Car) => Number(price) >= 7 && Number(price) <= 20
  expectCars(screen, (car, years) => isSuv(car) && isPriced(car) && years <= 4)
  expect(lastBody(screen)).toEqual({
    pageNum: 1,
    pageSize: 10,
    condition: '',
    minPrice: 7,
    maxPrice: 20,
    minAge: 0,
    maxAge: 4,
    minMileage: '',
    maxMileage: '',
    keyword: 'SUV',
    source: 1,
    minDisplacement: '',
    maxDisplacement: '',
    choices: [],
  })
  await screen.tap('去掉SUV')
  expectCars(screen, (car, years) => isPriced(car) && years <= 4)
  await screen.tap('去掉7万-20万')
  expectCars(screen, (_, years) => years <= 4)
  await screen.tap('一口价')
  await screen.tap('清空')
  expect(lastBody(screen)).toMatchObject({ minPrice: '', maxAge: '', keyword: '', source: 2 })
  expect(screen.text()).not.toContain('清空')
})

test('a slider at its maximum shows "不限" and sets no limit', async () => {
  const screen = await openPage('/pagesA/usedCar/searchResult')
  const price = () => [lastBody(screen).minPrice, lastBody(screen).maxPrice]
  await screen.tap('价格')
  await screen.type('最低', '20')
  await screen.tap('确定')
  expect(price()).toEqual([20, ''])
  await screen.see('20万以上')
  expectCars(screen, (car) => Number(car.price) >= 20)
  await screen.tap('价格')
  await screen.tap('不限')
  expect([price(), screen.query('.chip')]).toEqual([['', ''], null])

  // A price bracket that ends at the maximum of the slider does set a limit.
  await screen.tap('30-50万')
  const textsOf = (parts: string) => screen.queryAll(`.slider ${parts}`).map(({ textContent }) => textContent!.trim())
  expect(textsOf('output')).toEqual(['30', '50'])
  expect(textsOf('i').at(-1)).toBe('50')
  await screen.type('最低', '35')
  await screen.tap('确定')
  expect(price()).toEqual([35, 50])
  await screen.tap('价格')
  await screen.tap('20-30万')
  expect([textsOf('output'), textsOf('i').at(-1)]).toEqual([['20', '30'], '不限'])
  await screen.tap(screen.queryAll('.brackets button')[0]!)

  await screen.tap('筛选')
  await screen.type('最低', '3', { at: 1 })
  await screen.tap('确定')
  expect(lastBody(screen)).toMatchObject({ minPrice: '', maxPrice: '', minAge: 3, maxAge: '', minMileage: '', maxMileage: '' })
})

test('a price chosen on the home page still applies after a brand is chosen', async () => {
  const screen = await openPage('/pagesA/usedCar/index')
  const isPriced = ({ price }: Car) => Number(price) >= 8 && Number(price) <= 15
  await screen.tap('8-15万')
  expect(screen.route().query).toEqual({ keyword: '8-15万' })
  expectCars(screen, isPriced)
  const { brandName } = screen.platform.db(cars).find((car) => isOnSale(car) && isPriced(car))!
  await screen.tap('品牌')
  await screen.tap(brandName)
  await screen.tap('不限车系')
  await screen.see(`${brandName}\n`)
  expectCars(screen, (car) => isPriced(car) && car.brandName === brandName)
})

test('a sort order applies at once, and a new keyword replaces the first one', async () => {
  const screen = await openPage('/pagesA/usedCar/searchResult?keyword=SUV')
  await screen.tap('综合排序')
  await screen.tap('价格最低')
  const { db } = screen.platform
  const cheapest = (word: string) =>
    db(cars)
      .list((car) => isOnSale(car) && car.brandName === word)
      .sort((a, b) => Number(a.price) - Number(b.price))
      .map(({ series }) => series)
  await screen.tap('SUV')
  expect(screen.query('input')).toHaveProperty('value', 'SUV')
  await screen.type("搜一搜'奔驰'", '奔驰', { enter: true })
  expect(screen.route().path).toBe('/pagesA/usedCar/searchResult')
  expect(seriesShown(screen)).toEqual(cheapest('奔驰'))
})

test('conditions of the filter page apply to the results, even after a brand is chosen', async () => {
  const screen = await openPage('/pagesA/usedCar/filterCar')
  await screen.tap('柴油')
  await screen.tap('重置')
  await screen.tap('轿车')
  await screen.tap('SUV')
  await screen.tap('自动挡')
  await screen.tap('5座')
  await screen.tap('5座')
  await screen.tap('确定')
  expect(screen.route()).toEqual({ path: '/pagesA/usedCar/searchResult', query: {} })
  const isChosen = (car: Car) => car.structure === 'SUV' && car.transmission === '自动挡'
  expectCars(screen, isChosen)

  await screen.tap('品牌')
  const { brandName } = screen.platform.db(cars).find((car) => isOnSale(car) && isChosen(car))!
  await screen.tap(brandName)
  await screen.tap('不限车系')
  expect(screen.route()).toEqual({ path: '/pagesA/usedCar/searchResult', query: { keyword: brandName } })
  expectCars(screen, (car) => isChosen(car) && car.brandName === brandName)
})

test('a brand never shows the series of another one, not even when loading fails', async () => {
  const screen = await openPage('/pagesA/usedCar/brandCar')
  await screen.tap('奔驰')
  await screen.see('奔驰骏领')
  expect(screen.query('[role=dialog] h2')?.textContent).toBe('奔驰')
  await screen.tap('皮卡')
  await screen.see('暂无皮卡车系')
  await screen.back()
  screen.fail('/car/series/list')
  await screen.tap('云骋')
  await screen.see('加载失败，点击重试')
  expect(screen.text()).not.toContain('奔驰骏领')
})

test('lists recently chosen series first, each once, and opens their cars again', async () => {
  const screen = await openPage('/pagesA/usedCar/brandCar')
  for (const series of ['奔驰骏领', '奔驰远峰', '奔驰骏领']) {
    await screen.tap('奔驰')
    await screen.tap(series)
    await screen.back()
    await screen.back()
  }
  expect(screen.text()).toContain('历史选择车系\n奔驰骏领\n奔驰远峰\n热门品牌')
  await screen.tap('奔驰远峰')
  expect(screen.route()).toEqual({ path: '/pagesA/usedCar/searchResult', query: { keyword: '奔驰远峰' } })
  await screen.back()
  await screen.type('输入品牌或车型', '远峰')
  await screen.tap('查找“远峰”的在售车辆')
  expect(screen.route()).toEqual({ path: '/pagesA/usedCar/searchResult', query: { keyword: '远峰' } })
})

test('returns the chosen brand and series to the selling form', async () => {
  const screen = await openPage('/pagesA/usedCar/index')
  const received: unknown[] = []
  bus.on('getBrandSeries', (choice) => received.push(choice))
  nav.push('/pagesA/usedCar/store/brandSeries')
  await screen.settle()
  await screen.type('输入品牌或车型', '奔')
  await screen.tap('奔驰')
  await screen.tap('奔驰远峰')
  bus.clear('getBrandSeries')
  expect(screen.route().path).toBe('/pagesA/usedCar/index')
  const { brandId, carId } = screen.platform.db(cars).find((car) => car.series.startsWith('奔驰远峰'))!
  expect(received).toEqual([{ brandName: '奔驰', brandId, series: '奔驰远峰', carId }])
})

test('the home page shows nine brands, and going back leads to the mall', async () => {
  const screen = await openPage('/pagesA/usedCar/index', {
    before: ({ reply }) =>
      reply('/car/brand/list', { code: 200, data: Array.from({ length: 15 }, (_, id) => ({ id, name: `品牌${id + 1}号`, logo: '' })) }),
  })
  expect(screen.text()).toContain('品牌9号')
  expect(screen.text()).not.toContain('品牌10号')
  expect(screen.query('[aria-current=page]')?.textContent).toContain('首页')
  await screen.tap('准新车')
  expect(screen.route()).toEqual({ path: '/pagesA/usedCar/searchResult', query: { keyword: '准新车' } })
  await screen.back()
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
})
