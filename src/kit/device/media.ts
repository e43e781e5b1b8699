import { systemInfo } from './system'

const BIG_PHOTO_BYTES = 1_500_000
/** Limits the number of pixels, not the height, so that the text of a long screenshot stays readable. */
const MAX_PIXELS = 5_000_000

const isIphone = () => systemInfo().platform === 'ios'

const draw = (picture: CanvasImageSource, width: number, height: number) => {
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width)
  canvas.height = Math.round(height)
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas
}

export const isBigPhoto = ({ type, size }: Pick<File, 'type' | 'size'>) => type === 'image/jpeg' && size >= BIG_PHOTO_BYTES

/** Whether the browser can show a picture: some files are pictures only by name. */
export function isReadableImage(url: string): Promise<boolean> {
  const picture = new Image()
  picture.src = url
  // `decode` also fails for a huge picture that the browser can still show.
  return picture.decode().then(
    () => true,
    () => picture.naturalWidth > 0,
  )
}

/** Compresses a big photo. Other types of pictures, and photos that can't be read, stay as they are. */
export async function compressImage(file: File): Promise<File> {
  if (!isBigPhoto(file)) return file
  try {
    const photo = await createImageBitmap(file)
    const scale = Math.min(1, Math.sqrt(MAX_PIXELS / (photo.width * photo.height)))
    const canvas = draw(photo, photo.width * scale, photo.height * scale)
    photo.close()
    const smaller = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.85))
    if (!smaller || smaller.size >= file.size) return file
    return new File([smaller], file.name, { type: smaller.type, lastModified: file.lastModified })
  } catch {
    return file
  }
}

/** Waits for an event of a video, for up to 8 seconds. */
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
  // With "auto", an iPhone loads no frame until the video plays; with "metadata", seeking loads one. In Chrome, "metadata"
  // sometimes gives a black frame.
  video.preload = isIphone() ? 'metadata' : 'auto'
  // Otherwise a canvas with a frame from another server couldn't be read.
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

/** Returns the duration in seconds and the size in pixels; zeros when the browser can't read the video. */
export const readVideo = (url: string) =>
  withVideo(url, 'loadedmetadata', ({ duration, videoWidth, videoHeight }) => ({
    // A recording made in a browser doesn't contain its duration.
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
    // Safari fires `seeked` shortly before the frame can be drawn.
    if (isIphone()) await new Promise((resolve) => setTimeout(resolve, 300))
    const scale = Math.min(1, 1080 / Math.max(video.videoWidth, video.videoHeight))
    return draw(video, video.videoWidth * scale, video.videoHeight * scale).toDataURL('image/jpeg', 0.85)
  })
