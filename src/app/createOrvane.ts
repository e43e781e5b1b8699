import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { reportUncaughtError } from '@/kit/attempt'
import { startPages } from '@/kit/nav'
import App from './App.vue'
import { launchApp } from './launch'
import { loadPage } from './pageFiles'
import PagePlaceholder from './PagePlaceholder.vue'
import { findRoute, tabRoutes } from './routes'

/** Creates the app for the browser's current address, ready to be mounted. */
export function createOrvane() {
  const app = createApp(App)
  app.use(createPinia())
  // By default, Vue lets an error in one component stop the update of all others in development, and only logs it in a build.
  app.config.errorHandler = reportUncaughtError
  launchApp()
  startPages({
    findRoute,
    loadPage,
    placeholder: PagePlaceholder,
    entryUrl: '/pages/index/index',
    tabs: tabRoutes,
  })
  return app
}
