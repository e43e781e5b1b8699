/**
 * npx tsx scripts/pictures/filmLive.ts [clip…]: films the short videos' scenes. Each frame is drawn before Chromium
 * records them, for as long as the film lasts.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { Resvg } from '@resvg/resvg-js'
import { clipFiles, shortVideoClips } from '../../platform/domains/live/records/clips'
import { launchBrowser } from '../../test/e2e/browser'
import { drawScene } from './live'

const FRAMES_A_SECOND = 20
const SECONDS = 5

function drawFrame({ width, height, markup }: ReturnType<typeof drawScene>): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="${width}" height="${height}">${markup}</svg>`
  return `data:image/png;base64,${new Resvg(svg, { font: { loadSystemFonts: false } }).render().asPng().toString('base64')}`
}

/** Runs in the browser. */
async function film({ frames, rate }: { frames: string[]; rate: number }): Promise<string> {
  const pictures = await Promise.all(frames.map(async (address) => createImageBitmap(await (await fetch(address)).blob())))
  const canvas = Object.assign(document.createElement('canvas'), { width: pictures[0]!.width, height: pictures[0]!.height })
  const pencil = canvas.getContext('2d')!
  const recorder = new MediaRecorder(canvas.captureStream(rate), { mimeType: 'video/mp4;codecs=avc1.42E01E', videoBitsPerSecond: 500_000 })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const stopped = new Promise((resolve) => (recorder.onstop = resolve))
  pencil.drawImage(pictures[0]!, 0, 0)
  const started = performance.now()
  recorder.start()
  await new Promise<void>((resolve) => {
    const frame = () => {
      const at = Math.floor(((performance.now() - started) / 1000) * rate)
      if (at >= pictures.length) return resolve()
      pencil.drawImage(pictures[at]!, 0, 0)
      requestAnimationFrame(frame)
    }
    frame()
  })
  recorder.stop()
  await stopped
  const bytes = new Uint8Array(await new Blob(pieces).arrayBuffer())
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}

const wanted = process.argv.slice(2)
const browser = await launchBrowser()
const page = await browser.newPage()
// What tsx puts around named functions, it does not bring into the browser.
await page.evaluate('globalThis.__name = (value) => value')
for (const clip of shortVideoClips.filter((name) => !wanted.length || wanted.includes(name))) {
  const count = FRAMES_A_SECOND * SECONDS
  const frames = Array.from({ length: count }, (_, at) => drawFrame(drawScene(clip, at / count)))
  const video = Buffer.from(await page.evaluate(film, { frames, rate: FRAMES_A_SECOND }), 'base64')
  const file = join(import.meta.dirname, '../../public', clipFiles(clip).videoUrl)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, video)
  console.log(`${clip}: ${Math.round(video.length / 1000)} kB`)
}
await browser.close()
