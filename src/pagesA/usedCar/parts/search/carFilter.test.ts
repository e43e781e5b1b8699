import { expect, test } from 'vitest'
import type { Range } from '@/components/form/range'
import { chipsOf, moveEnds, noFilter, type Ends } from './carFilter'

test.each<[string, Ends, Range, Ends]>([
  ['untouched', ['', ''], [0, 50], ['', '']],
  ['the lower one moved', ['', ''], [30, 50], [30, '']],
  ['both moved', ['', ''], [5, 12], [5, 12]],
  ['the upper one back at the top', [5, 12], [5, 50], [5, '']],
  ['a limit at the top that nobody has touched', [30, 50], [35, 50], [35, 50]],
  ['both at the top', ['', ''], [50, 50], [50, '']],
  ['both at the bottom', ['', ''], [0, 0], ['', '']],
])('a slider, %s: from %o by thumbs at %o to %o', (_, ends, thumbs, moved) => {
  expect(moveEnds(ends, thumbs, 50)).toEqual(moved)
})

test('every condition has a chip, and goes with it', () => {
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
