import { listUserVideos, uploadShortVideoFile, type ShortVideo } from '@/api/shortVideos'
import { dataOf, isOk, isSameId } from '@/core/request'
import { describeUploadFailure, keepUsable } from '@/core/uploads'
import { bus } from '@/kit/bus'
import { pickVideo, releaseFiles } from '@/kit/device'
import { actionSheet, confirmDialog, toast } from '@/kit/feedback'
import { useOwnVideo } from './ownVideo'

type Published = Pick<ShortVideo, 'id' | 'videoUrl'>

/** Whether the video's file is still missing on the server. */
export const isFileMissing = ({ status }: Pick<ShortVideo, 'status'>) => Number(status) === 3

/** Videos whose files this device is uploading, without those that have been deleted since. */
const uploadingIds = new Set<string>()
bus.on('delVideo', (id) => uploadingIds.delete(String(id)))

/** Whether the server has the file by now. Undefined if the request fails. */
async function isFileUploaded({ id }: Published): Promise<boolean | undefined> {
  const own = await dataOf(listUserVideos({ pageNum: 1, pageSize: 100 }))
  return own?.some((video) => isSameId(video.id, id) && !isFileMissing(video))
}

/** Uploads the file. Resolves with the reason of a failure, as a text for the user, or with an empty text. */
async function tryUpload(video: Published, file: Blob): Promise<string> {
  let error: string
  try {
    const reply = await uploadShortVideoFile(video, file)
    if (isOk(reply)) return ''
    error = reply.msg || '上传失败，请重试'
  } catch (reason) {
    error = describeUploadFailure(reason)
  }
  // The file may have arrived although the reply was lost, now or in an earlier attempt. The server accepts a file only once.
  return (await isFileUploaded(video)) ? '' : error
}

/**
 * Uploads the file of a video whose record is already saved, and offers to try again if that fails. Continues after the form is
 * closed. `tells` also confirms an upload that succeeds at the first attempt.
 */
export async function uploadVideoFile(video: Published, file: Blob, { tells = false } = {}): Promise<void> {
  uploadingIds.add(String(video.id))
  const firstError = await tryUpload(video, file)
  let error = firstError
  while (error && uploadingIds.has(String(video.id))) {
    const content = `${error}。标题、封面等内容都已保存，只需重新上传视频文件。`
    if (!(await confirmDialog({ title: '视频没有上传成功', content, confirmText: '重新上传' }))) break
    error = (await isFileUploaded(video)) ? '' : await tryUpload(video, file)
  }
  uploadingIds.delete(String(video.id))
  if (error) return
  bus.emit('refreshLiveAboutMeVideoList')
  if (firstError || tells) toast('视频已上传，请耐心等待审核')
}

/**
 * For a tap on a video whose file is missing: lets the author choose the file again, or delete the video. Resolves with true if
 * the file has arrived after all.
 */
export async function handleMissingFile(video: ShortVideo): Promise<boolean> {
  if (uploadingIds.has(String(video.id))) {
    toast('视频正在上传，请耐心等待')
    return false
  }
  const isThere = await isFileUploaded(video)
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
  void uploadVideoFile(video, film.file, { tells: true })
  return false
}
