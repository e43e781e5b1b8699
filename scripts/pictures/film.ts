/*
 * Turns a series of SVG pictures into an MP4. Node renders each one to a PNG data address, a
 * browser page plays them on a canvas in real time while recording it, and the bytes come back as
 * base64, a form that can cross from the page to Node. Open one studio, record clip after clip,
 * then close it, which ends the browser.
 */
import { Resvg } from '@resvg/resvg-js'
import { launchBrowser } from '../../test/e2e/browser'
import type { Picture } from './draw'

function drawFrame({ width, height, markup }: Picture): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="${width}" height="${height}">${markup}</svg>`
  return `data:image/png;base64,${new Resvg(svg, { font: { loadSystemFonts: false } }).render().asPng().toString('base64')}`
}

interface Film {
  frames: string[]
  /** Frames a second. */
  rate: number
  bitsPerSecond: number
}

/** Runs in the browser. */
async function film({ frames, rate, bitsPerSecond }: Film): Promise<string> {
  const pictures = await Promise.all(frames.map(async (address) => createImageBitmap(await (await fetch(address)).blob())))
  const canvas = Object.assign(document.createElement('canvas'), { width: pictures[0]!.width, height: pictures[0]!.height })
  const pencil = canvas.getContext('2d')!
  const recorder = new MediaRecorder(canvas.captureStream(rate), {
    mimeType: 'video/mp4;codecs=avc1.42E01F',
    videoBitsPerSecond: bitsPerSecond,
  })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const stopped = new Promise((resolve) => (recorder.onstop = resolve))
  // Drawn before the start so that the film does not open on a blank canvas.
  pencil.drawImage(pictures[0]!, 0, 0)
  const started = performance.now()
  recorder.start()
  await new Promise<void>((resolve) => {
    const frame = () => {
      // The clock, not a counter, picks the picture: at 20 a second, 1.27 s gives index 25. A late
      // callback skips pictures instead of lengthening the film.
      const at = Math.floor(((performance.now() - started) / 1000) * rate)
      if (at >= pictures.length) return resolve()
      pencil.drawImage(pictures[at]!, 0, 0)
      requestAnimationFrame(frame)
    }
    frame()
  })
  recorder.stop()
  // The last data arrives before the stop event, so the pieces are complete only after this.
  await stopped
  const bytes = new Uint8Array(await new Blob(pieces).arrayBuffer())
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}

/** A studio that records pictures as a film: each frame is drawn before Chromium records them, for as long as the film lasts. */
export async function openStudio() {
  const browser = await launchBrowser()
  const page = await browser.newPage()
  // What tsx puts around named functions, it does not bring into the browser.
  await page.evaluate('globalThis.__name = (value) => value')
  return {
    // The page receives `film` as source text, so that function can use its argument and browser
    // globals but nothing else from this module.
    record: async (pictures: Picture[], rate: number, bitsPerSecond: number) =>
      Buffer.from(await page.evaluate(film, { frames: pictures.map(drawFrame), rate, bitsPerSecond }), 'base64'),
    close: () => browser.close(),
  }
}
