import { onScopeDispose, ref } from 'vue'
import { onPageShow } from '@/kit/page'
import { formatDate } from './dates'

/** Today as "2026-05-01". It is updated if the page stays open past midnight. */
export function useToday() {
  const today = ref('')
  const update = () => (today.value = formatDate(new Date()))
  update()
  onPageShow(update)
  const clock = setInterval(update, 30_000)
  // Timers pause while a phone sleeps.
  document.addEventListener('visibilitychange', update)
  onScopeDispose(() => {
    clearInterval(clock)
    document.removeEventListener('visibilitychange', update)
  })
  return today
}
