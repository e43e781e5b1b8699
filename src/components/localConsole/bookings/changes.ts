import { useBusy } from '@/core/busy'
import { succeeds, type ApiResponse } from '@/core/request'
import { maskWhile, toast } from '@/kit/feedback'

interface ChangeOptions {
  needsReload?: boolean
  /** Shown when the server refuses without a reason. */
  failedText?: string
}

/**
 * Sends changes to the rows of a desk, then calls `reload` with whether the server has accepted the change. If it has, the buttons
 * of the rows are outdated until the rows have loaded, and `isStale` asks the user to wait.
 */
export function useChanges(reload: (isAccepted: boolean) => Promise<unknown>) {
  let reloads = 0
  /** Every change starts its own reload, because one that is already running may have been requested too early to include it. */
  const startReload = () => {
    reloads += 1
    void reload(true).finally(() => (reloads -= 1))
  }
  function isStale(): boolean {
    if (reloads) toast('正在更新，请稍候')
    return reloads > 0
  }

  /** Resolves with true once the server has accepted the change, without waiting for the reload. So a popup can close at once. */
  const [change] = useBusy(
    async (send: () => Promise<ApiResponse>, doneText: string, { needsReload = true, failedText }: ChangeOptions = {}) => {
      if (!(await succeeds(maskWhile(send()), undefined, failedText))) {
        // Often the customer or a colleague has changed the row, or only the reply was lost. This reload may take long on a bad
        // connection, so the user can try again meanwhile.
        void reload(false)
        return false
      }
      toast(doneText)
      if (needsReload) startReload()
      return true
    },
  )
  return { change, isStale }
}
