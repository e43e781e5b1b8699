import { computed } from 'vue'
import { useCountdown } from '@/core/countdown'
import { formatDateTime } from '@/core/dates'

/** How long an order can still be paid: seconds, and as minutes and seconds. A text that is no time leaves none. */
export function usePayTime() {
  const { left, start } = useCountdown()
  return {
    left,
    clock: computed(() => [Math.floor(left.value / 60), left.value % 60].map((part) => String(part).padStart(2, '0')).join(':')),
    startUntil: (time: string | undefined) => start(Math.max(0, (Date.parse(formatDateTime(time).replace(' ', 'T')) - Date.now()) / 1000) || 0),
  }
}
