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
])('the list in %j', (text, list) => {
  expect(readJsonList(text)).toEqual(list)
})
