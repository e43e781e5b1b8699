import { ref, type Ref } from 'vue'

/** How far (px) below the pane's top a block counts as reached. */
const NEAR = 12

/**
 * A menu beside a pane that scrolls: it follows the pane's blocks, the elements with `data-block`, and leads to them.
 * The pane takes the listeners by `v-on`. Blocks are measured when they are needed, as they may change at any time.
 */
export function useBlocks(pane: Readonly<Ref<HTMLElement | null>>) {
  const chosen = ref(0)
  /** A tap leads to a block. It stays chosen, even where the pane ends before it, until a finger moves the pane. */
  let isLed = false

  const measure = () => {
    const top = pane.value?.getBoundingClientRect().top ?? 0
    return [...(pane.value?.querySelectorAll('[data-block]') ?? [])].map((block) => block.getBoundingClientRect().top - top)
  }

  function follow() {
    if (isLed || !pane.value) return
    const { scrollTop, clientHeight, scrollHeight } = pane.value
    // The last blocks may be too short to come up to the top.
    const isAtEnd = scrollTop > 0 && scrollTop + clientHeight > scrollHeight - 2
    const reached = measure().findLastIndex((distance) => isAtEnd || distance < NEAR)
    if (reached >= 0) chosen.value = reached
  }

  function show(index: number) {
    const distance = measure()[index]
    if (distance === undefined) return
    isLed = true
    chosen.value = index
    pane.value!.scrollBy({ top: distance, behavior: 'smooth' })
  }

  const release = () => {
    isLed = false
  }
  return { chosen, show, listeners: { scroll: follow, pointerdown: release, wheelPassive: release } }
}
