import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { reportFault } from '@/kit/attempt'
import { startPages } from '@/kit/nav'
import App from './App.vue'
import { launchApp } from './launch'
import { loadPage } from './pageFiles'
import PageOutline from './PageOutline.vue'
import { findRoute, tabRoutes } from './routes'

/** The whole app at the browser's present address, ready to be mounted. */
export function createOrvane() {
  const app = createApp(App)
  app.use(createPinia())
  // Else a fault in one component would end the update of all while developing, and be hidden in a build.
  app.config.errorHandler = reportFault
  launchApp()
  startPages({
    findRoute,
    loadPage,
    outline: PageOutline,
    entryUrl: '/pages/index/index',
    tabs: tabRoutes,
  })
  return app
}
