import { shallowReactive } from 'vue'

/** A popup that is asked like a function: closing it answers with undefined. It keeps its content while it slides away. */
export function useQuestion<Content, Answer = void>() {
  const state = shallowReactive({ isOpen: false, content: undefined as Content | undefined })
  let settle: (answer?: Answer) => void = () => {}

  function answer(value?: Answer) {
    state.isOpen = false
    settle(value)
  }
  function ask(content: Content) {
    settle()
    Object.assign(state, { isOpen: true, content })
    return new Promise<Answer | undefined>((resolve) => (settle = resolve))
  }
  return Object.assign(state, { ask, answer })
}
