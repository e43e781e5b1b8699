import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { listActivityPopups, type ActivityPopupEntry } from '@/api/home'
import { latestOnly } from '@/core/latest'
import { dataOf } from '@/core/request'
import { getToken } from '@/core/tokens'
import { onPageHide, onPageShow } from '@/kit/page'

/** Milliseconds until the next popup opens, so that a double tap does not close it unread. */
const PAUSE = 300

/**
 * Shows the platform's activities one after another, each time the page is shown. They wait until `startupDialogs` are closed.
 */
export function useActivityPopups(startupDialogs: () => Promise<void>) {
  const activity = shallowRef<ActivityPopupEntry>()
  const isShown = ref(false)
  let waiting: ActivityPopupEntry[] = []
  let pause: ReturnType<typeof setTimeout> | undefined
  const startRequest = latestOnly()

  function showNext() {
    const next = waiting.shift()
    if (!next) return
    activity.value = next
    isShown.value = true
  }

  function stop() {
    startRequest()
    clearTimeout(pause)
    isShown.value = false
  }

  async function start(isLatest: () => boolean) {
    await startupDialogs()
    if (!isLatest()) return
    const entries = await dataOf(listActivityPopups(), { quiet: true })
    if (!isLatest()) return
    waiting = [...(entries ?? [])]
    showNext()
  }
  onPageShow(() => {
    if (!getToken() || isShown.value) return
    void start(startRequest())
  })
  onPageHide(stop)
  onBeforeUnmount(stop)

  function close() {
    isShown.value = false
    pause = setTimeout(showNext, PAUSE)
  }
  return { activity, isShown, close }
}
