import { onPageShow } from '@/kit/page'
import { closeSocket, getSocketRole, setSocketRole, type SocketRole } from '@/core/messageSocket'

/** Switches the message connection to this role when the page is shown: the user, or one of the user's shops. */
export const useSocketRole = (role: SocketRole) =>
  onPageShow(() => {
    if (getSocketRole() === role) return
    setSocketRole(role)
    closeSocket()
  })
