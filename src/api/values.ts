/** Kinds of values that records of every feature hold. */
import type { Id } from '@/core/reply'

/** Yuan, as a number or as a decimal text. */
export type Amount = number | string

/** A code that comes as a number from some endpoints and as its text from others: compare by `Number(code)`. */
export type Code<Value extends number> = Value | `${Value}`

export type Flag = Code<0 | 1>

/** How a list is sorted by a field; the empty text leaves the field out of account. */
export type SortOrder = '' | 'asc' | 'desc'

export interface Paging {
  pageNum: number
  pageSize: number
}

/** Several ids as the servers take them in one value: each once, joined with ",". */
export const joinIds = (ids: Id | readonly Id[]): string => [...new Set([ids].flat().map(String))].join(',')

/** Dots alone are no segment: even encoded, they would take the one before them away. */
const toSegment = (value: Id) =>
  encodeURIComponent(value)
    .replaceAll('%2C', ',')
    .replace(/^\.\.?$/, '-')

/**
 * The address of an endpoint: path`/order/del/${id}`. Each value stays one segment, whatever stands in it: ids also
 * come from links, and "../../user" must not lead to another endpoint.
 */
export const path = (texts: TemplateStringsArray, ...values: Id[]): string => String.raw({ raw: texts }, ...values.map(toSegment))
