import { isRefusal, succeeds, showFailure, type ApiResponse, type Id } from './reply'

interface Attempt {
  text: string
  /** Looks for the published entry in the user's list on the server. */
  find: () => Promise<{ id: Id } | undefined>
}

/** Attempts that got no reply, by form. When a form is closed, its attempt is forgotten. */
const unanswered = new WeakMap<object, Attempt>()

interface Publication {
  /** Any object that lives as long as the form, to identify it. */
  formKey: object
  /** Everything that is sent, to detect changes between two attempts. */
  form: unknown
  /**
   * Omit it if the entry cannot be told from others. A retry then publishes it again: the user can see the duplicate and delete
   * it.
   */
  find?: Attempt['find']
  send: () => Promise<ApiResponse>
  /**
   * Sends the changed form as an update of the entry that did arrive. Omit it if entries cannot be updated: a changed form is
   * then published as a new entry.
   */
  update?: (id: Id) => Promise<ApiResponse>
}

/**
 * Publishes a new entry without duplicates: if the last attempt got no reply, it first checks whether the entry has arrived.
 * Resolves with true once it has. If not, the user has been shown why.
 */
export async function publishOnce({ formKey, form, find, send, update }: Publication): Promise<boolean> {
  const text = JSON.stringify(form)
  const earlier = unanswered.get(formKey)
  const isSame = text === earlier?.text
  let arrived: { id: Id } | undefined
  if (earlier && (isSame || update)) {
    try {
      arrived = await earlier.find()
    } catch (reason) {
      showFailure(reason)
      return false
    }
  }
  if (!arrived || !isSame) {
    const sending = arrived && update ? update(arrived.id) : send()
    sending.catch((reason: unknown) => {
      if (isRefusal(reason)) return
      // The update may have arrived and changed what `find` looks for, so the id is kept.
      if (arrived) unanswered.set(formKey, { text: '', find: () => Promise.resolve(arrived) })
      else if (find && !isSame) unanswered.set(formKey, { text, find })
    })
    if (!(await succeeds(sending))) return false
  }
  unanswered.delete(formKey)
  return true
}
