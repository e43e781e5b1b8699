import { expect, test } from 'vitest'
import { addDecimal, divideDecimal, multiplyDecimal, subtractDecimal } from './money'

test('calculates exactly with numbers and strings', () => {
  expect(addDecimal(0.1, '0.2')).toBe(0.3)
  expect(subtractDecimal('10', 9.99)).toBe(0.01)
  expect(multiplyDecimal(1.1, 3)).toBe(3.3)
  expect(multiplyDecimal('12.3', divideDecimal(5, 100), 2)).toBe(0.62) // 0.615
  expect(divideDecimal(14500, 10000)).toBe(1.45)
})

test('treats empty and half-typed values as 0, and returns 0 for a division by 0', () => {
  expect([addDecimal('', 5), addDecimal(undefined, 5), addDecimal('-', 5), divideDecimal(5, 0)]).toEqual([5, 5, 5, 0])
})
