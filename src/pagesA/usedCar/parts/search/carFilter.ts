/** What a person is looking for. It goes with them from the results to the brands and the filter page, and on to the next results. */
import type { Id } from '@/core/request'
import type { RangeEnd, UsedCarListQuery } from '@/api/cars'
import type { Range } from '@/components/form/range'

/** An empty end is no limit. */
export type Ends = readonly [least: RangeEnd, most: RangeEnd]

/** Each range with the unit in which its chip is written. */
const units = { price: '万', age: '年', mileage: '万公里', displacement: '升' }
export type RangeName = keyof typeof units
const rangeNames = Object.keys(units) as RangeName[]

export interface CarFilter extends Record<RangeName, Ends> {
  keyword: string
  condition: UsedCarListQuery['condition']
  source: NonNullable<UsedCarListQuery['source']>
  /** What was chosen on the filter page, one option a group. */
  choices: readonly { id: Id; name: string }[]
}

const open: Ends = ['', '']
export const noFilter: CarFilter = {
  keyword: '',
  condition: '',
  source: 1,
  price: open,
  age: open,
  mileage: open,
  displacement: open,
  choices: [],
}

export const sources = [
  { text: '全部车源', value: 1 },
  { text: '一口价', value: 2 },
  { text: '七成新', value: 3 },
] as const

export const orders = [
  { text: '推荐', value: '' },
  { text: '价格最高', value: 1 },
  { text: '价格最低', value: 2 },
  { text: '车龄最少', value: 3 },
  { text: '里程最少', value: 4 },
  { text: '最新上架', value: 5 },
] as const

export const priceBrackets: { text: string; ends: Ends }[] = [
  { text: '不限', ends: open },
  { text: '3万以下', ends: [0, 3] },
  { text: '3-5万', ends: [3, 5] },
  { text: '5-7万', ends: [5, 7] },
  { text: '7-9万', ends: [7, 9] },
  { text: '9-12万', ends: [9, 12] },
  { text: '12-15万', ends: [12, 15] },
  { text: '15-20万', ends: [15, 20] },
  { text: '20-30万', ends: [20, 30] },
  { text: '30-50万', ends: [30, 50] },
  { text: '50万以上', ends: [50, ''] },
]

/** What somebody looks for in words. "5-8万" and "3万以内" are prices, which go on narrowing when other words take their place. */
export function readWords(keyword: string): Pick<CarFilter, 'keyword'> & Partial<CarFilter> {
  const [, most] = keyword.match(/^(\d+)万以内$/) ?? []
  const [, from = 0, to = most] = keyword.match(/^(\d+)-(\d+)万$/) ?? []
  return to ? { keyword: '', price: [Number(from), Number(to)] } : { keyword }
}

export const isSameRange = (a: Ends, b: Ends) => a[0] === b[0] && a[1] === b[1]

/** The limits that two thumbs stand for. The top of every scale reads "不限"; no car is found at 0, so no upper end is there. */
export const toEnds = ([least, most]: Range, top: number): Ends => [least, most === top ? '' : most || '']

/** Where the thumbs stand for the limits: a missing one is at its end of the scale. */
export const toThumbs = ([least, most]: Ends, top: number): Range => [Math.min(least || 0, top), Math.min(most || top, top)]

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
function rangeText([least, most]: Ends, unit: string): string {
  if (least && most) return `${least}${unit}-${most}${unit}`
  if (most) return `${most}${unit}以下`
  return least ? `${least}${unit}以上` : ''
}

export interface Chip {
  text: string
  /** The filter without it. */
  without: Partial<CarFilter>
}

/** Everything that narrows the list, each to be taken away by itself. */
export function chipsOf(filter: CarFilter): Chip[] {
  const { keyword, choices } = filter
  return [
    { text: keyword, without: { keyword: '' } },
    ...rangeNames.map((name) => ({ text: rangeText(filter[name], units[name]), without: { [name]: open } })),
    ...choices.map((choice) => ({ text: choice.name, without: { choices: choices.filter((one) => one !== choice) } })),
  ].filter(({ text }) => text)
}
