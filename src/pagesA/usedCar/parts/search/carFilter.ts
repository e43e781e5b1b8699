/** The search filter for cars. It is passed on between the results, the brands and the filter page. */
import type { Id } from '@/core/request'
import type { RangeEnd, UsedCarListQuery } from '@/api/cars'
import type { Range } from '@/components/form/range'

/** An empty value means no limit. */
export type Limits = readonly [least: RangeEnd, most: RangeEnd]

/** Each range with the unit that its chip shows. */
const units = { price: '万', age: '年', mileage: '万公里', displacement: '升' }
export type RangeName = keyof typeof units
const rangeNames = Object.keys(units) as RangeName[]

export interface CarFilter extends Record<RangeName, Limits> {
  keyword: string
  condition: UsedCarListQuery['condition']
  source: NonNullable<UsedCarListQuery['source']>
  /** Options chosen on the filter page, at most one per group. */
  choices: readonly { id: Id; name: string }[]
}

const noLimits: Limits = ['', '']
export const noFilter: CarFilter = {
  keyword: '',
  condition: '',
  source: 1,
  price: noLimits,
  age: noLimits,
  mileage: noLimits,
  displacement: noLimits,
  choices: [],
}

export const sources = [
  { text: '全部车源', value: 1 },
  { text: '一口价', value: 2 },
  { text: '七成新', value: 3 },
] as const

export const sortOrders = [
  { text: '推荐', value: '' },
  { text: '价格最高', value: 1 },
  { text: '价格最低', value: 2 },
  { text: '车龄最少', value: 3 },
  { text: '里程最少', value: 4 },
  { text: '最新上架', value: 5 },
] as const

export const priceBrackets: { text: string; limits: Limits }[] = [
  { text: '不限', limits: noLimits },
  { text: '3万以下', limits: [0, 3] },
  { text: '3-5万', limits: [3, 5] },
  { text: '5-7万', limits: [5, 7] },
  { text: '7-9万', limits: [7, 9] },
  { text: '9-12万', limits: [9, 12] },
  { text: '12-15万', limits: [12, 15] },
  { text: '15-20万', limits: [15, 20] },
  { text: '20-30万', limits: [20, 30] },
  { text: '30-50万', limits: [30, 50] },
  { text: '50万以上', limits: [50, ''] },
]

/** Reads a keyword as a filter. "5-8万" and "3万以内" become a price range, which still applies when another keyword is entered. */
export function parseKeyword(keyword: string): Pick<CarFilter, 'keyword'> & Partial<CarFilter> {
  const [, most] = keyword.match(/^(\d+)万以内$/) ?? []
  const [, from = 0, to = most] = keyword.match(/^(\d+)-(\d+)万$/) ?? []
  return to ? { keyword: '', price: [Number(from), Number(to)] } : { keyword }
}

export const isSameRange = (a: Limits, b: Limits) => a[0] === b[0] && a[1] === b[1]

/**
 * The limits for two thumb positions. The maximum of a scale ("不限") is no limit, and neither is an upper end of 0, which no car
 * would match.
 */
export const toLimits = ([least, most]: Range, top: number): Limits => [least, most === top ? '' : most || '']

/** The thumb positions for two limits. A missing limit is at its end of the scale. */
export const toThumbs = ([least, most]: Limits, top: number): Range => [Math.min(least || 0, top), Math.min(most || top, top)]

export function toListQuery({ keyword, condition, source, choices, ...ranges }: CarFilter) {
  const [minDisplacement, maxDisplacement] = ranges.displacement
  return {
    condition,
    minPrice: ranges.price[0],
    maxPrice: ranges.price[1],
    minAge: ranges.age[0],
    maxAge: ranges.age[1],
    minMileage: ranges.mileage[0],
    maxMileage: ranges.mileage[1],
    keyword,
    source,
    minDisplacement,
    maxDisplacement,
    choices: [...choices],
  } satisfies Partial<UsedCarListQuery>
}

/** "3万-5万", "5万以下", "50万以上"; empty without a limit. */
function rangeText([least, most]: Limits, unit: string): string {
  if (least && most) return `${least}${unit}-${most}${unit}`
  if (most) return `${most}${unit}以下`
  return least ? `${least}${unit}以上` : ''
}

export interface Chip {
  text: string
  /** The changes to the filter that remove this chip. */
  without: Partial<CarFilter>
}

/** One chip for each active filter, so that each can be removed separately. */
export function chipsOf(filter: CarFilter): Chip[] {
  const { keyword, choices } = filter
  return [
    { text: keyword, without: { keyword: '' } },
    ...rangeNames.map((name) => ({ text: rangeText(filter[name], units[name]), without: { [name]: noLimits } })),
    ...choices.map((choice) => ({ text: choice.name, without: { choices: choices.filter((one) => one !== choice) } })),
  ].filter(({ text }) => text)
}
