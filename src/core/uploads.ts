/** Files on their way to the server: one file an upload, and the reply holds its address. */
import { isReadableImage, keepScreenOn, pickImages, pickVideo, releaseFiles, type PickSource } from '@/kit/device'
import { openMask, toast, uncoverOnLeave } from '@/kit/feedback'
import * as http from '@/kit/http'
import { isOk, type ApiResponse } from './reply'
import { appSettings } from './settings'
import { withoutPlace } from './takenPlace'
import { bearer, getToken } from './tokens'

export type UploadReply = ApiResponse<{ url?: string } | null>
export type UploadKind = 'image' | 'video'

const MEGABYTE = 1024 * 1024
/** Bytes a second on a slow line: a big file takes longer than a request may. */
const SLOW_LINE = 50_000
const kindNames = { image: '图片', video: '视频' }

/** Why a picked file cannot be sent, in words for the person; an empty text when it can. */
export function findFileFault(file: Pick<File, 'type' | 'size'>, kind: UploadKind, maxSize = Infinity): string {
  const name = kindNames[kind]
  // Some phones tell no type.
  if (file.type && !file.type.startsWith(`${kind}/`)) return `请选择${name}文件`
  if (!file.size) return `${name}是空的，请重新选择`
  if (file.size > maxSize) return `${name}不能超过${+(maxSize / MEGABYTE).toFixed(1)}MB`
  return ''
}

/** Some files only bear the name of a picture or a video. What only this device can't show may be one. */
async function isReadable({ file, url, width }: PickedMedia, kind: UploadKind): Promise<boolean> {
  if (kind === 'image') return isReadableImage(url)
  return !!width || (await import('@/kit/device/videoFile')).holdsVideo(file)
}

interface PickedMedia {
  file: File
  url: string
  /** Of a video that the browser can read. */
  width?: number
}

/** Those of the picked files that can be sent. The person is told why the others cannot. */
export async function keepUsable<Picked extends PickedMedia>(
  picked: readonly Picked[],
  kind: UploadKind,
  maxSize = appSettings.largestUpload,
): Promise<Picked[]> {
  const faults: string[] = []
  // One at a time: an unpacked photo takes some fifty megabytes.
  for (const media of picked) {
    let fault = findFileFault(media.file, kind, maxSize)
    if (!fault && !(await isReadable(media, kind))) fault = kind === 'image' ? '图片无法打开，请换一张' : '视频无法打开，请换一个'
    faults.push(fault)
  }
  const told = new Set(faults.filter(Boolean))
  if (told.size) toast([...told].join('\n'))
  releaseFiles(picked.filter((_, index) => faults[index]))
  return picked.filter((_, index) => !faults[index])
}

/** What went wrong with an upload, in words for the person. */
export function describeUploadFailure(failure: unknown): string {
  const message = failure instanceof Error ? failure.message : ''
  if (message.endsWith('status code 413')) return '文件太大，请换一个小一点的'
  if (message.startsWith('timeout')) return '上传超时，请重试'
  return '上传失败，请重试'
}

/** Why a reply holds no address, in words for the person. Some servers call that a success, too. */
export const describeUploadRefusal = (reply: UploadReply) => (!isOk(reply) && reply.msg) || '上传失败，请重试'

export type Transfer = Partial<Pick<http.HttpUpload, 'url' | 'header' | 'formData' | 'onProgress' | 'signal' | 'timeout'>>

/** What goes along with a file by itself: the user's login. */
export const asUser = {
  get header() {
    return bearer(getToken())
  },
} satisfies Transfer

/** With the files of `Upload` and of boxes like it: the login in a header of its own, and a folder. */
export const filed = {
  formData: { folder: 'afterService' },
  get header() {
    return { Token: getToken() }
  },
} satisfies Transfer

/** What goes along with the file of a form that hands pictures in without the user's token. */
export const unsigned = { formData: { user: 'test' } } satisfies Transfer

/** The same form for papers that are nobody else's business: they go out under the user's login. */
export const signed = {
  ...unsigned,
  get header() {
    return bearer(getToken())
  },
} satisfies Transfer

const patienceFor = (bytes: number) => 60_000 + (bytes / SLOW_LINE) * 1000

