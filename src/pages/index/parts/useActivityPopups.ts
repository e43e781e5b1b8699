import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { listActivityPopups, type ActivityPopupEntry } from '@/api/home'
import { latestOnly } from '@/core/latest'
import { dataOf } from '@/core/request'
import { getToken } from '@/core/tokens'
import { onPageHide, onPageShow } from '@/kit/page'

/** The closed popup fades away first: the second half of a double tap must not close the next one unread. */
const PAUSE = 300

/** The activities that the platform announces, one after another, each time the page is shown and its `questions` are answered. */
export function useActivityPopups(questions: () => Promise<void>) {
  const activity = shallowRef<ActivityPopupEntry>()
  const isShown = ref(false)
  let waiting: ActivityPopupEntry[] = []
  let pause: ReturnType<typeof setTimeout> | undefined
  const begin = latestOnly()

  function showNext() {
    const next = waiting.shift()
    if (!next) return
    activity.value = next
    isShown.value = true
  }

  function stop() {
    begin()
    clearTimeout(pause)
    isShown.value = false
  }

  async function start(isLatest: () => boolean) {
    await questions()
    if (!isLatest()) return
    const entries = await dataOf(listActivityPopups(), { quiet: true })
    if (!isLatest()) return
    waiting = [...(entries ?? [])]
    showNext()
  }
  onPageShow(() => {
    if (!getToken() || isShown.value) return
    void start(begin())
  })
  onPageHide(stop)
  onBeforeUnmount(stop)

  function close() {
    isShown.value = false
    pause = setTimeout(showNext, PAUSE)
  }
  return { activity, isShown, close }
}
