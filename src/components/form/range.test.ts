import { expect, test } from 'vitest'
import { settleRange, type Range, type Scale } from './range'

const yuan: Scale = { min: 0, max: 100, step: 1 }

test.each<[string, Range, Range, Scale, Range]>([
  ['goes to the next step', [10.4, 50.5], [0, 100], yuan, [10, 51]],
  ['keeps the lower end below the upper one', [70, 60], [20, 60], yuan, [59, 60]],
  ['keeps the upper end above the lower one', [30, 10], [30, 60], yuan, [30, 31]],
  ['leaves a step where both ends are the lowest value', [0, 0], [0, 100], yuan, [0, 1]],
  ['never leaves the scale', [0, 0], [20, 60], yuan, [0, 1]],
  ['never leaves the scale at its end', [150, 200], [0, 100], yuan, [99, 100]],
  ['adds up fractions', [0.31, 0.74], [0, 1], { min: 0, max: 1, step: 0.1 }, [0.3, 0.7]],
])('a range %s', (_, wanted, present, scale, settled) => {
  expect(settleRange(wanted, present, scale)).toEqual(settled)
})
