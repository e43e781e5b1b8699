import { shallowReactive } from 'vue'

/**
 * Controls a popup like an async function: `open` resolves with the value passed to `close`, or with undefined if the popup is
 * closed without one. The content stays, so that the popup is not empty while it slides out.
 */
export function useAsyncPopup<Content, Result = void>() {
  const state = shallowReactive({ isOpen: false, content: undefined as Content | undefined })
  let resolveResult: (answer?: Result) => void = () => {}

  function close(value?: Result) {
    state.isOpen = false
    resolveResult(value)
  }
  function open(content: Content) {
    resolveResult()
    Object.assign(state, { isOpen: true, content })
    return new Promise<Result | undefined>((resolve) => (resolveResult = resolve))
  }
  return Object.assign(state, { open, close })
}
