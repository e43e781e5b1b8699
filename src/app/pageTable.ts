/** Every page but the home tab. The build notes beside each one the files that it needs, so the table has a file of its own. */
import type { Component } from 'vue'

type Loader = () => Promise<{ default: Component }>

/** By place below src/. The `parts` of an area are no pages. */
const files = import.meta.glob(['../pages/**/*.vue', '../pagesA/**/*.vue', '!../**/parts/**', '!../pages/index/index.vue']) as Record<
  string,
  Loader
>

export async function loadPageFile(path: string): Promise<Component> {
  return (await files[`../${path}.vue`]!()).default
}

/** Where most people go next. */
const nextPages = ['pages/commodity', 'pages/searchPage', 'pages/productList', 'pages/mine', 'pagesA/orderCheck']

/** Fetches them while nothing else is going on, so that they open at once. */
export function preloadNextPages() {
  for (const name of nextPages) files[`../${name}/index.vue`]?.().catch(() => {}) // The page itself tries again.
}
