import { confirmDialog, hideLoading, showLoading, toast } from '../feedback'
import { compressImage, isBigPhoto, readVideo } from './media'

export type PickSource = 'album' | 'camera'

export interface PickedFile {
  file: File
  /** An object URL. Pass the files to `releaseFiles` once nothing shows them any more. */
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
 * Whether the browser reports a cancelled picker: Safari since 16.4, Chromium since 113. The `cancel` event can't be detected by
 * name, because dialogs had it before, so this tests features that came with the same versions.
 */
const reportsCancel = () => CSS.supports('margin-trim', 'block') || CSS.supports('animation-timing-function', 'linear(0, 1)')

/** On older phones, only the next touch shows that a pick was cancelled. A file may still arrive shortly after it. */
const LATE_FILE_MS = 1000
const DOUBLE_TAP_MS = 700

/**
 * Browsers only open a picker shortly after a tap. If the last tap is too long ago, as after a permission prompt, a dialog asks
 * for another one.
 */
const ensureRecentTap = async () =>
  navigator.userActivation?.isActive !== false || confirmDialog({ content: '选择文件', confirmText: '继续' })

/** Opens the phone's own picker. Resolves with no files when the user cancels. */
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
    // An earlier touch is the second half of a double tap.
    const handleTouch = () => performance.now() - openedAt > DOUBLE_TAP_MS && setTimeout(settle, LATE_FILE_MS)
    input.type = 'file'
    input.accept = accept
    input.multiple = several
    input.hidden = true
    // With `capture`, the phone opens its camera at once. Otherwise its picker offers both.
    if (!source.includes('album')) input.setAttribute('capture', 'environment')
    input.addEventListener('change', settle)
    input.addEventListener('cancel', settle)
    document.body.append(input)
    input.click()
    // Only for browsers that don't report a cancelled picker. In the others, a touch may come while the phone is still preparing
    // the file, and must not end the pick.
    if (!reportsCancel()) addEventListener('pointerdown', handleTouch, true)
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
  /** The maximum number of pictures. */
  count?: number
  source?: readonly PickSource[]
  /** Whether to compress big photos. */
  compress?: boolean
}

export async function pickImages({ count = 1, source, compress = true }: PickImagesOptions = {}): Promise<PickedFile[]> {
  const files = await chooseFiles({ accept: 'image/*', several: count > 1, source })
  if (files.length > count) toast(`最多选择${count}张图片`)
  const chosen = files.slice(0, count)
  if (!compress || !chosen.some(isBigPhoto)) return chosen.map(toPicked)
  const pictures: PickedFile[] = []
  showLoading('图片处理中...')
  // One at a time: a decoded photo takes about 50 MB.
  for (const file of chosen) pictures.push(toPicked(await compressImage(file)))
  hideLoading()
  return pictures
}

/** Returns one video, or null. Refuses a video longer than `maxSeconds` with a toast. */
export async function pickVideo({
  maxSeconds = Infinity,
  source,
}: { maxSeconds?: number; source?: readonly PickSource[] } = {}): Promise<PickedVideo | null> {
  const [file] = await chooseFiles({ accept: 'video/*', source })
  if (!file) return null
  const picked = toPicked(file)
  const video = { ...picked, ...(await readVideo(picked.url)) }
  // Recordings run slightly past the second at which they are stopped.
  if (video.duration <= maxSeconds + 1) return video
  releaseFiles([video])
  toast(`视频不能超过${maxSeconds}秒`)
  return null
}
