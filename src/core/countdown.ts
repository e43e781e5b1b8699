import { onBeforeUnmount, ref } from 'vue'

/** Counts seconds down to 0. It follows the clock, so the count is right again as soon as a sleeping phone wakes up. */
export function useCountdown() {
  const left = ref(0)
  let end = 0
  let timer: ReturnType<typeof setInterval> | undefined

  const stop = () => clearInterval(timer)
  const update = () => {
    left.value = Math.max(0, Math.ceil((end - Date.now()) / 1000))
    if (!left.value) stop()
  }
  function start(seconds: number) {
    stop()
    end = Date.now() + seconds * 1000
    timer = setInterval(update, 250)
    update()
  }

  onBeforeUnmount(stop)
  return { left, start }
}
