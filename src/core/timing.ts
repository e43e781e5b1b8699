import { onMounted, ref } from 'vue'
import { bus } from '@/kit/bus'

type Action = () => unknown

/**
 * Makes a function that runs the action once it has not been called for `ms`, with what the last call gave it. Each
 * has a time of its own: make it once, where the component is set up, not at each tap.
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

/** Runs an action that no one is waiting for once the present work is done and shown, or a second later. */
export function whenIdle(action: Action): void {
  // Not every phone has it.
  if (typeof requestIdleCallback === 'function') requestIdleCallback(() => action(), { timeout: 1000 })
  else setTimeout(action)
}

/** True once the component has been painted: what nobody sees at first can wait for it. */
export function useIsPainted() {
  const isPainted = ref(false)
  onMounted(() => whenIdle(() => (isPainted.value = true)))
  return isPainted
}

let windowEnd = 0

/**
 * Runs the action at once and then drops every call, from anywhere in the app, until `ms` have passed: taps that
 * follow each other too fast open one page, not two. With `leading` off the action runs at the end of the window.
 */
export function throttle(action: Action | null | undefined, ms = 500, leading = true): void {
  const now = performance.now()
  if (now < windowEnd) return
  windowEnd = now + ms
  if (leading) action?.()
  else setTimeout(() => action?.(), ms)
}

/** Lets the next call pass, for tests that begin anew. */
export const endThrottleWindow = () => {
  windowEnd = 0
}

/** Waits, for instance until a toast has been read. The page may have closed meanwhile: ask `isTop` before moving on. */
export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/**
 * Runs the action every two seconds, never twice at once, and ever more rarely while it fails, until there is a new
 * connection. The result ends that.
 */
export function keepTrying(action: () => unknown): () => void {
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
  const beginAnew = () => (failures = toSkip = 0)
  bus.on('wsLinkSuccess', beginAnew)
  return () => {
    clearInterval(timer)
    bus.off('wsLinkSuccess', beginAnew)
  }
}
