import { expect, test } from 'vitest'
import { chipsOf, noFilter, parseKeyword, toLimits, toThumbs, type Limits } from './carFilter'

test.each<[...Limits, low: number, high: number]>([
  ['', '', 0, 10],
  [0, 0, 0, 10],
  [50, '', 10, 10],
  [3, 50, 3, 10],
  [3, 5, 3, 5],
])('limits of "%s" and "%s" on a scale up to 10 place the thumbs at %i and %i', (least, most, low, high) => {
  expect(toThumbs([least, most], 10)).toEqual([low, high])
})

test.each<[low: number, high: number, ...Limits]>([
  [3, 5, 3, 5],
  [3, 10, 3, ''],
  [0, 0, 0, ''],
  [10, 10, 10, ''],
])('thumbs at %i and %i on a scale up to 10 set the limits "%s" and "%s"', (low, high, least, most) => {
  expect(toLimits([low, high], 10)).toEqual([least, most])
})

test('every condition has a chip, and removing the chip removes the condition', () => {
  const filter = {
    ...noFilter,
    keyword: 'SUV',
    price: [3, 5] as const,
    age: [0, 5] as const,
    mileage: [2, ''] as const,
    choices: [
      { id: 2, name: '轿车' },
      { id: 6, name: '自动挡' },
    ],
  }
  const chips = chipsOf(filter)
  expect(chips.map(({ text }) => text)).toEqual(['SUV', '3万-5万', '5年以下', '2万公里以上', '轿车', '自动挡'])
  const left = chips.map(({ without }) => chipsOf({ ...filter, ...without }).map(({ text }) => text))
  expect(left).toEqual(chips.map((gone) => chips.filter((chip) => chip !== gone).map(({ text }) => text)))
  expect(chipsOf(noFilter)).toEqual([])
})

test.each([
  ['3万以内', { keyword: '', price: [0, 3] }],
  ['15-20万', { keyword: '', price: [15, 20] }],
  ['奔驰', { keyword: '奔驰' }],
])('reads "%s" as the filter %o', (words, filter) => expect(parseKeyword(words)).toEqual(filter))
