/** Value types that the records of all features use. */
import type { Id } from '@/core/reply'

/** An amount, mostly in yuan, as a number or a decimal text. */
export type Amount = number | string

/** A code that some endpoints send as a number and others as text. Compare with `Number(code)`. */
export type Code<Value extends number> = Value | `${Value}`

export type Flag = Code<0 | 1>

/** The order in which a list is sorted by a field. Empty means that it isn't sorted by this field. */
export type SortOrder = '' | 'asc' | 'desc'

export interface Paging {
  pageNum: number
  pageSize: number
}

/** Joins ids as the servers expect them: without duplicates, separated by commas. */
export const joinIds = (ids: Id | readonly Id[]): string => [...new Set([ids].flat().map(String))].join(',')

/** Encodes a value as one path segment. "." and ".." are replaced, as they would change the path even when encoded. */
const toSegment = (value: Id) =>
  encodeURIComponent(value)
    .replaceAll('%2C', ',')
    .replace(/^\.\.?$/, '-')

/**
 * Builds an endpoint's path: path`/order/del/${id}`. Each value stays a single segment, because ids also come from links, and
 * "../../user" must not lead to another endpoint.
 */
export const path = (texts: TemplateStringsArray, ...values: Id[]): string => String.raw({ raw: texts }, ...values.map(toSegment))
