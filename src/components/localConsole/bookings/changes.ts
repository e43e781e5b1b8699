import { useBusy } from '@/core/busy'
import { isTaken, type ApiResponse } from '@/core/request'
import { maskWhile, toast } from '@/kit/feedback'

interface ChangeOptions {
  changesRows?: boolean
  /** For a refusal without a reason. */
  failedText?: string
}

/**
 * Changes to the rows of a desk. `reload` loads them anew; until they stand, their buttons are those of before, and whoever
 * taps one is told to wait.
 */
export function useChanges(reload: () => Promise<unknown>) {
  let reloads = 0
  /** Each change has its own: what runs already may have been asked for too early. */
  const loadAnew = () => {
    reloads += 1
    void reload().finally(() => (reloads -= 1))
  }
  function isStale(): boolean {
    if (reloads) toast('正在更新，请稍候')
    return reloads > 0
  }

  /** Resolves with whether the server has taken it. A popup can close at once, the rows follow. */
  const [change] = useBusy(
    async (send: () => Promise<ApiResponse>, doneText: string, { changesRows = true, failedText }: ChangeOptions = {}) => {
      if (!(await isTaken(maskWhile(send()), undefined, failedText))) return false
      toast(doneText)
      if (changesRows) loadAnew()
      return true
    },
  )
  return { change, isStale }
}
