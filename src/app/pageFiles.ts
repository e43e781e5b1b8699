import { watch, type Component } from 'vue'
import { whenIdle } from '@/core/timing'
import { pageSystem, type PageRoute } from '@/kit/nav'
import HomePage from '@/pages/index/index.vue'
import { homeReplies } from '@/pages/index/parts/firstReplies'

const loadTable = () => import('./pageTable')

export async function loadPage(route: PageRoute): Promise<Component> {
  // Most visits begin here: it comes with the app and not after it.
  if (route.path === 'pages/index/index') {
    await homeReplies()
    return HomePage
  }
  const { loadPageFile } = await loadTable()
  return loadPageFile(route.path)
}

// A page that needs what did not come tries again.
const ignore = () => {}

/** The way to every other page, so that a tap waits for nothing but its page. */
export const preloadPageTable = () => loadTable().catch(ignore)

/** Kept, as the browser forgets a picture that nothing holds. */
const tabPictures: HTMLImageElement[] = []
/** Each tab's other picture, which a slow or broken line would leave out of the bar at the first tap. */
function preloadTabPictures() {
  for (const { tab } of pageSystem.options().tabs)
    for (const src of [tab?.icon, tab?.selectedIcon]) if (src) tabPictures.push(Object.assign(new Image(), { src }))
}

/** A page has come, with its pictures, and the person looks at it. */
const SETTLED_AFTER = 2000

/** From now on the pages where most people go next are fetched once a page has settled, so that they open at once. */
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
