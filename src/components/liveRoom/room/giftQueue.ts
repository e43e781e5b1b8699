import { onScopeDispose, shallowRef } from 'vue'

/** The animation of one gift on its way over the screen. */
export interface ShownGift {
  id: number
  svgaUrl: string
}

/** An animation that has told nothing for so long is given up. */
const LONGEST = 20_000

/** One animation after the other. The player tells of each that it has ended, or could not be shown: both lead to the next. */
export function useGiftQueue(isShown: () => boolean) {
  const playing = shallowRef<ShownGift>()
  let waiting: ShownGift[] = []
  let lastId = 0
  let giveUp: ReturnType<typeof setTimeout> | undefined

  function playNext() {
    clearTimeout(giveUp)
    // Nobody wants to see afterwards what came while the room was covered.
    if (!isShown()) waiting = []
    const next = waiting.shift()
    playing.value = next
    if (next) giveUp = setTimeout(() => end(next), LONGEST)
  }
  function add(svgaUrl: string) {
    waiting.push({ id: ++lastId, svgaUrl })
    if (!playing.value) playNext()
  }
  /** A late word about an earlier one changes nothing. */
  function end({ id }: ShownGift) {
    if (playing.value?.id === id) playNext()
  }
  function clear() {
    waiting = []
    playNext()
  }
  onScopeDispose(() => clearTimeout(giveUp))

  return {
    playing,
    add,
    end,
    clear,
    /** What can be loaded meanwhile. */
    next: () => waiting[0],
  }
}

export type GiftQueue = ReturnType<typeof useGiftQueue>
