import { listUserVideos, uploadShortVideoFile, type ShortVideo } from '@/api/shortVideos'
import { dataOf, isOk, isSameId } from '@/core/request'
import { describeUploadFailure, keepUsable } from '@/core/uploads'
import { bus } from '@/kit/bus'
import { pickVideo, releaseFiles } from '@/kit/device'
import { actionSheet, confirmDialog, toast } from '@/kit/feedback'
import { useOwnVideo } from './ownVideo'

type Published = Pick<ShortVideo, 'id' | 'videoUrl'>

/** Whether the video's file has not come yet. */
export const isWaiting = ({ status }: Pick<ShortVideo, 'status'>) => Number(status) === 3

/** Videos whose files this device is sending. */
const underWay = new Set<string>()

/** Whether the server has the file by now; undefined without an answer. */
async function hasArrived({ id }: Published): Promise<boolean | undefined> {
  const own = await dataOf(listUserVideos({ pageNum: 1, pageSize: 100 }))
  return own?.some((video) => isSameId(video.id, id) && !isWaiting(video))
}

/** Why the file is not there, in words for the person. */
async function send(video: Published, file: Blob): Promise<string> {
  let fault: string
  try {
    const reply = await uploadShortVideoFile(video, file)
    if (isOk(reply)) return ''
    fault = reply.msg || '上传失败，请重试'
  } catch (reason) {
    fault = describeUploadFailure(reason)
  }
  // Only the reply may have been lost, also that of an earlier try: the server takes a file once.
  return (await hasArrived(video)) ? '' : fault
}

/** Sends a video's file after its record, also when the form is gone by then. `tells`: the person also hears that it has come. */
export async function sendFilm(video: Published, file: Blob, { tells = false } = {}): Promise<void> {
  underWay.add(String(video.id))
  const firstFault = await send(video, file)
  let fault = firstFault
  while (fault) {
    const content = `${fault}。标题、封面等内容都已保存，只需重新上传视频文件。`
    if (!(await confirmDialog({ title: '视频没有上传成功', content, confirmText: '重新上传' }))) break
    fault = (await hasArrived(video)) ? '' : await send(video, file)
  }
  underWay.delete(String(video.id))
  if (fault) return
  bus.emit('refreshLiveAboutMeVideoList')
  if (firstFault || tells) toast('视频已上传，请耐心等待审核')
}

/**
 * For a tap on a video that waits for its file: the author can choose it again, or give the video up. Resolves with whether
 * it has come after all.
 */
export async function askForFilm(video: ShortVideo): Promise<boolean> {
  if (underWay.has(String(video.id))) {
    toast('视频正在上传，请耐心等待')
    return false
  }
  const isThere = await hasArrived(video)
  if (isThere) bus.emit('refreshLiveAboutMeVideoList')
  if (isThere !== false) return !!isThere
  const title = '视频还没有上传完。如果正在别处上传，请耐心等待。否则请重新选择视频文件，标题、封面等内容都已保存。'
  const choice = await actionSheet(['选择视频', '删除'], { title })
  if (choice === 1 && (await confirmDialog({ content: '确定删除视频？' }))) await useOwnVideo().remove(video)
  if (choice !== 0) return false
  const picked = await pickVideo()
  const [film] = picked ? await keepUsable([picked], 'video') : []
  if (!film) return false
  releaseFiles([film])
  toast('视频正在上传，请耐心等待')
  void sendFilm(video, film.file, { tells: true })
  return false
}
