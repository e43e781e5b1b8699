import type { Component, Ref, ShallowRef } from 'vue'

export interface PageRoute {
  /** Without a leading slash: "pages/login/index". */
  path: string
  title: string
  tab?: {
    index: number
    text: string
    icon: string
    selectedIcon: string
    /** The page covers the app's tab bar with one of its own. */
    hasOwnBar?: boolean
  }
  onReachBottomDistance?: number
  animation?: { type: 'slide-in-right'; duration: number }
  /** A native shell lays the page out with its own renderer. */
  nativeRendered?: boolean
  nativeTitleView?: boolean
}

export type PageQuery = Record<string, string>

/** What causes a navigation. `open` is a typed address or a reload, `forward` the browser's own key. */
export type NavigationKind = 'push' | 'redirect' | 'relaunch' | 'switchTab' | 'back' | 'forward' | 'open'

export interface NavigationTarget {
  kind: NavigationKind
  /** With the leading slash and the query. */
  url: string
  /** `url` without the query. */
  path: string
}

/** Returns true to allow a navigation, or the address to open instead. */
export type NavigationGuard = (target: NavigationTarget) => true | string

export interface PageHooks {
  show: () => void
  hide: () => void
  /** Returns true to stay on the page. */
  backPress: () => boolean | void
  reachBottom: () => void
  scroll: (scrollTop: number) => void
  /** Loads again what failed. Without a tap, only what failed because of the connection. */
  retry: (isTapped: boolean) => void
}

export type HookRegister = { [Name in keyof PageHooks]: Set<PageHooks[Name]> }

export type Reply = (answer: unknown) => void

/** One page on the stack. */
export interface PageRecord {
  id: number
  url: string
  route: PageRoute
  query: PageQuery
  /** The record passed by the page that opened this one; lost after a reload. */
  payload: unknown
  /** Appears at once, without sliding in. */
  skipsAnimation: boolean
  /** For a page opened with `nav.ask`: passes the answer on. */
  reply: Reply | undefined
  /** The answer to a question that this page asked before it was rebuilt, and the path of the page that was asked. */
  lateAnswer?: { path: string; value: unknown }
  /** Whether its `show` hooks have run since it came to the top. */
  isShown: Ref<boolean>
  hooks: HookRegister
  scroller: ShallowRef<HTMLElement | null>
}

export interface PageSystemOptions {
  findRoute: (url: string) => PageRoute | undefined
  loadPage: (route: PageRoute) => Promise<Component>
  /** Placeholder for a page that is still loading. */
  placeholder?: Component
  /** Opened for an unknown address, and when there is nothing to go back to. */
  entryUrl: string
  /** The five tabs, in the order of the tab bar. */
  tabs: PageRoute[]
}
