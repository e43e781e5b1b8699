/**
 * How the goods of an order are divided among addresses. Whatever is done to an allocation, it holds every unit of
 * every goods row exactly once, each address once, and in an address each unit of goods in one row. Allocations are
 * never changed: every function gives a new one.
 */
import type { Sku } from '@/api/goods'
import type { ReadAddress } from '@/components/address/region'
import { isSameId, type Id } from '@/core/request'

export interface GoodsRow {
  skuId: Id
  /** The price band. */
  regionId: number
  sku: Pick<Sku, 'skuName' | 'prodName' | 'price' | 'pic'>
  /** How many of them go to the address. */
  basketCount: number
}

export interface AddressAllocation {
  address: ReadAddress
  prodList: readonly GoodsRow[]
}

export type Allocation = readonly AddressAllocation[]

/** How many units go to which address. */
export interface Share {
  address: ReadAddress
  count: number
}

const addRow = (rows: readonly GoodsRow[], added: GoodsRow): readonly GoodsRow[] =>
  rows.some(({ skuId }) => isSameId(skuId, added.skuId))
    ? rows.map((row) => (isSameId(row.skuId, added.skuId) ? { ...row, basketCount: row.basketCount + added.basketCount } : row))
    : [...rows, added]

function add(allocation: Allocation, address: ReadAddress, row: GoodsRow): Allocation {
  if (!allocation.some((entry) => isSameId(entry.address.id, address.id))) return [...allocation, { address, prodList: [row] }]
  return allocation.map((entry) => (isSameId(entry.address.id, address.id) ? { ...entry, prodList: addRow(entry.prodList, row) } : entry))
}

/** Everything to one address. */
export const allToOne = (rows: readonly GoodsRow[], address: ReadAddress): Allocation =>
  rows.reduce<Allocation>((allocation, row) => add(allocation, address, row), [])

/** Sends units of a goods row from its address to others. What the row does not hold, or goes nowhere else, stays. */
export function divide(allocation: Allocation, from: Id, skuId: Id, shares: readonly Share[]): Allocation {
  const source = allocation.find(({ address }) => isSameId(address.id, from))
  const row = source?.prodList.find((one) => isSameId(one.skuId, skuId))
  if (!row) return allocation
  const moves = shares.filter(({ address, count }) => count > 0 && !isSameId(address.id, from))
  const left = row.basketCount - moves.reduce((sum, { count }) => sum + count, 0)
  if (!moves.length || left < 0 || !moves.every(({ count }) => Number.isInteger(count))) return allocation
  const rest = allocation.map((entry) =>
    entry === source
      ? { ...entry, prodList: entry.prodList.flatMap((one) => (one !== row ? one : left ? { ...row, basketCount: left } : [])) }
      : entry,
  )
  return moves
    .reduce<Allocation>((result, { address, count }) => add(result, address, { ...row, basketCount: count }), rest)
    .filter(({ prodList }) => prodList.length)
}

/**
 * The same after a look into the address book: addresses as they are there now. What was to go to one that is gone
 * goes to the address that stands in for it.
 */
export function withBook(allocation: Allocation, book: readonly ReadAddress[], standIn: ReadAddress): Allocation {
  const moved = allocation.map(({ address, prodList }) => ({
    address: book.find(({ id }) => isSameId(id, address.id)) ?? standIn,
    prodList,
  }))
  return moved.reduce<Allocation>((result, { address, prodList }) => prodList.reduce((all, row) => add(all, address, row), result), [])
}

/** Whether both send the same goods to the same places. */
export const areEqual = (a: Allocation, b: Allocation) => JSON.stringify(a) === JSON.stringify(b)

/** The rows as an order names them, with the remark of their price band. */
export const toBuyList = (allocation: Allocation, remarks: Partial<Record<number, string>> = {}) =>
  allocation.flatMap(({ address, prodList }) =>
    prodList.map(({ skuId, regionId, basketCount }) => ({
      skuId,
      num: basketCount,
      address: address.id,
      ...(remarks[regionId]?.trim() && { remark: remarks[regionId].trim() }),
    })),
  )

/** The rows of each price band, each with its address. */
export function byZone(allocation: Allocation) {
  const rows = allocation.flatMap(({ address, prodList }) => prodList.map((row) => ({ ...row, address })))
  const ids = [...new Set(rows.map(({ regionId }) => regionId))].sort((a, b) => a - b)
  return ids.map((id) => ({ id, rows: rows.filter(({ regionId }) => regionId === id) }))
}

/** While addresses are chosen for a goods row: how many units each one gets. */
export type Choice = ReadonlyMap<string, number>

export const countOf = (choice: Choice) => [...choice.values()].reduce((sum, count) => sum + count, 0)

/**
 * A tap on an address gives it one unit, or takes back what it has. The only unit of a row changes its place. Undefined
 * when none is left to give.
 */
export function tapAddress(choice: Choice, id: Id, total: number): Choice | undefined {
  const key = String(id)
  const others = new Map([...choice].filter(([other]) => other !== key))
  if (choice.has(key)) return others
  if (total === 1) return new Map([[key, 1]])
  return countOf(choice) < total ? others.set(key, 1) : undefined
}

/** What a person wants to send to a chosen address, as far as there is enough. */
export function setShare(choice: Choice, id: Id, wanted: number, total: number): Choice {
  const key = String(id)
  const others = countOf(choice) - (choice.get(key) ?? 0)
  return new Map(choice).set(key, Math.max(1, Math.min(Math.trunc(wanted) || 1, total - others)))
}
