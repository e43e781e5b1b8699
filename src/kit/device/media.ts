import { systemInfo } from './system'

const BIG_PHOTO_BYTES = 1_500_000
/** By them all, not by its height, so that the words of a long screenshot can still be read. */
const MOST_PIXELS = 5_000_000

const isIphone = () => systemInfo().platform === 'ios'

const draw = (picture: CanvasImageSource, width: number, height: number) => {
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width)
  canvas.height = Math.round(height)
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas
}

export const isBigPhoto = ({ type, size }: Pick<File, 'type' | 'size'>) => type === 'image/jpeg' && size >= BIG_PHOTO_BYTES

/** Whether the browser can open a picture: some files only bear the name of one. */
export function isReadableImage(url: string): Promise<boolean> {
  const picture = new Image()
  picture.src = url
  // The browser gives up on unpacking a giant one, and still shows it.
  return picture.decode().then(
    () => true,
    () => picture.naturalWidth > 0,
  )
}

/** Makes a big photo smaller. Other kinds of pictures, and photos that cannot be read, stay as they are. */
export async function compressImage(file: File): Promise<File> {
  if (!isBigPhoto(file)) return file
  try {
    const photo = await createImageBitmap(file)
    const scale = Math.min(1, Math.sqrt(MOST_PIXELS / (photo.width * photo.height)))
    const canvas = draw(photo, photo.width * scale, photo.height * scale)
    photo.close()
    const smaller = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.85))
    if (!smaller || smaller.size >= file.size) return file
    return new File([smaller], file.name, { type: smaller.type, lastModified: file.lastModified })
  } catch {
    return file
  }
}

/** Waits for an event of a video, for at most some seconds. */
const waitFor = (video: HTMLVideoElement, event: string) =>
  new Promise<void>((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('timeout')), 8000)
    const settle = (action: () => void) => () => {
      clearTimeout(timer)
      action()
    }
    video.addEventListener(event, settle(resolve), { once: true })
    video.addEventListener(
      'error',
      settle(() => reject(new Error('The video cannot be read'))),
      { once: true },
    )
  })

async function withVideo<Result>(url: string, event: string, read: (video: HTMLVideoElement) => Result | Promise<Result>) {
  const video = document.createElement('video')
  video.muted = true
  video.playsInline = true
  // Asked for more, an iPhone loads no picture until the video plays. Like this a seek brings one; in Chrome at times a black one.
  video.preload = isIphone() ? 'metadata' : 'auto'
  // Without it a canvas with a frame from another server cannot be read back.
  if (/^https?:/.test(url)) video.crossOrigin = 'anonymous'
  try {
    const ready = waitFor(video, event)
    video.src = url
    await ready
    return await read(video)
  } finally {
    video.removeAttribute('src')
    video.load()
  }
}

/** Length in seconds and size in pixels; zeros when the browser cannot read the video. */
export const readVideo = (url: string) =>
  withVideo(url, 'loadedmetadata', ({ duration, videoWidth, videoHeight }) => ({
    // A recording straight from a browser does not know its own length.
    duration: Number.isFinite(duration) ? duration : 0,
    width: videoWidth,
    height: videoHeight,
  })).catch(() => ({ duration: 0, width: 0, height: 0 }))

/** An early frame of a video as a data URL. Rejects when the video cannot be read. */
export const videoPoster = (url: string): Promise<string> =>
  withVideo(url, isIphone() ? 'loadedmetadata' : 'loadeddata', async (video) => {
    const sought = waitFor(video, 'seeked')
    // The very first frame is often black.
    video.currentTime = Math.min(0.5, (video.duration || 0) / 2)
    await sought
    // Safari tells of a frame a little before it can be drawn.
    if (isIphone()) await new Promise((resolve) => setTimeout(resolve, 300))
    const scale = Math.min(1, 1080 / Math.max(video.videoWidth, video.videoHeight))
    return draw(video, video.videoWidth * scale, video.videoHeight * scale).toDataURL('image/jpeg', 0.85)
  })
