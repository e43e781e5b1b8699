import { onPageShow } from '@/kit/page'
import { closeSocket, getSocketRole, setSocketRole, type SocketRole } from '@/core/messageSocket'

/** While the page is shown, the message line speaks for this side: the user, or one of the user's shops. */
export const useSocketRole = (role: SocketRole) =>
  onPageShow(() => {
    if (getSocketRole() === role) return
    setSocketRole(role)
    closeSocket()
  })
