import { publishOnce } from '@/core/publishOnce'
import { isTaken, needList } from '@/core/request'
import { listOwnHouses, type PublishType } from '../own/ownLists'
import { isForRent, type OwnerPapers } from './listingDraft'
import { releaseDraft, toRelease, type ReleasableDraft } from './release'

/** Sends a new listing, or the change of one. Resolves with whether it has arrived. */
export async function publish(draft: ReleasableDraft, publishType: PublishType, papers: OwnerPapers): Promise<boolean> {
  if (draft.id) return isTaken(releaseDraft(draft, publishType, papers))
  const form = toRelease(draft, publishType, papers)
  return publishOnce({
    writing: draft,
    form,
    find: async () => {
      const own = await needList(listOwnHouses(publishType, isForRent(draft) ? 'rent' : 'sale', [], 1, 50))
      return own.find(({ sitePlan }) => sitePlan === form.properties.sitePlan)
    },
    send: () => releaseDraft(draft, publishType, papers),
    change: (id) => releaseDraft({ ...draft, id }, publishType, papers),
  })
}
