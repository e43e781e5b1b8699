import { useMarkSubmitted } from '@/components/popup/leaveConfirmation'
import { pause } from '@/core/timing'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { onPageReturn, usePage } from '@/kit/page'

interface LeaveOptions {
  /** How long to show the text before leaving, in milliseconds. */
  after?: number
  /** Where to go, if not back. */
  go?: () => unknown
  /** If `go` opens a page that reports the success: the text for users who have already left the form. */
  awayText?: string
}

/**
 * Closes a form after it has been saved: `const leave = useLeave()`, then `await leave('保存成功')`. Shows the text, and goes back
 * when it has been read. The promise stays pending until the page is gone, so that a button with `useBusy` stays disabled. If
 * another page is on top by then, the form closes when the user comes back to it.
 */
export function useLeave() {
  const { isTop } = usePage()
  const markDone = useMarkSubmitted()
  let waiting: (() => unknown) | undefined
  let release = () => {}
  onPageReturn(() => {
    const go = waiting
    waiting = undefined
    if (go) go()
    else release() // `go` opened another page, and the user has come back.
  })

  return async (text: string, { after = 1500, go = () => nav.back(), awayText }: LeaveOptions = {}) => {
    markDone()
    toast(text, Math.max(after, 1500))
    if (after) await pause(after)
    if (isTop.value) go()
    else {
      waiting = go
      toast(awayText)
    }
    await new Promise<void>((resolve) => (release = resolve))
  }
}
