import { expect, test } from 'vitest'
import { readJsonList } from './jsonText'

test.each([
  ['[1,2]', [1, 2]],
  [
    [1, 2],
    [1, 2],
  ],
  ['{"a":1}', []],
  ['[1,', []],
  ['', []],
  [null, []],
])('reads %j as a list', (text, list) => {
  expect(readJsonList(text)).toEqual(list)
})
