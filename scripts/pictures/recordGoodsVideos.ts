/**
 * npx tsx scripts/pictures/recordGoodsVideos.ts: records the videos of some demo goods in Chromium. Recording takes as long as
 * the videos last.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { demoPictures, demoVideos, type GoodsCategory } from '../../platform/demoPictures'
import { launchBrowser } from '../../test/e2e/browser'

const publicFile = (address: string) => join(import.meta.dirname, '../../public', address)
/**
 * The page isn't navigated to any address, so the pictures travel inside the argument instead of
 * being fetched.
 */
const toDataUrl = (address: string) => `data:image/png;base64,${readFileSync(publicFile(address), 'base64')}`

/** Runs in the browser. Zooms into the first picture, then out of the second one. */
async function recordVideo(addresses: string[]): Promise<string> {
  // The function is sent to the page as source text. It can use its argument and browser globals,
  // but no constant or import of this module.
  const SIDE = 540
  const SECONDS = 5
  const canvas = Object.assign(document.createElement('canvas'), { width: SIDE, height: SIDE })
  const context = canvas.getContext('2d')!
  const [near, far] = await Promise.all(
    addresses.map(async (src) => {
      const picture = Object.assign(new Image(), { src })
      await picture.decode()
      return picture
    }),
  )
  // Keeps the picture centred: a zoom of 1.5 gives a side of 810 and an offset of -135, so the
  // edges fall outside the canvas.
  const draw = (picture: HTMLImageElement, zoom: number, alpha: number) => {
    const side = SIDE * zoom
    context.globalAlpha = alpha
    context.drawImage(picture, (SIDE - side) / 2, (SIDE - side) / 2, side, side)
  }
  const recorder = new MediaRecorder(canvas.captureStream(25), { mimeType: 'video/mp4;codecs=avc1.42E01E', videoBitsPerSecond: 500_000 })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  // The recorder delivers its last data before the stop event, so `pieces` is complete only once
  // this promise resolves.
  const stopped = new Promise((resolve) => (recorder.onstop = resolve))
  const started = performance.now()
  recorder.start()
  await new Promise<void>((resolve) => {
    const frame = () => {
      const time = (performance.now() - started) / 1000 / SECONDS
      draw(near!, 1 + time * 0.5, 1)
      // The second picture fades in between 0.45 and 0.55 of the time. Halfway, at 0.5, its alpha
      // is 0.5 and both pictures have zoom 1.25, so the change happens without a jump in size.
      draw(far!, 1.5 - time * 0.5, Math.min(Math.max((time - 0.45) * 10, 0), 1))
      if (time < 1) requestAnimationFrame(frame)
      else resolve()
    }
    frame()
  })
  recorder.stop()
  await stopped
  const bytes = new Uint8Array(await new Blob(pieces).arrayBuffer())
  // The result of `evaluate` has to be serialisable, so the bytes return as base64 and the loop
  // below decodes them.
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}

const browser = await launchBrowser()
const page = await browser.newPage()
// tsx wraps named functions in `__name`, which doesn't exist in the browser.
await page.evaluate('globalThis.__name = (value) => value')
for (const [category, address] of Object.entries(demoVideos) as [GoodsCategory, string][]) {
  const pictures = [demoPictures.goods[category][0]!, demoPictures.goodsViews[category][0]!]
  const video = Buffer.from(await page.evaluate(recordVideo, pictures.map(toDataUrl)), 'base64')
  mkdirSync(dirname(publicFile(address)), { recursive: true })
  writeFileSync(publicFile(address), video)
  console.log(`${address}: ${Math.round(video.length / 1000)} kB`)
}
await browser.close()
