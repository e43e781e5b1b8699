import { expect, test } from 'vitest'
import { withRemovedRows } from './removedRows'

test('finds rows that moved up after another one was removed', async () => {
  const people = [1, 2, 3, 4, 5, 6]
  const list = withRemovedRows(async (page, size) => ({ rows: people.slice((page - 1) * size, page * size) }))
  expect((await list.load(1, 3)).rows).toEqual([1, 2, 3])
  people.splice(1, 1)
  list.countRemoved(1)
  expect((await list.load(2, 3)).rows).toEqual([1, 3, 4, 5, 6])
})
