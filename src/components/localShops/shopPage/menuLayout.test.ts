import { expect, test } from 'vitest'
import { categoryAt, layOut, rowsBetween } from './menuLayout'

test('a menu knows its categories and rows by their place', () => {
  const sizes = { head: 10, row: 100 }
  const tops = layOut([2, 300, 1], sizes)
  expect(tops).toEqual([0, 210, 30_220, 30_330])
  expect([-5, 0, 209, 210, 99_999].map((place) => categoryAt(tops, place))).toEqual([0, 0, 0, 1, 2])
  // The screen stands over the tenth row of the long category, and touches its neighbours.
  expect(rowsBetween(210, 300, sizes, 1130, 1390)).toEqual([9, 12])
  expect(rowsBetween(0, 2, sizes, 1130, 1390)).toEqual([2, 2])
})
