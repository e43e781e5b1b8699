type Action = () => unknown

const pending = new Map<unknown, ReturnType<typeof setTimeout>>()

/**
 * Runs the action once its caller has been quiet for `ms`; each further call replaces the one before.
 * The app shares one pending action. Where two can wait side by side, such as the counts of two cart rows,
 * each names its `caller` (any value that stays the same from call to call), so that neither drops the other.
 */
export function debounce(action: Action, ms: number, caller: unknown = 'app'): void {
  clearTimeout(pending.get(caller))
  pending.set(
    caller,
    setTimeout(() => {
      pending.delete(caller)
      action()
    }, ms),
  )
}

/** Runs an action that no one is waiting for once the present work is done and shown, or a second later. */
export function whenIdle(action: Action): void {
  // Not every phone has it.
  if (typeof requestIdleCallback === 'function') requestIdleCallback(() => action(), { timeout: 1000 })
  else setTimeout(action)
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
