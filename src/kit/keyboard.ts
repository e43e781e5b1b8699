import { onScopeDispose, ref, type Ref } from 'vue'

/**
 * Whether a key press only serves the input method, such as the Enter that accepts a word. `isComposing` can't tell: Safari ends
 * the composition first, and on Android the "send" key comes during one.
 */
export const isInputMethodKey = ({ keyCode }: KeyboardEvent) => keyCode === 229

/**
 * When a tap or Enter uses the text of a field, a word that an input method is still composing is accepted first. Most buttons do
 * so by taking the focus. Where the focus stays in the field, the word would be missing, or reappear with the next key after the
 * field was cleared.
 */
export function autoCommitComposition() {
  let field: HTMLElement | undefined
  function commit() {
    const open = field
    if (!open || open !== document.activeElement) return
    open.blur()
    open.focus({ preventScroll: true })
  }
  window.addEventListener('compositionstart', ({ target }) => (field = target as HTMLElement), true)
  window.addEventListener('compositionend', () => (field = undefined), true)
  window.addEventListener('click', ({ target }) => target !== field && commit(), true)
  window.addEventListener(
    'keydown',
    (event) => {
      // In a longer text, Enter starts a new line.
      const sends = field instanceof HTMLInputElement || field?.enterKeyHint
      if (event.key === 'Enter' && sends && !isInputMethodKey(event)) commit()
    },
    true,
  )
}

/**
 * Returns how many px of the page the keyboard covers while a field in `container` is in use. Always 0 on phones that shrink the page
 * instead.
 */
export function useKeyboardHeight(container: Readonly<Ref<HTMLElement | null>>) {
  const height = ref(0)
  const viewport = window.visualViewport
  function measure() {
    if (!viewport || viewport.scale !== 1) return // Smaller because of zooming, not because of a keyboard.
    const isUsed = container.value?.contains(document.activeElement)
    height.value = isUsed ? Math.max(0, Math.round(window.innerHeight - viewport.height)) : 0
    // iPhones push the whole page up, including its header, and some do so only after this event. Fields outside `container` need
    // that.
    if (height.value) window.scrollTo(0, 0)
  }
  const ending = new AbortController()
  for (const event of ['resize', 'scroll']) viewport?.addEventListener(event, measure, { signal: ending.signal })
  onScopeDispose(() => ending.abort())
  return height
}
