import { useBusy } from '@/core/busy'
import { isTaken, type ApiResponse } from '@/core/request'
import { maskWhile, toast } from '@/kit/feedback'

interface ChangeOptions {
  changesRows?: boolean
  /** For a refusal without a reason. */
  failedText?: string
}

/** Changes to the rows of a desk. `reload` loads them anew; until they stand, their buttons are those of before. */
export function useChanges(reload: () => Promise<unknown>) {
  const [loadAnew, isStale] = useBusy(() => maskWhile(reload()))

  /** Resolves with whether the server has taken it. A popup can close at once, the rows follow. */
  const [change] = useBusy(
    async (send: () => Promise<ApiResponse>, doneText: string, { changesRows = true, failedText }: ChangeOptions = {}) => {
      if (!(await isTaken(maskWhile(send()), undefined, failedText))) return false
      toast(doneText)
      if (changesRows) void loadAnew()
      return true
    },
  )
  return { change, isStale }
}
