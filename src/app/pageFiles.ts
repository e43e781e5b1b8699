import { watch, type Component } from 'vue'
import { whenIdle } from '@/core/timing'
import { pageSystem, type PageRoute } from '@/kit/nav'
import HomePage from '@/pages/index/index.vue'
import { waitForHomeContent } from '@/pages/index/parts/homePrefetch'

const loadTable = () => import('./pageTable')

export async function loadPage(route: PageRoute): Promise<Component> {
  // Most visits begin on the home tab, so it is part of the app's main bundle.
  if (route.path === 'pages/index/index') {
    await waitForHomeContent()
    return HomePage
  }
  const { loadPageFile } = await loadTable()
  return loadPageFile(route.path)
}

// A page requests missing files again when it opens.
const ignore = () => {}

/** Loads the table of all other pages early, so that a tap only has to wait for the page itself. */
export const preloadPageTable = () => loadTable().catch(ignore)

/** Keeps references, because the browser drops pictures that nothing refers to. */
const tabPictures: HTMLImageElement[] = []
/** Loads both icons of each tab: on a slow or broken connection, the first tap would otherwise leave a gap in the tab bar. */
function preloadTabPictures() {
  for (const { tab } of pageSystem.options().tabs)
    for (const src of [tab?.icon, tab?.selectedIcon]) if (src) tabPictures.push(Object.assign(new Image(), { src }))
}

/** By now a page and its pictures have loaded, and the user is looking at it. */
const SETTLED_AFTER = 2000

/** From now on, fetches the pages that users often open next whenever a page has settled, so that they open at once. */
export function preloadPages() {
  setTimeout(() => whenIdle(preloadTabPictures), SETTLED_AFTER)
  watch(
    () => pageSystem.stack.value.at(-1)?.route.path ?? '',
    (path, _, onCleanup) => {
      const preload = () => loadTable().then(({ preloadNextPages }) => preloadNextPages(path), ignore)
      const timer = setTimeout(() => whenIdle(preload), SETTLED_AFTER)
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
}
