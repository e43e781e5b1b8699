import type { Component } from 'vue'
import type { PageRoute } from '@/kit/nav'
import HomePage from '@/pages/index/index.vue'
import { homeReplies } from '@/pages/index/parts/firstReplies'

type Loader = () => Promise<{ default: Component }>

/** Every page file, by its place below src/. The `parts` of an area are no pages. */
const files = import.meta.glob(['../pages/**/*.vue', '../pagesA/**/*.vue', '!../**/parts/**', '!../pages/index/index.vue']) as Record<
  string,
  Loader
>

export async function loadPage(route: PageRoute): Promise<Component> {
  // Most visits begin here: it comes with the app and not after it.
  if (route.path === 'pages/index/index') {
    await homeReplies()
    return HomePage
  }
  const load = files[`../${route.path}.vue`] ?? (() => import('./NotBuilt.vue'))
  return (await load()).default
}

/** Where most people go next. */
const nextPages = ['pages/commodity', 'pages/searchPage', 'pages/productList', 'pages/mine', 'pagesA/orderCheck']

/** Fetches them while nothing else is going on, so that they open at once. */
export function preloadPages() {
  for (const name of nextPages) files[`../${name}/index.vue`]?.().catch(() => {}) // The page itself tries again.
}
