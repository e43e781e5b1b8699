/** What a page, or any component in it, can learn about its place on the stack. */
import { computed, hasInjectionContext, inject, onBeforeUnmount, onMounted, onScopeDispose, type ComputedRef, type InjectionKey } from 'vue'
import { attempt } from './attempt'
import { nav, pageSystem, pathOf } from './nav'
import type { PageHooks, PageQuery, PageRecord, PageRoute } from './pages/types'

export const pageKey: InjectionKey<PageRecord> = Symbol('page')

export interface PageContext<Payload = unknown> {
  query: PageQuery
  route: PageRoute
  /** The record passed by the page that opened this one; undefined after a reload. */
  payload: Payload | undefined
  /** Answers the page that opened this one with `nav.ask`, and goes back to it. */
  answer: (value: unknown) => void
  isTop: ComputedRef<boolean>
  scrollTo: (top: number, smooth?: boolean) => void
  /** The element that scrolls the page. */
  scroller: () => HTMLElement | null
}

export function usePage<Payload = unknown>(): PageContext<Payload> {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() only works inside a page')
  return {
    query: page.query,
    route: page.route,
    payload: page.payload as Payload | undefined,
    answer: (value) => pageSystem.answer(page, value),
    isTop: computed(() => pageSystem.stack.value.at(-1) === page),
    scrollTo: (top, smooth = false) => page.scroller.value?.scrollTo({ top, behavior: smooth ? 'smooth' : 'auto' }),
    scroller: () => page.scroller.value,
  }
}

/**
 * `nav.ask` for a form that must receive the answer even if it was rebuilt in the meantime, as after a reload. Returns the
 * function that asks.
 */
export function useAskPage<Answer>(url: string, onAnswer: (answer: Answer) => void) {
  const page = inject(pageKey, null)
  const lateAnswer = page?.lateAnswer
  if (page && lateAnswer?.path === pathOf(url)) {
    page.lateAnswer = undefined
    onAnswer(lateAnswer.value as Answer)
  }
  return async () => {
    const answer = await nav.ask<Answer>(url)
    if (answer !== undefined) onAnswer(answer)
  }
}

function useHook<Name extends keyof PageHooks>(name: Name, hook: PageHooks[Name]) {
  const hooks = inject(pageKey, null)?.hooks[name] as Set<PageHooks[Name]> | undefined
  hooks?.add(hook)
  onBeforeUnmount(() => hooks?.delete(hook))
}

/**
 * Runs when the page opens, and whenever it comes to the top again. In a component that is added to a shown page later, it runs
 * at once.
 */
export function onPageShow(hook: PageHooks['show']) {
  const page = inject(pageKey, null)
  useHook('show', hook)
  onMounted(() => page?.isShown.value && attempt(hook))
}
/** Runs when another page covers this one. */
export const onPageHide = (hook: PageHooks['hide']) => useHook('hide', hook)
/** Runs when the page is shown again after others have covered it: its data may have changed there. */
export function onPageReturn(hook: PageHooks['show']) {
  let wasCovered = false
  onPageHide(() => (wasCovered = true))
  onPageShow(() => wasCovered && hook())
}
/** Runs on the back key; return true to stay. The hook that was added last runs first. */
export const onBackPress = (hook: PageHooks['backPress']) => useHook('backPress', hook)
export const onReachBottom = (hook: PageHooks['reachBottom']) => useHook('reachBottom', hook)
export const onPageScroll = (hook: PageHooks['scroll']) => useHook('scroll', hook)
/**
 * Registers `reload`, which loads something again if it has failed. It runs when the connection returns, when the user comes back
 * to the page, and when they tap any "点击重试" on it. Returns the action for such a button.
 */
export function useRetry<Result>(reload: (isTapped: boolean) => Result): () => Result {
  const page = hasInjectionContext() ? inject(pageKey, null) : null
  page?.hooks.retry.add(reload)
  if (page) onScopeDispose(() => page.hooks.retry.delete(reload))
  return () => {
    const result = reload(true)
    if (page) pageSystem.retry(page, true)
    return result
  }
}

/** Returns a function that tells whether another page covers the one that the calling code belongs to. */
export function useIsCovered(): () => boolean {
  const page = hasInjectionContext() ? inject(pageKey, null) : null
  return () => !!page && pageSystem.stack.value.at(-1) !== page
}

/** Runs when the page leaves the stack for good. */
export { onBeforeUnmount as onPageUnload } from 'vue'
