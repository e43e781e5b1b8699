import { onScopeDispose, shallowRef } from 'vue'

/** A gift animation to play. The `id` is different for each gift sent. */
export interface GiftAnimation {
  id: number
  svgaUrl: string
}

/** An animation that hasn't reported its end after this long is skipped. */
const MAX_ANIMATION_MS = 20_000

/** Plays gift animations one after another. The player calls `end` when one has ended or could not be shown. */
export function useGiftQueue(isShown: () => boolean) {
  const playing = shallowRef<GiftAnimation>()
  let waiting: GiftAnimation[] = []
  let lastId = 0
  let timeout: ReturnType<typeof setTimeout> | undefined

  function playNext() {
    clearTimeout(timeout)
    // Gifts that arrived while the room was covered are not shown later.
    if (!isShown()) waiting = []
    const next = waiting.shift()
    playing.value = next
    if (next) timeout = setTimeout(() => end(next), MAX_ANIMATION_MS)
  }
  function add(svgaUrl: string) {
    waiting.push({ id: ++lastId, svgaUrl })
    if (!playing.value) playNext()
  }
  /** Ignores a late report about an earlier animation. */
  function end({ id }: GiftAnimation) {
    if (playing.value?.id === id) playNext()
  }
  function clear() {
    waiting = []
    playNext()
  }
  onScopeDispose(() => clearTimeout(timeout))

  return {
    playing,
    add,
    end,
    clear,
    /** The next animation, for preloading. */
    next: () => waiting[0],
  }
}

export type GiftQueue = ReturnType<typeof useGiftQueue>