/** Sends one file, without the place where it was taken. Resolves with every reply of the server, rejects when there is none or it holds no data. */
export async function sendFile(file: Blob, transfer: Transfer = {}): Promise<UploadReply> {
  const sending = http.uploadFile<UploadReply | string>({
    url: appSettings.uploadUrl,
    file: await withoutPlace(file),
    timeout: patienceFor(file.size),
    ...transfer,
  })
  // A phone that locks itself cuts the line.
  void keepScreenOn(true, sending)
  const { body } = await sending.finally(() => void keepScreenOn(false, sending))
  if (typeof body !== 'object' || !body) throw new Error('The upload got no readable reply')
  return body
}

/** The sent part, from 0 to 1, of every upload that the loading mask stands for. */
const sentParts = new Map<object, number>()
let running = 0
let mask: ReturnType<typeof openMask> | undefined

function showProgress(title: string) {
  const parts = [...sentParts.values()]
  const percent = Math.floor((parts.reduce((sum, part) => sum + part, 0) / parts.length) * 100)
  mask ??= openMask()
  mask.say(percent ? `${title} ${percent}%` : title)
}

/** Covers the app until the last of the uploads that run side by side has ended, or the person has left. */
async function behindMask<Result>(title: string, run: (onProgress: (part: number) => void) => Promise<Result>) {
  const own = {}
  let isCovering = true
  const onProgress = (part: number) => {
    if (!isCovering) return
    sentParts.set(own, part)
    showProgress(title)
  }
  function uncover() {
    if (!isCovering) return
    isCovering = false
    running -= 1
    if (running) return
    sentParts.clear()
    mask?.end()
    mask = undefined
  }
  const stop = uncoverOnLeave(uncover)
  running += 1
  onProgress(0)
  try {
    return await run(onProgress)
  } finally {
    stop()
    uncover()
  }
}

interface UploadCallbacks {
  /** Hears each reply, whatever its code, and how many files were picked together. */
  success?: (reply: UploadReply, numberFile: number) => void
  /** Without it the person is told by a toast. */
  error?: (failure: unknown) => void
  /** After either. */
  complete?: () => void
  /** Stands on the loading mask. */
  title?: string
  /** What goes along; the user's token unless it says so. */
  transfer?: Transfer
}

export interface UploadFileOptions extends UploadCallbacks {
  /** The picked file; without one nothing happens. */
  file?: Blob | null
  numberFile?: number
}

/**
 * Uploads a file behind a loading mask. Resolves with its address, or with undefined when it did not
 * arrive; the person then knows why. Never rejects.
 */
export async function uploadFile({
  file,
  numberFile = 1,
  title = '上传中...',
  transfer = asUser,
  success,
  error,
  complete,
}: UploadFileOptions): Promise<string | undefined> {
  if (!file) return undefined
  let reply: UploadReply
  try {
    reply = await behindMask(title, (onProgress) => sendFile(file, { ...transfer, onProgress }))
  } catch (failure) {
    if (error) error(failure)
    else toast(describeUploadFailure(failure))
    complete?.()
    return undefined
  }
  const url = isOk(reply) ? reply.data?.url : undefined
  if (!url) toast(describeUploadRefusal(reply))
  success?.(reply, numberFile)
  complete?.()
  return url
}

export interface ChooseAndUploadOptions extends UploadCallbacks {
  sourceType?: readonly PickSource[]
}

async function uploadPicked(picked: PickedMedia[], kind: UploadKind, callbacks: UploadCallbacks) {
  const usable = await keepUsable(picked, kind)
  releaseFiles(usable)
  // They share the line.
  const timeout = patienceFor(usable.reduce((bytes, { file }) => bytes + file.size, 0))
  const transfer = { ...(callbacks.transfer ?? asUser), timeout }
  const urls = await Promise.all(usable.map(({ file }) => uploadFile({ ...callbacks, transfer, file, numberFile: usable.length })))
  return urls.filter((url) => url !== undefined)
}

/** Lets the person pick up to `count` pictures. Resolves with the addresses of those that arrived, in the order picked. */
export async function chooseAndUploadImages({
  count = 1,
  sourceType,
  ...callbacks
}: ChooseAndUploadOptions & { count?: number } = {}): Promise<string[]> {
  if (count < 1) return []
  return uploadPicked(await pickImages({ count, source: sourceType }), 'image', callbacks)
}

/** The same for one video. */
export async function chooseAndUploadVideo({
  sourceType,
  maxSeconds,
  ...callbacks
}: ChooseAndUploadOptions & { maxSeconds?: number } = {}): Promise<string | undefined> {
  const video = await pickVideo({ source: sourceType, maxSeconds })
  const [url] = video ? await uploadPicked([video], 'video', callbacks) : []
  return url
}
