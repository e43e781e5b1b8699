import { isRefusal, isTaken, tellFailure, type ApiResponse, type Id } from './reply'

/** What was sent without an answer, by its mark: it may have arrived, and must not stand there twice. */
const unanswered = new Map<string, { text: string; sentAt: number }>()

interface Publication {
  /** By what it is known again: the address of its first picture, or all that it says where it can't be changed later. */
  mark: string
  /** All that is sent, to tell whether the person has changed it since. */
  form: unknown
  /** The own entry with this mark, in a list that the server gives. `sentAt`: when it first went out, in milliseconds. */
  find: (mark: string, sentAt: number) => Promise<{ id: Id } | undefined>
  /** `id`: as a change of the entry that has arrived. */
  send: (id?: Id) => Promise<ApiResponse>
}

/** Publishes something new. Resolves with whether it has arrived, now or by an earlier try; if not, the person knows why. */
export async function publishOnce({ mark, form, find, send }: Publication): Promise<boolean> {
  const text = JSON.stringify(form)
  const earlier = unanswered.get(mark)
  let id: Id | undefined
  if (earlier) {
    try {
      id = (await find(mark, earlier.sentAt))?.id
    } catch (reason) {
      tellFailure(reason)
      return false
    }
  }
  if (id === undefined || text !== earlier?.text) {
    const sentAt = earlier?.sentAt ?? Date.now()
    const sending = send(id)
    sending.catch((reason: unknown) => id === undefined && !isRefusal(reason) && unanswered.set(mark, { text, sentAt }))
    if (!(await isTaken(sending))) return false
  }
  unanswered.delete(mark)
  return true
}
