/** Draws what the viewers see, for each frame of the camera. The size stays the same whatever the settings. */
import type { LivePusherSettings } from '../types'

export const WIDTH = 540
export const HEIGHT = 960

/** The share of the width and height that each quality keeps. */
const qualityScales: Record<string, number> = { FHD: 1, 3: 1, 2: 0.55, 1: 0.3 }

interface Filter {
  /** CSS filter functions. */
  tones: string
  /** A colour laid over the whole picture, and its opacity. */
  veil?: [colour: string, strength: number]
}

const filters: Record<string, Filter> = {
  'bailan.png': { tones: 'brightness(1.08) saturate(0.9)', veil: ['#f4fbff', 0.12] },
  'chaotuo.png': { tones: 'contrast(1.12) saturate(0.72)', veil: ['#5d7f9c', 0.12] },
  'chunzhen.png': { tones: 'brightness(1.1) contrast(0.94)', veil: ['#fff1e6', 0.14] },
  'fennen.png': { tones: 'brightness(1.06) saturate(1.08)', veil: ['#ff9ec0', 0.16] },
  'huaijiu.png': { tones: 'sepia(0.5) contrast(0.95)', veil: ['#c98f4e', 0.1] },
  'landiao.png': { tones: 'saturate(0.9) contrast(1.05)', veil: ['#3f7dff', 0.18] },
  'langman.png': { tones: 'brightness(1.04) saturate(1.12)', veil: ['#c78bff', 0.16] },
  'qingliang.png': { tones: 'brightness(1.05) saturate(1.05)', veil: ['#6fe3e1', 0.16] },
  'rixi.png': { tones: 'saturate(1.15) contrast(1.04)', veil: ['#ff8a3c', 0.18] },
  'weimei.png': { tones: 'brightness(1.05) contrast(0.92) saturate(1.1)', veil: ['#ffd9ec', 0.1] },
  'white.png': { tones: 'brightness(1.18) saturate(0.85)' },
  'xiangfen.png': { tones: 'brightness(1.05)', veil: ['#ffc2a8', 0.18] },
  'yinghong.png': { tones: 'saturate(1.2)', veil: ['#ff4d5e', 0.14] },
  'yuanqi.png': { tones: 'brightness(1.06) saturate(1.35) contrast(1.04)' },
  'yunshang.png': { tones: 'brightness(1.12) contrast(0.88) saturate(0.85)', veil: ['#dbe8ff', 0.14] },
}

type Look = Pick<LivePusherSettings, 'mirrored' | 'quality' | 'beautyStyle' | 'beauty' | 'whiteness' | 'ruddiness' | 'filter'>

const open = (width: number, height: number) => new OffscreenCanvas(width, height).getContext('2d', { alpha: false })!

/** Fills the context with the middle of the picture. */
function cover(context: OffscreenCanvasRenderingContext2D, picture: CanvasImageSource, width: number, height: number) {
  const { width: across, height: down } = context.canvas
  const scale = Math.max(across / width, down / height)
  context.drawImage(picture, (across - width * scale) / 2, (down - height * scale) / 2, width * scale, height * scale)
}

export class FrameRenderer {
  private readonly sharp = open(WIDTH, HEIGHT)
  private readonly small = open(WIDTH / 9, HEIGHT / 9)
  private rough = open(1, 1)
  private waiting?: ImageBitmap

  get canvas() {
    return this.sharp.canvas
  }

  draw(frame: VideoFrame, look: Look) {
    const { sharp } = this
    const { tones = '', veil } = filters[look.filter] ?? {}
    const whiteness = look.whiteness ? `brightness(${1 + look.whiteness * 0.025})` : ''
    const ruddiness = look.ruddiness ? `saturate(${1 + look.ruddiness * 0.035})` : ''
    const picture = this.reduceDetail(frame, qualityScales[look.quality] ?? 1)

    sharp.save()
    if (look.mirrored) sharp.transform(-1, 0, 0, 1, WIDTH, 0)
    sharp.filter = [tones, whiteness, ruddiness].join(' ').trim() || 'none'
    if (picture) sharp.drawImage(picture, 0, 0, WIDTH, HEIGHT)
    else cover(sharp, frame, frame.displayWidth, frame.displayHeight)
    sharp.restore()

    this.smooth(look)
    if (look.ruddiness) this.tint('#ff6b7d', look.ruddiness * 0.018)
    if (veil) this.tint(...veil)
  }

  /** Draws what replaces the camera during a pause. */
  drawWaitingImage() {
    const { sharp, waiting } = this
    sharp.fillStyle = '#1c1c22'
    sharp.fillRect(0, 0, WIDTH, HEIGHT)
    if (waiting) cover(sharp, waiting, waiting.width, waiting.height)
  }

  async setWaitingImage(address: string) {
    const answer = address ? await fetch(address).catch(() => undefined) : undefined
    const picture = answer?.ok ? await createImageBitmap(await answer.blob()).catch(() => undefined) : undefined
    this.waiting?.close()
    this.waiting = picture
  }

  private reduceDetail(frame: VideoFrame, share: number) {
    if (share === 1) return undefined
    const [width, height] = [Math.round(WIDTH * share), Math.round(HEIGHT * share)]
    if (this.rough.canvas.width !== width) this.rough = open(width, height)
    cover(this.rough, frame, frame.displayWidth, frame.displayHeight)
    return this.rough.canvas
  }

  /** Blends a blurred copy into the picture, which lightens small shadows on the skin. */
  private smooth({ beauty, beautyStyle }: Look) {
    if (!beauty) return
    const { sharp, small } = this
    small.drawImage(sharp.canvas, 0, 0, small.canvas.width, small.canvas.height)
    sharp.globalAlpha = (beauty / 9) * (beautyStyle ? 0.28 : 0.5)
    sharp.globalCompositeOperation = 'lighten'
    sharp.drawImage(small.canvas, 0, 0, WIDTH, HEIGHT)
    sharp.globalAlpha = 1
    sharp.globalCompositeOperation = 'source-over'
  }

  private tint(colour: string, strength: number) {
    const { sharp } = this
    sharp.globalAlpha = strength
    sharp.fillStyle = colour
    sharp.fillRect(0, 0, WIDTH, HEIGHT)
    sharp.globalAlpha = 1
  }
}
