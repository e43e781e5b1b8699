import { publishOnce } from '@/core/publishOnce'
import { succeeds, needList, type Id } from '@/core/request'
import { listOwnHouses, type PublishType } from '../own/listOwnHouses'
import { isForRent, type OwnerPapers } from './listingDraft'
import { releaseDraft, toRelease, type ReleasableDraft } from './release'

/** Drafts from which a new listing has been published. */
const published = new WeakSet<ReleasableDraft>()

async function submit(draft: ReleasableDraft, publishType: PublishType, papers: OwnerPapers): Promise<boolean> {
  if (draft.id) return succeeds(releaseDraft(draft, publishType, papers))
  const form = toRelease(draft, publishType, papers)
  const find = async () => {
    const own = await needList(listOwnHouses(publishType, isForRent(draft) ? 'rent' : 'sale', [], 1, 50), { showErrors: true })
    return own.find(({ sitePlan }) => sitePlan === form.properties.sitePlan)
  }
  const update = (id: Id) => releaseDraft({ ...draft, id }, publishType, papers)
  // Somebody who went back to the form during a submission may submit it again. That changes the same listing, unless the cover
  // picture is another one: then it is another home.
  if (published.has(draft)) {
    const earlier = await find().catch(() => null)
    if (earlier === null) return false // The user has been shown why.
    if (earlier) return succeeds(update(earlier.id))
  }
  const isPublished = await publishOnce({ formKey: draft, form, find, send: () => releaseDraft(draft, publishType, papers), update })
  if (isPublished) published.add(draft)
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
