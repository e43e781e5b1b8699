import { ref, watch, type Ref } from 'vue'
import { nav } from '@/kit/nav'
import { onBackPress } from '@/kit/page'
import { closeOnBack } from './closeOnBack'

/**
 * Whether a person who presses back is asked first: `const isLeaving = useLeaveQuestion()`, bound to `show` of the
 * dialog. Pressed again, back answers the question and leaves.
 */
export function useLeaveQuestion(hasSomethingToLose = () => true): Ref<boolean> {
  const isAsking = ref(false)
  onBackPress(() => hasSomethingToLose() && (isAsking.value = true))
  /** This comes after the dialog's own hold on the key, and so before it when the key is pressed. */
  const leavesOnBack = ref(false)
  watch(isAsking, (isAsked) => (leavesOnBack.value = isAsked), { flush: 'post' })
  closeOnBack(
    () => leavesOnBack.value,
    () => nav.back(),
  )
  return isAsking
}
