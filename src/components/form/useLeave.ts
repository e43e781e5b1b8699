import { useDone } from '@/components/popup/leaveQuestion'
import { pause } from '@/core/timing'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { onPageReturn, usePage } from '@/kit/page'

/**
 * The end of a form: `const leave = useLeave()`, then `await leave('保存成功')` once the server has taken it. Shows the
 * text, and goes back when it has been read. The promise stays open, so that a button of `useBusy` is held until the
 * page has gone. A page that the person has covered meanwhile goes when it comes to the top again.
 */
export function useLeave() {
  const { isTop } = usePage()
  const markDone = useDone()
  let waiting: (() => unknown) | undefined
  let release = () => {}
  onPageReturn(() => {
    const go = waiting
    waiting = undefined
    if (go) go()
    else release() // Its way led on to a further page, and the person has come back.
  })

  return async (text: string, { after = 1500, go = () => nav.back() }: { after?: number; go?: () => unknown } = {}) => {
    markDone()
    toast(text, Math.max(after, 1500))
    if (after) await pause(after)
    if (isTop.value) go()
    else waiting = go
    await new Promise<void>((resolve) => (release = resolve))
  }
}
