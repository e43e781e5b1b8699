import { expect, test } from 'vitest'
import type { ParsedAddress } from '@/components/address/region'
import {
  allocateAllTo,
  groupByZone,
  moveUnits,
  setQuantity,
  toggleAddress,
  toBuyList,
  updateAddresses,
  type Allocation,
  type QuantityById,
  type GoodsRow,
} from './allocation'

const addressOf = (id: number) => ({ id, info: `${id}号` }) as ParsedAddress
const book = [1, 2, 3, 4].map(addressOf)
const row = (skuId: number, basketCount: number, regionId = 1): GoodsRow => ({
  skuId,
  basketCount,
  regionId,
  sku: { skuName: '', prodName: '', price: 1, pic: '' },
})
const show = (allocation: Allocation) =>
  allocation.map(
    ({ address, prodList }) => `${address.id}: ${prodList.map(({ skuId, basketCount }) => `${basketCount} of ${skuId}`).join(', ')}`,
  )

test('splits five pieces between three addresses, and merges the same goods at one address into one row', () => {
  const start = allocateAllTo([row(7, 5), row(8, 1, 2)], book[0]!)
  const divided = moveUnits(start, 1, 7, [
    { address: book[1]!, count: 2 },
    { address: book[2]!, count: 1 },
  ])
  expect(show(divided)).toEqual(['1: 2 of 7, 1 of 8', '2: 2 of 7', '3: 1 of 7'])
  expect(toBuyList(divided)).toContainEqual({ skuId: 7, num: 2, address: 2 })
  expect(groupByZone(divided).map(({ id, rows }) => [id, rows.length])).toEqual([
    [1, 3],
    [2, 1],
  ])

  const joined = moveUnits(divided, 3, 7, [{ address: book[1]!, count: 1 }])
  expect(show(joined)).toEqual(['1: 2 of 7, 1 of 8', '2: 3 of 7'])
  expect(show(updateAddresses(joined, [book[0]!], book[0]!))).toEqual(['1: 5 of 7, 1 of 8'])
  expect(show(start)).toEqual(['1: 5 of 7, 1 of 8'])
})

test('never hands out more units than there are', () => {
  const first = toggleAddress(new Map(), 2, 3)!
  expect(setQuantity(first, 2, 9, 3).get('2')).toBe(3)
  expect(toggleAddress(setQuantity(first, 2, 3, 3), 3, 3)).toBeUndefined()
  expect(setQuantity(toggleAddress(first, 3, 3)!, 3, 5, 3).get('3')).toBe(2)
  expect(toggleAddress(first, 2, 3)!.size).toBe(0)
  // A single unit moves to the address that was tapped last.
  expect([...toggleAddress(toggleAddress(new Map(), 2, 1)!, 3, 1)!]).toEqual([['3', 1]])
})

test('keeps every unit exactly once, whatever is tapped', () => {
  let seed = 20260501
  const random = (limit: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % limit
  }
  const pick = <One>(list: readonly One[]) => list[random(list.length)]!

  for (let round = 0; round < 100; round += 1) {
    const rows = [row(1, 1 + random(6)), row(2, 1 + random(6), 2), row(3, 1, 3)]
    let allocation = allocateAllTo(rows, pick(book))
    for (let move = 0; move < 25; move += 1) {
      const { address, prodList } = pick(allocation)
      const { skuId, basketCount } = pick(prodList)
      let choice: QuantityById = new Map()
      for (let tap = 0; tap < 5; tap += 1) {
        const { id } = pick(book)
        if (choice.has(String(id)) && random(2)) choice = setQuantity(choice, id, random(9) - 1, basketCount)
        else choice = toggleAddress(choice, id, basketCount) ?? choice
      }
      const quantities = [...choice].map(([id, count]) => ({ address: addressOf(Number(id)), count }))
      allocation = random(9)
        ? moveUnits(allocation, address.id, skuId, quantities)
        : updateAddresses(allocation, book.slice(random(3)), book[3]!)

      const places = allocation.map((entry) => entry.address.id)
      expect(new Set(places).size).toBe(places.length)
      for (const entry of allocation) {
        expect(entry.prodList.length).toBeGreaterThan(0)
        expect(new Set(entry.prodList.map((one) => one.skuId)).size).toBe(entry.prodList.length)
        expect(entry.prodList.every((one) => one.basketCount > 0)).toBe(true)
      }
      const all = allocation.flatMap((entry) => entry.prodList)
      for (const { skuId: id, regionId, basketCount: count } of rows) {
        const own = all.filter((one) => one.skuId === id)
        expect(own.reduce((sum, one) => sum + one.basketCount, 0)).toBe(count)
        expect(own.every((one) => one.regionId === regionId)).toBe(true)
      }
    }
  }
})
