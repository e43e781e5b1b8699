import { onScopeDispose } from 'vue'
import { onPageReturn, usePage } from '@/kit/page'

/** Looks again whenever the person comes back to the page: from another one, or to a phone that has slept. */
export function lookAgainOnReturn(look: () => unknown) {
  onPageReturn(() => void look())

  const { isTop } = usePage()
  const lookIfSeen = () => void (document.visibilityState === 'visible' && isTop.value && look())
  document.addEventListener('visibilitychange', lookIfSeen)
  onScopeDispose(() => document.removeEventListener('visibilitychange', lookIfSeen))
}
