import { onScopeDispose, ref } from 'vue'

/**
 * Whether a key only serves the input method, as the Enter that takes a word does. `isComposing` can't tell: Safari ends
 * the word first, and on Android the "send" key comes while one is still open.
 */
export const isForWord = ({ keyCode }: KeyboardEvent) => keyCode === 229

/** How many px of the page the keyboard covers. It stays 0 on phones that make the page smaller instead. */
export function useKeyboardHeight() {
  const height = ref(0)
  const viewport = window.visualViewport
  function measure() {
    if (!viewport || viewport.scale !== 1) return // Two fingers that zoom are no keyboard.
    height.value = Math.max(0, Math.round(window.innerHeight - viewport.height))
    // iPhones push the whole page up, header and all.
    if (height.value) window.scrollTo(0, 0)
  }
  viewport?.addEventListener('resize', measure)
  onScopeDispose(() => viewport?.removeEventListener('resize', measure))
  return height
}
