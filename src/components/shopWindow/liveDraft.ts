/** The goods chosen for a live stream that is not created yet. Starting the stream sends them and deletes the draft. */
import { draftKeys } from '@/core/drafts'
import { isSameId, type Id } from '@/core/request'
import { storage } from '@/kit/storage'

export interface DraftItem {
  businessId: Id
  prodId: Id
}

const KEY = draftKeys.live

export const readLiveDraft = () => storage.get<DraftItem[]>(KEY, [])

/** Creates an empty draft if there is none. */
export const ensureLiveDraft = () => storage.set(KEY, readLiveDraft())

export const isInDraft = (draft: readonly DraftItem[], prodId: Id) => draft.some((item) => isSameId(item.prodId, prodId))

export function addToLiveDraft(item: DraftItem) {
  const draft = readLiveDraft()
  if (!isInDraft(draft, item.prodId)) storage.set(KEY, [...draft, item])
}

/** Removes the first item of each id. */
export function removeFromLiveDraft(prodIds: readonly Id[]) {
  const draft = readLiveDraft()
  for (const prodId of prodIds) {
    const index = draft.findIndex((item) => isSameId(item.prodId, prodId))
    if (index >= 0) draft.splice(index, 1)
  }
  storage.set(KEY, draft)
}
