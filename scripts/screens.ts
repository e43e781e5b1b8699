/** npm run screens: redraws docs/screens.jpg, the picture in README.md: pages of the app side by side. */
import path from 'node:path'
import { createServer } from 'vite'
import { daytimeZone } from '../test/daytime'
import { freePort, launchBrowser, openContext, watchTraffic } from '../test/e2e/browser'
import { root } from './areas'

const pages = [
  '/pages/index/index',
  '/pagesA/live/liveDetailPage/index?ids=17',
  '/pagesA/takeout/store/index?shopId=2',
  '/pagesA/house/categoryPage/rent/detail?id=32',
  '/pagesA/takeoutSeller/index',
]
const file = 'docs/screens.jpg'
const size = { width: 390, height: 844 }
const gap = 24

process.env.TZ = daytimeZone()
const port = await freePort()
const server = await createServer({
  root,
  logLevel: 'error',
  cacheDir: '.cache/look',
  server: { port, strictPort: true, host: '127.0.0.1', hmr: false, watch: null },
})
await server.listen()
const browser = await launchBrowser()
try {
  const phone = await openContext(browser, `http://127.0.0.1:${port}`, { as: 'seller', size })
  const images: string[] = []
  for (const route of pages) {
    const page = await phone.newPage()
    const waitUntilIdle = watchTraffic(page)
    await page.goto(route)
    await waitUntilIdle()
    // A live stream is silent, and says so, until the first tap. Its viewers begin to chat after some seconds.
    if (route.includes('/live/liveDetailPage/')) {
      await page.touchscreen.tap(size.width / 2, size.height / 4)
      await page.waitForTimeout(12_000)
    }
    images.push(`<img src="data:image/png;base64,${(await page.screenshot()).toString('base64')}" width="${size.width}">`)
    await page.close()
  }
  const strip = await browser.newPage({ viewport: { width: pages.length * (size.width + gap) + gap, height: size.height + 2 * gap } })
  await strip.setContent(`
    <style>
      body { display: flex; gap: ${gap}px; margin: 0; padding: ${gap}px; background: #dfe3ea }
      img { border-radius: 28px }
    </style>
    ${images.join('')}`)
  await strip.screenshot({ path: path.join(root, file), quality: 80 })
  console.log(file)
} finally {
  await browser.close()
  await server.close()
}
