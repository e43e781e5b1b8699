import { useRetriedLoad } from '@/core/loaded'
import { getSocketRole, useFrames } from '@/core/messageSocket'
import { dataOf } from '@/core/request'
import { usePage } from '@/kit/page'
import { shopDesks, type ShopRole } from './shopDesks'

/** Counts a shop's new messages for the bar of its console, anew with each that comes in. Returns the same for other occasions. */
export function useUnreadBadge(role: ShopRole) {
  const { api, showUnread } = shopDesks[role]
  const { isTop } = usePage()
  const { load: count } = useRetriedLoad(async () => {
    const sum = await dataOf(api.countUnread(), { quiet: true })
    if (sum !== undefined) showUnread?.(Number(sum) || 0)
    return sum !== undefined
  })
  // Below another page, such as the chat itself, it is counted on the way back.
  useFrames([1], () => void (isTop.value && getSocketRole() === role && count()))
  return count
}
