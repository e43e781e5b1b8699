import { onScopeDispose, ref } from 'vue'

/** The duration of a live stream without its pauses. Stays correct when the phone sleeps. */
export function useLiveClock() {
  const seconds = ref(0)
  let accumulated = 0
  let startedAt: number | undefined
  let timer: ReturnType<typeof setInterval> | undefined

  const getElapsed = () => accumulated + (startedAt === undefined ? 0 : performance.now() - startedAt)
  const show = () => (seconds.value = Math.floor(getElapsed() / 1000))
  function stop() {
    clearInterval(timer)
    accumulated = getElapsed()
    startedAt = undefined
    show()
  }
  function start() {
    if (startedAt !== undefined) return
    startedAt = performance.now()
    timer = setInterval(show, 1000)
  }
  onScopeDispose(() => clearInterval(timer))
  return { seconds, start, stop }
}
