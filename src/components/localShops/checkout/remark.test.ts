import { expect, test } from 'vitest'
import { withRemark, withTag } from './remark'

test.each([
  ['', '微辣', '微辣'],
  ['少盐', '微辣', '少盐,微辣'],
  ['盐'.repeat(47), '微辣', `${'盐'.repeat(47)},微辣`],
  ['盐'.repeat(48), '微辣', undefined],
])('to the remark "%s", adds the tag %s unless that makes it too long', (notes, tag, longer) => {
  expect(withTag(notes, tag)).toBe(longer)
})

test('keeps one remark per shop', () => {
  const remarks = withRemark(
    [
      { shopId: 1, notes: 'a' },
      { shopId: 2, notes: 'b' },
    ],
    { shopId: '1', notes: 'c' },
  )
  expect(withRemark(remarks, { shopId: 3, notes: 'd' }).map(({ notes }) => notes)).toEqual(['c', 'b', 'd'])
})
