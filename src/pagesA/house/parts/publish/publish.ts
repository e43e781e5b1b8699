import { publishOnce } from '@/core/publishOnce'
import { succeeds, needList } from '@/core/request'
import { listOwnHouses, type PublishType } from '../own/listOwnHouses'
import { isForRent, type OwnerPapers } from './listingDraft'
import { releaseDraft, toRelease, type ReleasableDraft } from './release'

/** Submits a new or edited listing. Resolves with true if the server has accepted it. */
export async function publish(draft: ReleasableDraft, publishType: PublishType, papers: OwnerPapers): Promise<boolean> {
  if (draft.id) return succeeds(releaseDraft(draft, publishType, papers))
  const form = toRelease(draft, publishType, papers)
  return publishOnce({
    formKey: draft,
    form,
    find: async () => {
      const own = await needList(listOwnHouses(publishType, isForRent(draft) ? 'rent' : 'sale', [], 1, 50))
      return own.find(({ sitePlan }) => sitePlan === form.properties.sitePlan)
    },
    send: () => releaseDraft(draft, publishType, papers),
    update: (id) => releaseDraft({ ...draft, id }, publishType, papers),
  })
}
