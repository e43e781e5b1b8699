import { onMounted, ref } from 'vue'
import { bus } from '@/kit/bus'

type Action = () => unknown

/**
 * Returns a function that runs the action once it has not been called for `ms` milliseconds, with the values of the last call.
 * Create it during setup, not on every tap, because each one has its own timer.
 *
 *   const searchSoon = debounce(search, 500)
 */
export function debounce<Values extends unknown[]>(action: (...values: Values) => unknown, ms: number) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (...values: Values) => {
    clearTimeout(timer)
    timer = setTimeout(action, ms, ...values)
  }
}

/** Runs an action of low priority when the browser is idle, or after a second at the latest. */
export function whenIdle(action: Action): void {
  // Some browsers lack `requestIdleCallback`.
  if (typeof requestIdleCallback === 'function') requestIdleCallback(() => action(), { timeout: 1000 })
  else setTimeout(action)
}

/** Becomes true after the component has been painted. Content that is not visible at first can wait for it. */
export function useIsPainted() {
  const isPainted = ref(false)
  onMounted(() => whenIdle(() => (isPainted.value = true)))
  return isPainted
}

let windowEnd = 0

/**
 * Runs the action at once, then ignores every call from anywhere in the app until `ms` milliseconds have passed, so that a double
 * tap opens one page and not two. With `leading` off, the action runs at the end of that time.
 */
export function throttle(action: Action | null | undefined, ms = 500, leading = true): void {
  const now = performance.now()
  if (now < windowEnd) return
  windowEnd = now + ms
  if (leading) action?.()
  else setTimeout(() => action?.(), ms)
}

/** For tests: the next `throttle` call is not ignored. */
export const endThrottleWindow = () => {
  windowEnd = 0
}

/** Waits, for example until a toast has been read. The page may have closed meanwhile, so check `isTop` before navigating. */
export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/**
 * Runs the action every two seconds, one run at a time. While it keeps failing, it runs less and less often, until the message
 * socket reconnects. Returns a function that stops it.
 */
export function poll(action: () => unknown): () => void {
  let failures = 0
  let toSkip = 0
  let isRunning = false
  const timer = setInterval(async () => {
    if (isRunning || toSkip-- > 0) return
    isRunning = true
    try {
      await action()
      failures = 0
    } catch {
      failures = Math.min(failures + 1, 3)
    }
    toSkip = 2 ** failures - 1
    isRunning = false
  }, 2000)
  const resetDelay = () => (failures = toSkip = 0)
  bus.on('wsLinkSuccess', resetDelay)
  return () => {
    clearInterval(timer)
    bus.off('wsLinkSuccess', resetDelay)
  }
}
