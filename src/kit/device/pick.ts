import { confirmDialog, hideLoading, showLoading, toast } from '../feedback'
import { compressImage, isBigPhoto, readVideo } from './media'

export type PickSource = 'album' | 'camera'

export interface PickedFile {
  file: File
  /** An object URL; give the files to `releaseFiles` when nothing shows them any more. */
  url: string
  size: number
  type: string
}

export interface PickedVideo extends PickedFile {
  /** Seconds. */
  duration: number
  width: number
  height: number
}

interface ChooseOptions {
  accept: string
  several?: boolean
  source?: readonly PickSource[]
}

/**
 * Whether the browser tells that a picker was cancelled: Safari does since 16.4, Chromium since 113. The event's name is no
 * sign of it, as dialogs had it before; these two came with the same versions.
 */
const tellsCancel = () => CSS.supports('margin-trim', 'block') || CSS.supports('animation-timing-function', 'linear(0, 1)')

/** On older phones only the next touch shows it. A file may come just after that. */
const LATE_FILE_MS = 1000
const DOUBLE_TAP_MS = 700

/** Browsers open pickers only shortly after a tap: when the last one is too old, as after a permission prompt, this asks for another. */
const ensureRecentTap = async () =>
  navigator.userActivation?.isActive !== false || confirmDialog({ content: '选择文件', confirmText: '继续' })

/** Opens the phone's own picker. Resolves with no files when the person goes back. */
async function chooseFiles({ accept, several = false, source = ['album', 'camera'] }: ChooseOptions): Promise<File[]> {
  if (!(await ensureRecentTap())) return []
  return new Promise((resolve) => {
    const input = document.createElement('input')
    const settle = () => {
      removeEventListener('pointerdown', handleTouch, true)
      input.remove()
      resolve([...(input.files ?? [])])
    }
    const openedAt = performance.now()
    // The second half of a double tap comes while the picker opens.
    const handleTouch = () => performance.now() - openedAt > DOUBLE_TAP_MS && setTimeout(settle, LATE_FILE_MS)
    input.type = 'file'
    input.accept = accept
    input.multiple = several
    input.hidden = true
    // Only the camera: the phone opens it at once. Otherwise its picker offers both.
    if (!source.includes('album')) input.setAttribute('capture', 'environment')
    input.addEventListener('change', settle)
    input.addEventListener('cancel', settle)
    document.body.append(input)
    input.click()
    // Elsewhere a phone may still be preparing the file.
    if (!tellsCancel()) addEventListener('pointerdown', handleTouch, true)
  })
}

const toPicked = (file: File): PickedFile => ({
  file,
  url: URL.createObjectURL(file),
  size: file.size,
  type: file.type,
})

/** Frees the memory behind the object URLs of picked files. */
export const releaseFiles = (files: readonly Pick<PickedFile, 'url'>[]) => files.forEach(({ url }) => URL.revokeObjectURL(url))

export interface PickImagesOptions {
  /** The most pictures that come back. */
  count?: number
  source?: readonly PickSource[]
  /** Makes big photos smaller; false keeps the files as they are. */
  compress?: boolean
}

export async function pickImages({ count = 1, source, compress = true }: PickImagesOptions = {}): Promise<PickedFile[]> {
  const files = await chooseFiles({ accept: 'image/*', several: count > 1, source })
  if (files.length > count) toast(`最多选择${count}张图片`)
  const chosen = files.slice(0, count)
  if (!compress || !chosen.some(isBigPhoto)) return chosen.map(toPicked)
  const pictures: PickedFile[] = []
  showLoading('图片处理中...')
  // One at a time: an unpacked photo takes some fifty megabytes.
  for (const file of chosen) pictures.push(toPicked(await compressImage(file)))
  hideLoading()
  return pictures
}

/** One video, or null. A recording longer than `maxSeconds` is refused with a toast. */
export async function pickVideo({
  maxSeconds = Infinity,
  source,
}: { maxSeconds?: number; source?: readonly PickSource[] } = {}): Promise<PickedVideo | null> {
  const [file] = await chooseFiles({ accept: 'video/*', source })
  if (!file) return null
  const picked = toPicked(file)
  const video = { ...picked, ...(await readVideo(picked.url)) }
  // A camera app runs a little past the second at which it is stopped.
  if (video.duration <= maxSeconds + 1) return video
  releaseFiles([video])
  toast(`视频不能超过${maxSeconds}秒`)
  return null
}
