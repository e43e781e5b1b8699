/** After an update of the app its former files are gone: only a new start finds the present ones. */
import { confirmDialog } from './feedback'

export const isServed = () =>
  fetch(location.href, { method: 'HEAD' }).then(
    ({ ok }) => ok,
    () => false,
  )

/** Offers that start where `error` tells that a file is gone; `purpose` is what needs it. False for any other fault. */
export async function offerRestart(error: unknown, purpose = '打开这个页面'): Promise<boolean> {
  if ((error as { status?: number } | undefined)?.status !== 404 || !(await isServed())) return false
  const restart = {
    title: '应用已更新',
    content: `重新加载后才能${purpose}，未提交的内容可能会丢失。`,
    confirmText: '重新加载',
    cancelText: '暂不',
  }
  if (await confirmDialog(restart)) location.reload()
  return true
}
