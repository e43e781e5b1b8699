import { listBusinessTypes, listStoreIndustries, listStoreRanges } from '@/api/shops'
import { isRefusal, isSameId, needList, type Id } from '@/core/request'

export interface StoreOption {
  value: Id
  text: string
}

/** Loads the store types, industries and business scopes to choose from. */
export async function loadStoreOptions() {
  const [types, industries, ranges] = await Promise.all([
    needList(listBusinessTypes()),
    // The industry is optional, so the form also works if the server refuses this list.
    needList(listStoreIndustries()).catch((reason: unknown) => {
      if (isRefusal(reason)) return []
      throw reason
    }),
    needList(listStoreRanges()),
  ])
  return {
    types: types.map(({ id, gradeName }): StoreOption => ({ value: id, text: gradeName })),
    industries: industries.map(({ id, industry }): StoreOption => ({ value: id, text: industry })),
    ranges: ranges.map(({ id, categoryName }): StoreOption => ({ value: id, text: categoryName })),
  }
}

export type StoreOptions = Awaited<ReturnType<typeof loadStoreOptions>>

/** Ids may be numbers or strings. */
export const nameOf = (options: readonly StoreOption[], id: Id | null | undefined) =>
  options.find(({ value }) => isSameId(value, id))?.text ?? ''
