import { getUserPoints } from '@/api/user'
import { isRefusal, succeeds, needReply, type ApiResponse } from '@/core/request'

export const loadPoints = async () => Number((await needReply(getUserPoints(), { showErrors: true })).data) || 0

/**
 * Spends points only once: if a reply was lost or is still missing, the next attempt first checks whether the points are gone.
 */
export function usePointSpending() {
  /** The balance that shows that an unanswered request has gone through. */
  let expectedBalance: number | undefined
  const loadBalance = () => loadPoints().catch(() => undefined)

  /** Resolves with true if the points were spent, now or by an earlier attempt. Otherwise the user has been told why. */
  async function spend(points: number, send: () => Promise<ApiResponse>): Promise<boolean> {
    const balance = await loadBalance()
    if (balance === undefined) return false
    if (balance === expectedBalance) return true
    const sending = send()
    // A reply only settles this attempt. An earlier one may still go through.
    const earlier = expectedBalance
    expectedBalance = balance - points
    const restoreExpected = () => (expectedBalance = earlier)
    sending.then(restoreExpected, (reason: unknown) => isRefusal(reason) && restoreExpected())
    return (await succeeds(sending)) || (expectedBalance !== undefined && (await loadBalance()) === expectedBalance)
  }
  return { spend, wereSpent: (balance: number) => balance === expectedBalance }
}
