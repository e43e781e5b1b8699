/** What a page, or any component below it, knows and hears of its place on the stack. */
import { computed, hasInjectionContext, inject, onBeforeUnmount, onMounted, onScopeDispose, type ComputedRef, type InjectionKey } from 'vue'
import { attempt } from './attempt'
import { nav, pageSystem, pathOf } from './nav'
import type { PageHooks, PageQuery, PageRecord, PageRoute } from './pages/types'

export const pageKey: InjectionKey<PageRecord> = Symbol('page')

export interface PageContext<Handed = unknown> {
  query: PageQuery
  route: PageRoute
  /** The record that the opening page handed over; undefined after a reload. */
  handed: Handed | undefined
  /** Gives the page that has opened this one with `nav.ask` its answer, and goes back to it. */
  answer: (value: unknown) => void
  isTop: ComputedRef<boolean>
  scrollTo: (top: number, smooth?: boolean) => void
  /** The element that scrolls the page. */
  scroller: () => HTMLElement | null
}

export function usePage<Handed = unknown>(): PageContext<Handed> {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() works only below a page')
  return {
    query: page.query,
    route: page.route,
    handed: page.handed as Handed | undefined,
    answer: (value) => pageSystem.answer(page, value),
    isTop: computed(() => pageSystem.stack.value.at(-1) === page),
    scrollTo: (top, smooth = false) => page.scroller.value?.scrollTo({ top, behavior: smooth ? 'smooth' : 'auto' }),
    scroller: () => page.scroller.value,
  }
}

/**
 * `nav.ask` for a form that must get the answer even when it was built anew in the meantime, as after a reload. Returns
 * the function that asks.
 */
export function useAsk<Answer>(url: string, take: (answer: Answer) => void) {
  const page = inject(pageKey, null)
  const late = page?.lateAnswer
  if (page && late?.path === pathOf(url)) {
    page.lateAnswer = undefined
    take(late.value as Answer)
  }
  return async () => {
    const answer = await nav.ask<Answer>(url)
    if (answer !== undefined) take(answer)
  }
}

function useHook<Name extends keyof PageHooks>(name: Name, hook: PageHooks[Name]) {
  const hooks = inject(pageKey, null)?.hooks[name] as Set<PageHooks[Name]> | undefined
  hooks?.add(hook)
  onBeforeUnmount(() => hooks?.delete(hook))
}

/**
 * The page is shown: when it opens, and each time it comes to the top again. A component that is added to a page
 * later hears at once that it is shown.
 */
export function onPageShow(hook: PageHooks['show']) {
  const page = inject(pageKey, null)
  useHook('show', hook)
  onMounted(() => page?.isShown.value && attempt(hook))
}
/** Another page covers this one. */
export const onPageHide = (hook: PageHooks['hide']) => useHook('hide', hook)
/** The page is shown again, after others have covered it: what it shows may have changed there. */
export function onPageReturn(hook: PageHooks['show']) {
  let wasCovered = false
  onPageHide(() => (wasCovered = true))
  onPageShow(() => wasCovered && hook())
}
/** The back key; return true to stay. The hook that was added last is asked first. */
export const onBackPress = (hook: PageHooks['backPress']) => useHook('backPress', hook)
export const onReachBottom = (hook: PageHooks['reachBottom']) => useHook('reachBottom', hook)
export const onPageScroll = (hook: PageHooks['scroll']) => useHook('scroll', hook)
/**
 * For whatever a page loads: `again` asks for it anew if it has failed. It is called when the line is back, when the
 * person comes back to the page, and when they tap any "点击重试" on it. Returns what such a button does.
 */
export function useRetry<Result>(again: (isTapped: boolean) => Result): () => Result {
  const page = hasInjectionContext() ? inject(pageKey, null) : null
  page?.hooks.retry.add(again)
  if (page) onScopeDispose(() => page.hooks.retry.delete(again))
  return () => {
    const own = again(true)
    if (page) pageSystem.retry(page, true)
    return own
  }
}

/** Whether another page lies over the one that the calling code belongs to. */
export function useIsCovered(): () => boolean {
  const page = hasInjectionContext() ? inject(pageKey, null) : null
  return () => !!page && pageSystem.stack.value.at(-1) !== page
}

/** The page leaves the stack for good. */
export { onBeforeUnmount as onPageUnload } from 'vue'
