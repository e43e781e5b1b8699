import { listBusinessTypes, listStoreIndustries, listStoreRanges } from '@/api/shops'
import { dataOf, isSameId, type Id } from '@/core/request'

export interface NamedId {
  value: Id
  text: string
}

/** What a store can be, in the form of choices. A list that does not load stays empty. */
export async function loadStoreNames() {
  const [types, industries, ranges] = await Promise.all([
    dataOf(listBusinessTypes()),
    dataOf(listStoreIndustries()),
    dataOf(listStoreRanges()),
  ])
  return {
    types: (types ?? []).map(({ id, gradeName }): NamedId => ({ value: id, text: gradeName })),
    industries: (industries ?? []).map(({ id, industry }): NamedId => ({ value: id, text: industry })),
    ranges: (ranges ?? []).map(({ id, categoryName }): NamedId => ({ value: id, text: categoryName })),
  }
}

export type StoreNames = Awaited<ReturnType<typeof loadStoreNames>>

/** Ids come as numbers or as texts. */
export const nameOf = (names: readonly NamedId[], id: Id | null | undefined) => names.find(({ value }) => isSameId(value, id))?.text ?? ''
