import { ref, type Ref } from 'vue'

/** How far (px) below the pane's top a block counts as reached. */
const REACHED_DISTANCE = 12

/**
 * A menu next to a scrolling pane. It follows the blocks of the pane, which are elements with `data-block`, and scrolls to them.
 * Bind `listeners` to the pane with `v-on`. Blocks are measured on demand, because they may change at any time.
 */
export function useScrollSpy(pane: Readonly<Ref<HTMLElement | null>>) {
  const chosen = ref(0)
  /**
   * True after a tap in the menu. The tapped block then stays selected until the user scrolls, even if the pane ends before
   * reaching it.
   */
  let isPinned = false

  const measure = () => {
    const top = pane.value?.getBoundingClientRect().top ?? 0
    return [...(pane.value?.querySelectorAll('[data-block]') ?? [])].map((block) => block.getBoundingClientRect().top - top)
  }

  function updateChosen() {
    if (isPinned || !pane.value) return
    const { scrollTop, clientHeight, scrollHeight } = pane.value
    // The last blocks may be too short to reach the top.
    const isAtEnd = scrollTop > 0 && scrollTop + clientHeight > scrollHeight - 2
    const reached = measure().findLastIndex((distance) => isAtEnd || distance < REACHED_DISTANCE)
    if (reached >= 0) chosen.value = reached
  }

  function show(index: number) {
    const distance = measure()[index]
    if (distance === undefined) return
    isPinned = true
    chosen.value = index
    pane.value!.scrollBy({ top: distance, behavior: 'smooth' })
  }

  const unpin = () => {
    isPinned = false
  }
  return { chosen, show, listeners: { scroll: updateChosen, pointerdown: unpin, wheelPassive: unpin } }
}
