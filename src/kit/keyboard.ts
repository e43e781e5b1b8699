import { onScopeDispose, ref, type Ref } from 'vue'

/**
 * Whether a key only serves the input method, as the Enter that takes a word does. `isComposing` can't tell: Safari ends
 * the word first, and on Android the "send" key comes while one is still open.
 */
export const isForWord = ({ keyCode }: KeyboardEvent) => keyCode === 229

/**
 * What is tapped or sent by Enter has the whole text: a word that an input method still composes is taken first. Most
 * buttons take the focus, which does the same. Where it stays in the field, the word would be missing, or come back with
 * the next key once the field has been emptied.
 */
export function takeOpenWords() {
  let field: HTMLElement | undefined
  function take() {
    const open = field
    if (!open || open !== document.activeElement) return
    open.blur()
    open.focus({ preventScroll: true })
  }
  window.addEventListener('compositionstart', ({ target }) => (field = target as HTMLElement), true)
  window.addEventListener('compositionend', () => (field = undefined), true)
  window.addEventListener('click', ({ target }) => target !== field && take(), true)
  window.addEventListener(
    'keydown',
    (event) => {
      // In a longer text it begins a line.
      const sends = field instanceof HTMLInputElement || field?.enterKeyHint
      if (event.key === 'Enter' && sends && !isForWord(event)) take()
    },
    true,
  )
}

/**
 * How many px of the page the keyboard covers while a field in `place` is in use. It stays 0 on phones that make the page
 * smaller instead.
 */
export function useKeyboardHeight(place: Readonly<Ref<HTMLElement | null>>) {
  const height = ref(0)
  const viewport = window.visualViewport
  function measure() {
    if (!viewport || viewport.scale !== 1) return // Two fingers that zoom are no keyboard.
    const isUsed = place.value?.contains(document.activeElement)
    height.value = isUsed ? Math.max(0, Math.round(window.innerHeight - viewport.height)) : 0
    // iPhones push the whole page up, header and all, some only after they have told of the keyboard. Fields elsewhere need that.
    if (height.value) window.scrollTo(0, 0)
  }
  const ending = new AbortController()
  for (const event of ['resize', 'scroll']) viewport?.addEventListener(event, measure, { signal: ending.signal })
  onScopeDispose(() => ending.abort())
  return height
}
