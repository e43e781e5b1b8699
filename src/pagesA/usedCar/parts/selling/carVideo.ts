/** Compresses and uploads the car's video. This continues while the user is on another page of the wizard. */
import { shallowReactive } from 'vue'
import { isOk } from '@/core/request'
import { describeUploadFailure, describeUploadRefusal, findFileError, sendFile, withoutToken } from '@/core/uploads'
import { keepScreenOn, pickVideo, releaseFiles, videoPoster, type PickedVideo } from '@/kit/device'
import type { ShrinkFailure } from '@/kit/device/shrinkVideo'
import { confirmDialog, toast } from '@/kit/feedback'
import { chooseVideoSource } from '../pickSource'
import type { CarDraft } from './draft'

const MAX_BYTES = 10 * 1024 * 1024
const LEAST_SECONDS = 60

/** `doing` names the current step, and is empty when nothing is running. */
export const videoProgress = shallowReactive({ doing: '', percent: 0 })
let abortController: AbortController | undefined

/** Cancels the running upload. */
export const cancelVideo = () => abortController?.abort()

const explainLimit = (content: string) => () =>
  void confirmDialog({ title: '视频大小超过限制', content, confirmText: '知道了', showCancel: false })
const failures: Record<ShrinkFailure, () => void> = {
  canceled: () => {},
  unreadable: () => toast('视频无法打开，请换一个'),
  codec: explainLimit('当前浏览器无法压缩这个视频。请用手机相册或剪辑软件把视频压缩到10MB以内，再重新上传'),
  'too long': explainLimit('视频太长，压缩后仍然超过10MB。请剪短到5分钟以内，或降低清晰度后重新上传'),
}

const updateProgress = (part: number) => {
  videoProgress.percent = Math.floor(part * 100)
}

function isLongEnough(seconds: number) {
  // Phones record a minute a few frames short.
  if (Math.round(seconds) >= LEAST_SECONDS) return true
  toast('视频时长不得少于1分钟')
  return false
}

/** Returns the file to upload, compressed if necessary. If it cannot be used, the user is told why. */
async function prepare({ file, duration }: PickedVideo, signal: AbortSignal): Promise<Blob | undefined> {
  if (duration && !isLongEnough(duration)) return undefined
  if (duration && file.size <= MAX_BYTES) return file
  videoProgress.doing = '压缩中'
  const { shrinkVideo } = await import('@/kit/device/shrinkVideo')
  const shrunk = await shrinkVideo(file, { maxBytes: MAX_BYTES, signal, onProgress: updateProgress })
  if ('failure' in shrunk) return void failures[shrunk.failure]()
  return isLongEnough(shrunk.seconds) ? shrunk.video : undefined
}

async function send(file: Blob, signal: AbortSignal): Promise<string> {
  const reply = await sendFile(file, { ...withoutToken, signal, onProgress: updateProgress })
  if (isOk(reply) && reply.data?.url) return reply.data.url
  throw describeUploadRefusal(reply)
}

/** Uses a picture from the video as the cover, unless the user has chosen one. */
async function suggestCover(car: CarDraft, url: string, signal: AbortSignal) {
  if (car.carCover) return
  const picture = await fetch(await videoPoster(url))
  const cover = await send(await picture.blob(), signal)
  car.carCover ||= cover
}

async function processVideo(car: CarDraft, picked: PickedVideo, signal: AbortSignal) {
  const file = await prepare(picked, signal)
  if (!file || signal.aborted) return
  Object.assign(videoProgress, { doing: '上传中', percent: 0 })
  car.carVideo = await send(new File([file], 'car.mp4', { type: file.type || 'video/mp4' }), signal)
  await suggestCover(car, picked.url, signal).catch(() => {})
}

export async function addVideo(car: CarDraft) {
  if (videoProgress.doing) return toast('请等待视频上传完成')
  const source = await chooseVideoSource()
  const picked = source && (await pickVideo({ source: [source] }))
  if (!picked) return
  const error = findFileError(picked.file, 'video')
  if (error) {
    releaseFiles([picked])
    return toast(error)
  }
  const controller = (abortController = new AbortController())
  Object.assign(videoProgress, { doing: '读取中', percent: 0 })
  void keepScreenOn(true)
  try {
    await processVideo(car, picked, controller.signal)
  } catch (reason) {
    if (!controller.signal.aborted) toast(typeof reason === 'string' ? reason : describeUploadFailure(reason))
  } finally {
    releaseFiles([picked])
    void keepScreenOn(false)
    videoProgress.doing = ''
  }
}
