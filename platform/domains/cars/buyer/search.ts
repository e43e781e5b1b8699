import type { Call } from '../../../routes'
import { isOnSale, seriesOf, ageInYears, type Car } from '../records/cars'
import { isNearlyNew, tagsOf } from './tags'

type Test = (car: Car, years: number) => boolean

const isSuv: Test = ({ structure }) => structure === 'SUV' || structure === '越野车'
const isElectric: Test = ({ fuelType }) => fuelType === '电动' || fuelType === '插电式混合动力'
const litresOf = (car: Car) => seriesOf(car)?.displacement ?? 0

/** The quick filters of the used-car home page. */
const quickFilters: Record<string, Test> = {
  SUV: isSuv,
  新能源: isElectric,
  准新车: isNearlyNew,
  练手车: ({ price }, years) => Number(price) <= 6 && years >= 3,
  城市代步: (car) => car.structure === '轿车' && litresOf(car) <= 1.6 && Number(car.price) <= 12,
}

/** "3万以内", "3-5万", "50万以上" */
function readPriceBand(word: string): Test | undefined {
  const [, most] = word.match(/^(\d+(?:\.\d+)?)万以[内下]$/) ?? []
  if (most) return ({ price }) => Number(price) <= Number(most)
  const [, least] = word.match(/^(\d+(?:\.\d+)?)万以上$/) ?? []
  if (least) return ({ price }) => Number(price) >= Number(least)
  const [, from, to] = word.match(/^(\d+(?:\.\d+)?)万?-(\d+(?:\.\d+)?)万$/) ?? []
  return to ? ({ price }) => Number(price) >= Number(from) && Number(price) <= Number(to) : undefined
}

const searchTextOf = (car: Car, now: number) =>
  [
    car.brandName, seriesOf(car)?.name, car.series, car.structure, car.fuelType, car.transmission, `${car.seats}座`, car.color, car.year,
    car.registEare, ...tagsOf(car, now),
  ].join(' ').toLowerCase() // prettier-ignore

const toTest = (word: string, now: number): Test =>
  quickFilters[word] ?? readPriceBand(word) ?? ((car) => searchTextOf(car, now).includes(word.toLowerCase()))

/** An empty bound means no limit. */
const isWithin = (value: number, least: string, most: string) => (!least || value >= Number(least)) && (!most || value <= Number(most))

const sources: Record<string, Test> = {
  2: ({ bargaining }) => bargaining === '否',
  3: ({ mileage }, years) => years <= 4 && Number(mileage) <= 6,
}

const sortOrders: Record<string, (a: Car, b: Car) => number> = {
  1: (a, b) => Number(b.price) - Number(a.price),
  2: (a, b) => Number(a.price) - Number(b.price),
  3: (a, b) => b.firstRegist.localeCompare(a.firstRegist),
  4: (a, b) => Number(a.mileage) - Number(b.mileage),
  5: (a, b) => b.createdAt - a.createdAt,
}

/** The default order, which mixes the brands. */
const rank = ({ id }: Car) => (id * 37) % 101

const combustionStandard = (car: Car, now: number) => (ageInYears(car, now) <= 6 ? '国六' : '国五')
const isTurbo = (car: Car) => litresOf(car) > 0 && litresOf(car) <= 2

export interface FilterGroup {
  name: string
  options: string[]
  /** The option of this group that applies to a car. */
  optionOf?: (car: Car, now: number) => string
}

/** Groups without options are ranges, except "品牌", which opens the list of brands. */
export const filterGroups: FilterGroup[] = [
  { name: '品牌', options: [] },
  { name: '级别', options: ['轿车', 'SUV', 'MPV', '跑车', '皮卡', '越野车', '旅行车'], optionOf: ({ structure }) => structure },
  { name: '价格', options: [] },
  { name: '车龄', options: [] },
  { name: '里程', options: [] },
  { name: '变速箱', options: ['自动挡', '手动挡'], optionOf: ({ transmission }) => transmission },
  { name: '燃油类型', options: ['汽油', '电动', '混合动力', '插电式混合动力', '柴油'], optionOf: ({ fuelType }) => fuelType },
  {
    name: '座位数',
    options: ['2座', '4座', '5座', '6座', '7座及以上'],
    optionOf: ({ seats }) => (Number(seats) >= 7 ? '7座及以上' : `${Number(seats)}座`),
  },
  { name: '排量', options: [] },
  {
    name: '排放标准',
    options: ['国六', '国五', '零排放'],
    optionOf: (car, now) => (litresOf(car) ? combustionStandard(car, now) : '零排放'),
  },
  {
    name: '进气方式',
    options: ['涡轮增压', '自然吸气'],
    optionOf: (car) => (litresOf(car) ? (isTurbo(car) ? '涡轮增压' : '自然吸气') : ''),
  },
]

export const emissionStandard = (car: Car, now: number) => (litresOf(car) ? combustionStandard(car, now) : '零排放')

function readChoices({ body }: Pick<Call, 'body'>): { id: unknown; name: unknown }[] {
  const { choices } = Object(body) as { choices?: unknown }
  return Array.isArray(choices) ? choices.map(Object) : []
}

export function findCars(cars: Car[], call: Pick<Call, 'text' | 'body'>, now: number): Car[] {
  const { text } = call
  const tests = text('keyword')
    .split(/\s+/)
    .filter(Boolean)
    .map((word) => toTest(word, now))
  const sourceTest = sources[text('source')]
  if (sourceTest) tests.push(sourceTest)
  for (const { id, name } of readChoices(call)) {
    const group = filterGroups[Number(id) - 1]
    if (group?.optionOf) tests.push((car) => group.optionOf!(car, now) === name)
  }
  return cars
    .filter(
      (car) =>
        isOnSale(car) &&
        isWithin(Number(car.price), text('minPrice'), text('maxPrice')) &&
        isWithin(ageInYears(car, now), text('minAge'), text('maxAge')) &&
        isWithin(Number(car.mileage), text('minMileage'), text('maxMileage')) &&
        isWithin(litresOf(car), text('minDisplacement'), text('maxDisplacement')) &&
        tests.every((test) => test(car, ageInYears(car, now))),
    )
    .sort(sortOrders[text('condition')] ?? ((a, b) => rank(a) - rank(b)))
}
