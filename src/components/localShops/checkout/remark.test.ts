import { expect, test } from 'vitest'
import { keepRemark, withTag } from './remark'

test.each([
  ['', '微辣', '微辣'],
  ['少盐', '微辣', '少盐,微辣'],
  ['盐'.repeat(47), '微辣', `${'盐'.repeat(47)},微辣`],
  ['盐'.repeat(48), '微辣', undefined],
])('the remark "%s" with the tag %s', (notes, tag, longer) => {
  expect(withTag(notes, tag)).toBe(longer)
})

test('a shop has one remark', () => {
  const remarks = keepRemark(
    [
      { shopId: 1, notes: 'a' },
      { shopId: 2, notes: 'b' },
    ],
    { shopId: '1', notes: 'c' },
  )
  expect(keepRemark(remarks, { shopId: 3, notes: 'd' }).map(({ notes }) => notes)).toEqual(['c', 'b', 'd'])
})
