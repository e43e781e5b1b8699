import { onScopeDispose, ref } from 'vue'
import { onPageShow } from '@/kit/page'
import { formatDate } from './dates'

/** Today as "2026-05-01". A page that stands open past midnight learns of the new day. */
export function useToday() {
  const today = ref('')
  const lookAtClock = () => (today.value = formatDate(new Date()))
  lookAtClock()
  onPageShow(lookAtClock)
  const clock = setInterval(lookAtClock, 30_000)
  // The clock of a phone that has slept goes on where it stood.
  document.addEventListener('visibilitychange', lookAtClock)
  onScopeDispose(() => {
    clearInterval(clock)
    document.removeEventListener('visibilitychange', lookAtClock)
  })
  return today
}
