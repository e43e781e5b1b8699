import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { startPages } from '@/kit/nav'
import App from './App.vue'
import { launchApp } from './launch'
import { loadPage } from './pageFiles'
import { findRoute, routes } from './routes'

/** The whole app at the browser's present address, ready to be mounted. */
export function createOrvane() {
  const app = createApp(App)
  app.use(createPinia())
  launchApp()
  startPages({
    findRoute,
    loadPage,
    entryUrl: '/pages/index/index',
    tabs: routes.filter((route) => route.tab).sort((a, b) => a.tab!.index - b.tab!.index),
  })
  return app
}
