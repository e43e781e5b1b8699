import { listBusinessTypes, listStoreIndustries, listStoreRanges } from '@/api/shops'
import { isRefusal, isSameId, needList, type Id } from '@/core/request'

export interface NamedId {
  value: Id
  text: string
}

/** What a store can be, in the form of choices. */
export async function loadStoreNames() {
  const [types, industries, ranges] = await Promise.all([
    needList(listBusinessTypes()),
    // The industry may stay unchosen: where the server refuses the list, the others do.
    needList(listStoreIndustries()).catch((reason: unknown) => {
      if (isRefusal(reason)) return []
      throw reason
    }),
    needList(listStoreRanges()),
  ])
  return {
    types: types.map(({ id, gradeName }): NamedId => ({ value: id, text: gradeName })),
    industries: industries.map(({ id, industry }): NamedId => ({ value: id, text: industry })),
    ranges: ranges.map(({ id, categoryName }): NamedId => ({ value: id, text: categoryName })),
  }
}

export type StoreNames = Awaited<ReturnType<typeof loadStoreNames>>

/** Ids come as numbers or as texts. */
export const nameOf = (names: readonly NamedId[], id: Id | null | undefined) => names.find(({ value }) => isSameId(value, id))?.text ?? ''
