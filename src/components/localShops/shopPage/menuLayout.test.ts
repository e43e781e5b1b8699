import { expect, test } from 'vitest'
import { categoryAt, layOut, rowsBetween } from './menuLayout'

test('finds the categories and rows of a menu by position', () => {
  const sizes = { head: 10, row: 100 }
  const tops = layOut([2, 300, 1], sizes)
  expect(tops).toEqual([0, 210, 30_220, 30_330])
  expect([-5, 0, 209, 210, 99_999].map((place) => categoryAt(tops, place))).toEqual([0, 0, 0, 1, 2])
  // The screen shows the tenth to the twelfth row of the long category.
  expect(rowsBetween(210, 300, sizes, 1130, 1390)).toEqual([9, 12])
  expect(rowsBetween(0, 2, sizes, 1130, 1390)).toEqual([2, 2])
})
