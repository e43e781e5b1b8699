/** After an update of the app, its old files are gone from the server, so an open app has to be reloaded. */
import { confirmDialog } from './feedback'

export const isServerReachable = () =>
  fetch(location.href, { method: 'HEAD' }).then(
    ({ ok }) => ok,
    () => false,
  )

/**
 * Offers to reload the app if `error` means that a file is gone; `purpose` says what needs the reload. Returns false for any
 * other error.
 */
export async function offerReload(error: unknown, purpose = '打开这个页面'): Promise<boolean> {
  if ((error as { status?: number } | undefined)?.status !== 404 || !(await isServerReachable())) return false
  const restart = {
    title: '应用已更新',
    content: `重新加载后才能${purpose}，未提交的内容可能会丢失。`,
    confirmText: '重新加载',
    cancelText: '暂不',
  }
  if (await confirmDialog(restart)) location.reload()
  return true
}
