import { ref } from 'vue'
import { getUnreadVideoMessageCount, listUnreadMessageCounts } from '@/api/messages'
import { closeSocket, getSocketRole, setSocketRole, useFrames } from '@/core/messageSocket'
import { dataOf } from '@/core/request'
import { getToken } from '@/core/tokens'
import { whileSeen } from '@/kit/inSight'
import { onPageShow, usePage } from '@/kit/page'

/** The seller consoles leave the message socket with their own role: its next connection is the user's again. */
function takeSocketBack() {
  if (getSocketRole() === '') return
  setSocketRole('')
  closeSocket()
}

/**
 * What the home and the mine tab have in common: they give the message socket back to the user, and the dot on
 * their message icon follows it.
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

  // Once the page that is being left has done its part.
  onPageShow(() => void setTimeout(takeSocketBack))
  whileSeen(() => void setTimeout(countUnread))
  // Not for what live rooms tell, twenty times a second.
  useFrames([1, 2, 3], () => {
    if (isTop.value) void countUnread()
  })
  return { hasUnread }
}
