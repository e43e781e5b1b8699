import { onScopeDispose, ref } from 'vue'

/** How long a live has lasted, without its pauses. Also right after the phone has slept. */
export function useLiveClock() {
  const seconds = ref(0)
  let before = 0
  let since: number | undefined
  let timer: ReturnType<typeof setInterval> | undefined

  const passed = () => before + (since === undefined ? 0 : performance.now() - since)
  const show = () => (seconds.value = Math.floor(passed() / 1000))
  function stop() {
    clearInterval(timer)
    before = passed()
    since = undefined
    show()
  }
  function start() {
    if (since !== undefined) return
    since = performance.now()
    timer = setInterval(show, 1000)
  }
  onScopeDispose(() => clearInterval(timer))
  return { seconds, start, stop }
}
