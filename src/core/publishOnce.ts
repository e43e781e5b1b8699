import { isRefusal, isTaken, tellFailure, type ApiResponse, type Id } from './reply'

interface Try {
  text: string
  /** The own entry that it has become, in a list that the server gives. */
  find: () => Promise<{ id: Id } | undefined>
}

/** The last try that got no answer, by its form: who gives that up begins anew. */
const unanswered = new WeakMap<object, Try>()

interface Publication {
  /** Lives as long as the form. */
  writing: object
  /** All that is sent, to tell whether the person has changed it since. */
  form: unknown
  /** Absent where nothing tells the entry from others: it goes out again, as two can be seen and one be removed. */
  find?: Try['find']
  send: () => Promise<ApiResponse>
  /** Sends the form as a change of the entry that has arrived. Absent where there is none: a changed form is another entry. */
  change?: (id: Id) => Promise<ApiResponse>
}

/** Publishes something new. Resolves with whether it has arrived, now or by an earlier try; if not, the person knows why. */
export async function publishOnce({ writing, form, find, send, change }: Publication): Promise<boolean> {
  const text = JSON.stringify(form)
  const earlier = unanswered.get(writing)
  const isSame = text === earlier?.text
  let arrived: { id: Id } | undefined
  if (earlier && (isSame || change)) {
    try {
      arrived = await earlier.find()
    } catch (reason) {
      tellFailure(reason)
      return false
    }
  }
  if (!arrived || !isSame) {
    const sending = arrived && change ? change(arrived.id) : send()
    sending.catch((reason: unknown) => {
      if (isRefusal(reason)) return
      // The change may have come through, and with it what the entry was known by.
      if (arrived) unanswered.set(writing, { text: '', find: () => Promise.resolve(arrived) })
      else if (find && !isSame) unanswered.set(writing, { text, find })
    })
    if (!(await isTaken(sending))) return false
  }
  unanswered.delete(writing)
  return true
}
