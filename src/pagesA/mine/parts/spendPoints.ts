import { getUserPoints } from '@/api/user'
import { isRefusal, isTaken, needReply, type ApiResponse } from '@/core/request'

export const countPoints = async () => Number((await needReply(getUserPoints(), { tells: true })).data) || 0

/** Points go once: when a reply was lost, or has yet to come, the next try first looks whether they have gone. */
export function useSpending() {
  /** What is left when points have gone without a reply. */
  let left: number | undefined
  const count = () => countPoints().catch(() => undefined)

  /** Resolves with whether they have gone, now or by an earlier try. If not, the person knows why. */
  async function spend(points: number, send: () => Promise<ApiResponse>): Promise<boolean> {
    const held = await count()
    if (held === undefined) return false
    if (held === left) return true
    const sending = send()
    // An answer tells of this try alone: the points of an earlier one may still go.
    const earlier = left
    left = held - points
    const forget = () => (left = earlier)
    sending.then(forget, (reason: unknown) => isRefusal(reason) && forget())
    return (await isTaken(sending)) || (left !== undefined && (await count()) === left)
  }
  return { spend, haveGone: (held: number) => held === left }
}
