/** Uploads files to the server, one per request. The reply holds the file's URL. */
import { isReadableImage, keepScreenOn, pickImages, pickVideo, releaseFiles, type PickSource } from '@/kit/device'
import { openMask, toast, uncoverOnLeave } from '@/kit/feedback'
import * as http from '@/kit/http'
import { isOk, type ApiResponse } from './reply'
import { appSettings } from './settings'
import { stripLocation } from './stripLocation'
import { bearer, getToken } from './tokens'

export type UploadReply = ApiResponse<{ url?: string } | null>
export type UploadKind = 'image' | 'video'

const MEGABYTE = 1024 * 1024
/** Bytes per second on a slow connection. Large files get more time than other requests. */
const SLOW_CONNECTION = 50_000
const kindNames = { image: '图片', video: '视频' }

/** Message that says why a picked file cannot be uploaded; empty if it can. */
export function findFileError(file: Pick<File, 'type' | 'size'>, kind: UploadKind, maxSize = Infinity): string {
  const name = kindNames[kind]
  // Some phones give no file type.
  if (file.type && !file.type.startsWith(`${kind}/`)) return `请选择${name}文件`
  if (!file.size) return `${name}是空的，请重新选择`
  if (file.size > maxSize) return `${name}不能超过${+(maxSize / MEGABYTE).toFixed(1)}MB`
  return ''
}

/** Whether the file really is a picture or a video. A video counts even if this device cannot play it. */
async function isReadable({ file, url, width }: PickedMedia, kind: UploadKind): Promise<boolean> {
  if (kind === 'image') return isReadableImage(url)
  return !!width || (await import('@/kit/device/videoFile')).containsVideo(file)
}

interface PickedMedia {
  file: File
  url: string
  /** Only for videos that the browser can read. */
  width?: number
}

/** Returns the picked files that can be uploaded, and tells the user why the others cannot. */
export async function keepUsable<Picked extends PickedMedia>(
  picked: readonly Picked[],
  kind: UploadKind,
  maxSize = appSettings.largestUpload,
): Promise<Picked[]> {
  const errors: string[] = []
  // One at a time, because a decoded photo takes about fifty megabytes.
  for (const media of picked) {
    let error = findFileError(media.file, kind, maxSize)
    if (!error && !(await isReadable(media, kind))) error = kind === 'image' ? '图片无法打开，请换一张' : '视频无法打开，请换一个'
    errors.push(error)
  }
  const messages = new Set(errors.filter(Boolean))
  if (messages.size) toast([...messages].join('\n'))
  releaseFiles(picked.filter((_, index) => errors[index]))
  return picked.filter((_, index) => !errors[index])
}

/** Message for an upload that failed. */
export function describeUploadFailure(failure: unknown): string {
  const message = failure instanceof Error ? failure.message : ''
  if (message.endsWith('status code 413')) return '文件太大，请换一个小一点的'
  if (message.startsWith('timeout')) return '上传超时，请重试'
  return '上传失败，请重试'
}

/** Message for a reply without a URL. Some servers send such a reply as a success. */
export const describeUploadRefusal = (reply: UploadReply) => (!isOk(reply) && reply.msg) || '上传失败，请重试'

export type Transfer = Partial<Pick<http.HttpUpload, 'url' | 'header' | 'formData' | 'onProgress' | 'signal' | 'timeout'>>

/** The default: uploads with the user's token. */
export const withUserToken = {
  get header() {
    return bearer(getToken())
  },
} satisfies Transfer

/** For `Upload` and similar components: uploads to a folder, with the user's token in a separate header. */
export const intoFolder = {
  formData: { folder: 'afterService' },
  get header() {
    return { Token: getToken() }
  },
} satisfies Transfer

/** For a form that uploads pictures without the user's token. */
export const withoutToken = { formData: { user: 'test' } } satisfies Transfer

/** The same form for private documents: these are uploaded with the user's token. */
export const asPrivateDocument = {
  ...withoutToken,
  get header() {
    return bearer(getToken())
  },
} satisfies Transfer

const timeoutFor = (bytes: number) => 60_000 + (bytes / SLOW_CONNECTION) * 1000

/**
 * Uploads one file, without the location where it was taken. Resolves with any reply of the server. Rejects if there is none, or
 * if it is unreadable.
 */
export async function sendFile(file: Blob, transfer: Transfer = {}): Promise<UploadReply> {
  const sending = http.uploadFile<UploadReply | string>({
    url: appSettings.uploadUrl,
    file: await stripLocation(file),
    timeout: timeoutFor(file.size),
    ...transfer,
  })
  // The connection breaks when the phone locks itself.
  void keepScreenOn(true, sending)
  const { body } = await sending.finally(() => void keepScreenOn(false, sending))
  if (typeof body !== 'object' || !body) throw new Error('The upload got an invalid reply')
  return body
}

/** The progress of each upload behind the loading mask, from 0 to 1. */
const sentParts = new Map<object, number>()
let running = 0
let mask: ReturnType<typeof openMask> | undefined

function showProgress(title: string) {
  const parts = [...sentParts.values()]
  const percent = Math.floor((parts.reduce((sum, part) => sum + part, 0) / parts.length) * 100)
  mask ??= openMask()
  mask.setText(percent ? `${title} ${percent}%` : title)
}

/** Covers the app until the last of several parallel uploads has ended, or the user has left the page. */
async function runBehindMask<Result>(title: string, run: (onProgress: (part: number) => void) => Promise<Result>) {
  const uploadKey = {}
  let isCovering = true
  const onProgress = (part: number) => {
    if (!isCovering) return
    sentParts.set(uploadKey, part)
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
  /** Called with each reply, whatever its code, and the number of files uploaded together. */
  success?: (reply: UploadReply, numberFile: number) => void
  /** Called if the upload fails. Without it, a toast tells the user. */
  error?: (failure: unknown) => void
  /** Called after either of them. */
  complete?: () => void
  /** The text on the loading mask. */
  title?: string
  /** How to send the file. By default, it is sent with the user's token. */
  transfer?: Transfer
}

export interface UploadFileOptions extends UploadCallbacks {
  /** Without a file, nothing happens. */
  file?: Blob | null
  numberFile?: number
}

/**
 * Uploads a file behind a loading mask. Resolves with its URL, or with undefined if it did not arrive; the user then learns why,
 * or `error` is called. Never rejects.
 */
export async function uploadFile({
  file,
  numberFile = 1,
  title = '上传中...',
  transfer = withUserToken,
  success,
  error,
  complete,
}: UploadFileOptions): Promise<string | undefined> {
  if (!file) return undefined
  let reply: UploadReply
  try {
    reply = await runBehindMask(title, (onProgress) => sendFile(file, { ...transfer, onProgress }))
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
  // The uploads share the connection, so each gets the time for all of them.
  const timeout = timeoutFor(usable.reduce((bytes, { file }) => bytes + file.size, 0))
  const transfer = { ...(callbacks.transfer ?? withUserToken), timeout }
  const urls = await Promise.all(usable.map(({ file }) => uploadFile({ ...callbacks, transfer, file, numberFile: usable.length })))
  return urls.filter((url) => url !== undefined)
}

/**
 * Lets the user pick up to `count` pictures and uploads them. Resolves with the URLs of those that arrived, in the order picked.
 */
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
