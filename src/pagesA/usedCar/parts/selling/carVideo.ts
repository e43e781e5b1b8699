/** The car's video on its way to the platform. It goes on while the person is on another page of the wizard. */
import { shallowReactive } from 'vue'
import { isOk } from '@/core/request'
import { describeUploadFailure, describeUploadRefusal, findFileFault, sendFile, unsigned } from '@/core/uploads'
import { keepScreenOn, pickVideo, releaseFiles, videoPoster, type PickedVideo } from '@/kit/device'
import type { ShrinkFailure } from '@/kit/device/shrinkVideo'
import { confirmDialog, toast } from '@/kit/feedback'
import { chooseVideoSource } from '../pickSource'
import type { CarDraft } from './draft'

const MAX_BYTES = 10 * 1024 * 1024
const LEAST_SECONDS = 60

/** `doing` is empty while there is nothing to do. */
export const videoWork = shallowReactive({ doing: '', percent: 0 })
let stop: AbortController | undefined

/** Gives up what is under way. */
export const dropVideo = () => stop?.abort()

const explain = (content: string) => () =>
  void confirmDialog({ title: '视频大小超过限制', content, confirmText: '知道了', showCancel: false })
const failures: Record<ShrinkFailure, () => void> = {
  canceled: () => {},
  unreadable: () => toast('视频无法打开，请换一个'),
  codec: explain('当前浏览器无法压缩这个视频。请用手机相册或剪辑软件把视频压缩到10MB以内，再重新上传'),
  'too long': explain('视频太长，压缩后仍然超过10MB。请剪短到5分钟以内，或降低清晰度后重新上传'),
}

const tellProgress = (part: number) => {
  videoWork.percent = Math.floor(part * 100)
}

function isLongEnough(seconds: number) {
  // A phone cuts a minute a few frames short.
  if (Math.round(seconds) >= LEAST_SECONDS) return true
  toast('视频时长不得少于1分钟')
  return false
}

/** The file as it can go out. Where there is none, the person knows why. */
async function prepare({ file, duration }: PickedVideo, signal: AbortSignal): Promise<Blob | undefined> {
  if (duration && !isLongEnough(duration)) return undefined
  if (duration && file.size <= MAX_BYTES) return file
  videoWork.doing = '压缩中'
  const { shrinkVideo } = await import('@/kit/device/shrinkVideo')
  const shrunk = await shrinkVideo(file, { maxBytes: MAX_BYTES, signal, onProgress: tellProgress })
  if ('failure' in shrunk) return void failures[shrunk.failure]()
  return isLongEnough(shrunk.seconds) ? shrunk.video : undefined
}

async function send(file: Blob, signal: AbortSignal): Promise<string> {
  const reply = await sendFile(file, { ...unsigned, signal, onProgress: tellProgress })
  if (isOk(reply) && reply.data?.url) return reply.data.url
  throw describeUploadRefusal(reply)
}

/** Who has chosen no cover gets a picture of the video. */
async function suggestCover(car: CarDraft, url: string, signal: AbortSignal) {
  if (car.carCover) return
  const picture = await fetch(await videoPoster(url))
  const cover = await send(await picture.blob(), signal)
  car.carCover ||= cover
}

async function work(car: CarDraft, picked: PickedVideo, signal: AbortSignal) {
  const file = await prepare(picked, signal)
  if (!file || signal.aborted) return
  Object.assign(videoWork, { doing: '上传中', percent: 0 })
  car.carVideo = await send(new File([file], 'car.mp4', { type: file.type || 'video/mp4' }), signal)
  await suggestCover(car, picked.url, signal).catch(() => {})
}

export async function addVideo(car: CarDraft) {
  if (videoWork.doing) return toast('请等待视频上传完成')
  const source = await chooseVideoSource()
  const picked = source && (await pickVideo({ source: [source] }))
  if (!picked) return
  const fault = findFileFault(picked.file, 'video')
  if (fault) {
    releaseFiles([picked])
    return toast(fault)
  }
  const own = (stop = new AbortController())
  Object.assign(videoWork, { doing: '读取中', percent: 0 })
  void keepScreenOn(true)
  try {
    await work(car, picked, own.signal)
  } catch (reason) {
    if (!own.signal.aborted) toast(typeof reason === 'string' ? reason : describeUploadFailure(reason))
  } finally {
    releaseFiles([picked])
    void keepScreenOn(false)
    videoWork.doing = ''
  }
}
