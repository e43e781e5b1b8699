import { ref } from 'vue'
import { getUnreadVideoMessageCount, listUnreadMessageCounts } from '@/api/messages'
import { closeSocket, getSocketRole, setSocketRole, useFrames } from '@/core/messageSocket'
import { dataOf } from '@/core/request'
import { getToken } from '@/core/tokens'
import { whileVisible } from '@/kit/visibility'
import { onPageShow, usePage } from '@/kit/page'

/** Seller consoles leave the message socket in their own role. Closes it, so that it reconnects in the user's. */
function restoreUserSocket() {
  if (getSocketRole() === '') return
  setSocketRole('')
  closeSocket()
}

/**
 * Shared by the home tab and the "我的" tab: switches the message socket back to the user, and keeps the dot on the message icon up
 * to date.
 */
export function useUserTab() {
  const hasUnread = ref(false)
  const { isTop } = usePage()

  async function countUnread() {
    if (!getToken()) {
      hasUnread.value = false
      return
    }
    const [chats, videos] = await Promise.all([
      dataOf(listUnreadMessageCounts(), { quiet: true }),
      dataOf(getUnreadVideoMessageCount(), { quiet: true }),
    ])
    hasUnread.value = !!chats?.length || Number(videos) > 0
  }

  // Delayed until the page being left has run its own hooks.
  onPageShow(() => void setTimeout(restoreUserSocket))
  whileVisible(() => void setTimeout(countUnread))
  // Ignores the frames of live rooms, which can arrive twenty times a second.
  useFrames([1, 2, 3], () => {
    if (isTop.value) void countUnread()
  })
  return { hasUnread }
}
