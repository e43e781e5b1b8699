import { ref, shallowRef } from 'vue'

/** A popup that is asked like a function: closing it answers with undefined. It keeps its content while it slides away. */
export function useQuestion<Content, Answer = void>() {
  const isOpen = ref(false)
  const content = shallowRef<Content>()
  let settle: (answer?: Answer) => void = () => {}

  function answer(value?: Answer) {
    isOpen.value = false
    settle(value)
  }
  function ask(asked: Content) {
    settle()
    content.value = asked
    isOpen.value = true
    return new Promise<Answer | undefined>((resolve) => (settle = resolve))
  }
  return { isOpen, content, ask, answer }
}
