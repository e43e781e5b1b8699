import { publishOnce } from '@/core/publishOnce'
import { succeeds, needList } from '@/core/request'
import { nav } from '@/kit/nav'
import { listOwnHouses, type PublishType } from '../own/listOwnHouses'
import { isForRent, type OwnerPapers } from './listingDraft'
import { releaseDraft, toRelease, type ReleasableDraft } from './release'

async function submit(draft: ReleasableDraft, publishType: PublishType, papers: OwnerPapers): Promise<boolean> {
  if (draft.id) return succeeds(releaseDraft(draft, publishType, papers))
  const isStillHere = nav.rememberPage()
  const form = toRelease(draft, publishType, papers)
  const find = async () => {
    const own = await needList(listOwnHouses(publishType, isForRent(draft) ? 'rent' : 'sale', [], 1, 50))
    return own.find(({ sitePlan }) => sitePlan === form.properties.sitePlan)
  }
  const isPublished = await publishOnce({
    formKey: draft,
    form,
    find,
    send: () => releaseDraft(draft, publishType, papers),
    update: (id) => releaseDraft({ ...draft, id }, publishType, papers),
  })
  // Somebody who has gone back to the form can submit it again, which then has to change this listing.
  if (isPublished && !isStillHere()) draft.id = (await find().catch(() => undefined))?.id
  return isPublished
}

/** The latest submission of each draft. */
const submissions = new WeakMap<ReleasableDraft, Promise<boolean>>()

/**
 * Submits a new or edited listing, after an earlier submission of the same draft has ended. Resolves with true if the server has
 * accepted it.
 */
export function publish(draft: ReleasableDraft, publishType: PublishType, papers: OwnerPapers): Promise<boolean> {
  const submission = (submissions.get(draft) ?? Promise.resolve(false)).then(() => submit(draft, publishType, papers))
  submissions.set(draft, submission)
  return submission
}
