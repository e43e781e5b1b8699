import { inject, ref, watch, type Ref } from 'vue'
import { nav } from '@/kit/nav'
import { onBackPress, pageKey } from '@/kit/page'
import { closeOnBack } from './closeOnBack'

/** Pages whose form has been taken: nothing is lost there any more. */
const done = new WeakSet<object>()

/** For the end of a form: from then on its page closes without a question. */
export function useDone() {
  const page = inject(pageKey, null)
  return () => void (page && done.add(page))
}

/**
 * Whether a person who presses back is asked first: `const isLeaving = useLeaveQuestion()`, bound to `show` of the
 * dialog. Pressed again, back answers the question and leaves.
 */
export function useLeaveQuestion(hasSomethingToLose = () => true, leave = () => nav.back()): Ref<boolean> {
  const page = inject(pageKey, null)
  const isAsking = ref(false)
  onBackPress(() => !(page && done.has(page)) && hasSomethingToLose() && (isAsking.value = true))
  /** This comes after the dialog's own hold on the key, and so before it when the key is pressed. */
  const leavesOnBack = ref(false)
  watch(isAsking, (isAsked) => (leavesOnBack.value = isAsked), { flush: 'post' })
  closeOnBack(() => leavesOnBack.value, leave)
  return isAsking
}
