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
    /** The page lays a bar of its own over the app's. */
    hasOwnBar?: boolean
  }
  onReachBottomDistance?: number
  animation?: { type: 'slide-in-right'; duration: number }
  /** A native shell lays the page out with its own renderer. */
  nativeRendered?: boolean
  nativeTitleView?: boolean
}

export type PageQuery = Record<string, string>

/** What opens a page. `open` is a typed address or a reload, `forward` the browser's own key. */
export type NavigationKind = 'push' | 'redirect' | 'relaunch' | 'switchTab' | 'back' | 'forward' | 'open'

export interface NavigationTarget {
  kind: NavigationKind
  /** With its leading slash and its query. */
  url: string
  /** `url` before its query. */
  path: string
}

/** Lets a navigation pass (true), or names the address to open in its place. */
export type NavigationGuard = (target: NavigationTarget) => true | string

export interface PageHooks {
  show: () => void
  hide: () => void
  /** Returns true to stay on the page. */
  backPress: () => boolean | void
  reachBottom: () => void
  scroll: (scrollTop: number) => void
  /** Asks again for what could not be loaded. Without a tap only what a lost line has kept away. */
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
  /** A record handed over by the page that opened this one; gone after a reload. */
  handed: unknown
  /** It is there at once, without sliding in. */
  isStill: boolean
  /** Of a page that another one has asked for something: hands the answer over. */
  reply: Reply | undefined
  /** What this page had asked for before it was built anew, and from which page it came. */
  lateAnswer?: { path: string; value: unknown }
  /** Whether its `show` hooks have run since it came to the top. */
  isShown: Ref<boolean>
  hooks: HookRegister
  scroller: ShallowRef<HTMLElement | null>
}

export interface PageSystemOptions {
  findRoute: (url: string) => PageRoute | undefined
  /** The page's component, loaded on demand. */
  loadPage: (route: PageRoute) => Promise<Component>
  /** Stands in for a page that is still loading; tab pages do without. */
  outline?: Component
  /** Opened for an unknown address, and below a page that has nothing to go back to. */
  entryUrl: string
  /** The five tabs, in bar order. */
  tabs: PageRoute[]
}
