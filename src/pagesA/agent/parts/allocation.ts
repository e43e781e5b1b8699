/**
 * How the goods of an order are divided between addresses. An allocation always holds every unit exactly once, lists each address
 * once, and has one row per SKU at each address. Allocations are immutable: every function returns a new one.
 */
import type { Sku } from '@/api/goods'
import type { ParsedAddress } from '@/components/address/region'
import { isSameId, type Id } from '@/core/request'

export interface GoodsRow {
  skuId: Id
  /** Id of the price band. */
  regionId: number
  sku: Pick<Sku, 'skuName' | 'prodName' | 'price' | 'pic'>
  /** Number of units for this address. */
  basketCount: number
}

export interface AddressAllocation {
  address: ParsedAddress
  prodList: readonly GoodsRow[]
}

export type Allocation = readonly AddressAllocation[]

/** Number of units that go to an address. */
export interface AddressQuantity {
  address: ParsedAddress
  count: number
}

const addRow = (rows: readonly GoodsRow[], added: GoodsRow): readonly GoodsRow[] =>
  rows.some(({ skuId }) => isSameId(skuId, added.skuId))
    ? rows.map((row) => (isSameId(row.skuId, added.skuId) ? { ...row, basketCount: row.basketCount + added.basketCount } : row))
    : [...rows, added]

function add(allocation: Allocation, address: ParsedAddress, row: GoodsRow): Allocation {
  if (!allocation.some((entry) => isSameId(entry.address.id, address.id))) return [...allocation, { address, prodList: [row] }]
  return allocation.map((entry) => (isSameId(entry.address.id, address.id) ? { ...entry, prodList: addRow(entry.prodList, row) } : entry))
}

export const allocateAllTo = (rows: readonly GoodsRow[], address: ParsedAddress): Allocation =>
  rows.reduce<Allocation>((allocation, row) => add(allocation, address, row), [])

/**
 * Moves units of a goods row from its address to others. An invalid move, such as more units than the row has, changes nothing.
 */
export function moveUnits(allocation: Allocation, from: Id, skuId: Id, quantities: readonly AddressQuantity[]): Allocation {
  const source = allocation.find(({ address }) => isSameId(address.id, from))
  const row = source?.prodList.find((one) => isSameId(one.skuId, skuId))
  if (!row) return allocation
  const moves = quantities.filter(({ address, count }) => count > 0 && !isSameId(address.id, from))
  const remaining = row.basketCount - moves.reduce((sum, { count }) => sum + count, 0)
  if (!moves.length || remaining < 0 || !moves.every(({ count }) => Number.isInteger(count))) return allocation
  const rest = allocation.map((entry) =>
    entry === source
      ? { ...entry, prodList: entry.prodList.flatMap((one) => (one !== row ? one : remaining ? { ...row, basketCount: remaining } : [])) }
      : entry,
  )
  return moves
    .reduce<Allocation>((result, { address, count }) => add(result, address, { ...row, basketCount: count }), rest)
    .filter(({ prodList }) => prodList.length)
}

/** Updates the allocation from a reloaded address book. Goods for an address that no longer exists go to `fallback`. */
export function updateAddresses(allocation: Allocation, book: readonly ParsedAddress[], fallback: ParsedAddress): Allocation {
  const moved = allocation.map(({ address, prodList }) => ({
    address: book.find(({ id }) => isSameId(id, address.id)) ?? fallback,
    prodList,
  }))
  return moved.reduce<Allocation>((result, { address, prodList }) => prodList.reduce((all, row) => add(all, address, row), result), [])
}

export const areEqual = (a: Allocation, b: Allocation) => JSON.stringify(a) === JSON.stringify(b)

/** The rows in the format of an order request, each with the remark for its price band. */
export const toBuyList = (allocation: Allocation, remarks: Partial<Record<number, string>> = {}) =>
  allocation.flatMap(({ address, prodList }) =>
    prodList.map(({ skuId, regionId, basketCount }) => ({
      skuId,
      num: basketCount,
      address: address.id,
      ...(remarks[regionId]?.trim() && { remark: remarks[regionId].trim() }),
    })),
  )

/** Groups the rows by price band and adds the address to each row. */
export function groupByZone(allocation: Allocation) {
  const rows = allocation.flatMap(({ address, prodList }) => prodList.map((row) => ({ ...row, address })))
  const ids = [...new Set(rows.map(({ regionId }) => regionId))].sort((a, b) => a - b)
  return ids.map((id) => ({ id, rows: rows.filter(({ regionId }) => regionId === id) }))
}

/** Number of units by address id, while addresses are being chosen for a goods row. */
export type QuantityById = ReadonlyMap<string, number>

export const sumQuantities = (choice: QuantityById) => [...choice.values()].reduce((sum, count) => sum + count, 0)

/**
 * A tap on an address gives it one unit, or removes it if it was chosen. If there is only one unit, that unit moves to the tapped
 * address. Returns undefined when no unit is left.
 */
export function toggleAddress(choice: QuantityById, id: Id, total: number): QuantityById | undefined {
  const key = String(id)
  const others = new Map([...choice].filter(([other]) => other !== key))
  if (choice.has(key)) return others
  if (total === 1) return new Map([[key, 1]])
  return sumQuantities(choice) < total ? others.set(key, 1) : undefined
}

/** Sets the number of units for a chosen address: at least one, at most what the others leave. */
export function setQuantity(choice: QuantityById, id: Id, quantity: number, total: number): QuantityById {
  const key = String(id)
  const others = sumQuantities(choice) - (choice.get(key) ?? 0)
  return new Map(choice).set(key, Math.max(1, Math.min(Math.trunc(quantity) || 1, total - others)))
}
