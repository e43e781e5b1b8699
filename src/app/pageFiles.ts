import type { Component } from 'vue'
import type { PageRoute } from '@/kit/nav'

type Loader = () => Promise<{ default: Component }>

/** Every page file, by its place below src/. The `parts` of an area are no pages. */
const files = import.meta.glob(['../pages/**/*.vue', '../pagesA/**/*.vue', '!../**/parts/**']) as Record<string, Loader>

export async function loadPage(route: PageRoute): Promise<Component> {
  const load = files[`../${route.path}.vue`] ?? (() => import('./NotBuilt.vue'))
  return (await load()).default
}
