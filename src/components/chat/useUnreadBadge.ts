import { getSocketRole, useFrames } from '@/core/messageSocket'
import { dataOf } from '@/core/request'
import { usePage, useRetry } from '@/kit/page'
import { shopDesks, type ShopRole } from './shopDesks'

/** Counts a shop's new messages for the bar of its console, anew with each that comes in. Returns the same for other occasions. */
export function useUnreadBadge(role: ShopRole) {
  const { api, showUnread } = shopDesks[role]
  const { isTop } = usePage()
  let hasFailed = false
  async function count() {
    const sum = await dataOf(api.countUnread(), { quiet: true })
    hasFailed = sum === undefined
    if (sum !== undefined) showUnread?.(Number(sum) || 0)
  }
  useRetry(() => hasFailed && count())
  // Below another page, such as the chat itself, it is counted on the way back.
  useFrames([1], () => void (isTop.value && getSocketRole() === role && count()))
  return count
}
