import { Resvg } from '@resvg/resvg-js'
import { launchBrowser } from '../../test/e2e/browser'
import type { Picture } from './draw'

function drawFrame({ width, height, markup }: Picture): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="${width}" height="${height}">${markup}</svg>`
  return `data:image/png;base64,${new Resvg(svg, { font: { loadSystemFonts: false } }).render().asPng().toString('base64')}`
}

interface Film {
  frames: string[]
  /** Frames per second. */
  rate: number
  bitsPerSecond: number
}

/** Runs in the browser. */
async function recordVideo({ frames, rate, bitsPerSecond }: Film): Promise<string> {
  const pictures = await Promise.all(frames.map(async (address) => createImageBitmap(await (await fetch(address)).blob())))
  const canvas = Object.assign(document.createElement('canvas'), { width: pictures[0]!.width, height: pictures[0]!.height })
  const context = canvas.getContext('2d')!
  const recorder = new MediaRecorder(canvas.captureStream(rate), {
    mimeType: 'video/mp4;codecs=avc1.42E01F',
    videoBitsPerSecond: bitsPerSecond,
  })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const stopped = new Promise((resolve) => (recorder.onstop = resolve))
  context.drawImage(pictures[0]!, 0, 0)
  const started = performance.now()
  recorder.start()
  await new Promise<void>((resolve) => {
    const frame = () => {
      const at = Math.floor(((performance.now() - started) / 1000) * rate)
      if (at >= pictures.length) return resolve()
      context.drawImage(pictures[at]!, 0, 0)
      requestAnimationFrame(frame)
    }
    frame()
  })
  recorder.stop()
  await stopped
  const bytes = new Uint8Array(await new Blob(pieces).arrayBuffer())
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}

/** Records pictures as a video in Chromium. The frames are drawn beforehand; recording takes as long as the video lasts. */
export async function openVideoRecorder() {
  const browser = await launchBrowser()
  const page = await browser.newPage()
  // tsx wraps named functions in `__name`, which doesn't exist in the browser.
  await page.evaluate('globalThis.__name = (value) => value')
  return {
    record: async (pictures: Picture[], rate: number, bitsPerSecond: number) =>
      Buffer.from(await page.evaluate(recordVideo, { frames: pictures.map(drawFrame), rate, bitsPerSecond }), 'base64'),
    close: () => browser.close(),
  }
}
