import { useRetriedLoad } from '@/core/loaded'
import { getSocketRole, useFrames } from '@/core/messageSocket'
import { dataOf } from '@/core/request'
import { usePage } from '@/kit/page'
import { shopChatSettings, type ShopRole } from './shopChatSettings'

/**
 * Updates the unread count on a shop console's tab bar with each new message. Returns the function that does so, for other
 * occasions.
 */
export function useUnreadBadge(role: ShopRole) {
  const { api, showUnread } = shopChatSettings[role]
  const { isTop } = usePage()
  const { load: count } = useRetriedLoad(async () => {
    const sum = await dataOf(api.countUnread(), { quiet: true })
    if (sum !== undefined) showUnread?.(Number(sum) || 0)
    return sum !== undefined
  })
  // While another page is on top, such as the chat itself, the update waits until the user returns.
  useFrames([1], () => void (isTop.value && getSocketRole() === role && count()))
  return count
}
