import { isRefusal, isTaken, tellFailure, type ApiResponse, type Id } from './reply'

/** What was sent without an answer, by its first picture: it may have arrived, and must not stand there twice. */
const unanswered = new Map<string, string>()

interface Publication {
  /** The address of its first picture. */
  picture: string
  /** All that is sent, to tell whether the person has changed it since. */
  form: unknown
  /** The own entry with this picture, in a list that the server gives. */
  find: (picture: string) => Promise<{ id: Id } | undefined>
  /** `id`: as a change of the entry that has arrived. */
  send: (id?: Id) => Promise<ApiResponse>
}

/** Publishes something new. Resolves with whether it has arrived, now or by an earlier try; if not, the person knows why. */
export async function publishOnce({ picture, form, find, send }: Publication): Promise<boolean> {
  const text = JSON.stringify(form)
  const earlier = unanswered.get(picture)
  let id: Id | undefined
  if (earlier !== undefined) {
    try {
      id = (await find(picture))?.id
    } catch (reason) {
      tellFailure(reason)
      return false
    }
  }
  if (id === undefined || text !== earlier) {
    const sending = send(id)
    sending.catch((reason: unknown) => id === undefined && !isRefusal(reason) && unanswered.set(picture, text))
    if (!(await isTaken(sending))) return false
  }
  unanswered.delete(picture)
  return true
}
