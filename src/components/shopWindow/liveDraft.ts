/** The goods of a live that does not exist yet. Whoever starts the live sends them along and removes them. */
import { draftKeys } from '@/core/drafts'
import { isSameId, type Id } from '@/core/request'
import { storage } from '@/kit/storage'

export interface DraftItem {
  businessId: Id
  prodId: Id
}

const KEY = draftKeys.live

export const readLiveDraft = () => storage.get<DraftItem[]>(KEY, [])

/** Makes sure that there is a draft, possibly an empty one. */
export const openLiveDraft = () => storage.set(KEY, readLiveDraft())

export const isDrafted = (draft: readonly DraftItem[], prodId: Id) => draft.some((item) => isSameId(item.prodId, prodId))

export function addToLiveDraft(item: DraftItem) {
  const draft = readLiveDraft()
  if (!isDrafted(draft, item.prodId)) storage.set(KEY, [...draft, item])
}

/** Takes out the first item of each id. */
export function removeFromLiveDraft(prodIds: readonly Id[]) {
  const draft = readLiveDraft()
  for (const prodId of prodIds) {
    const place = draft.findIndex((item) => isSameId(item.prodId, prodId))
    if (place >= 0) draft.splice(place, 1)
  }
  storage.set(KEY, draft)
}
