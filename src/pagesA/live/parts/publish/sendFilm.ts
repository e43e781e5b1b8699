import { listUserVideos, uploadShortVideoFile } from '@/api/shortVideos'
import { dataOf, isOk, isSameId, type Id } from '@/core/request'
import { describeUploadFailure } from '@/core/uploads'
import { confirmDialog, toast } from '@/kit/feedback'

const UPLOADING = 3

interface Published {
  id: Id
  videoUrl: string
}

/** Only the reply may have been lost. */
async function hasArrived({ id }: Published): Promise<boolean> {
  const own = await dataOf(listUserVideos({ pageNum: 1, pageSize: 10 }), { quiet: true })
  const video = own?.find((one) => isSameId(one.id, id))
  return !!video && Number(video.status) !== UPLOADING
}

/** Why the file is not there, in words for the person. */
async function send(video: Published, file: Blob): Promise<string> {
  try {
    const reply = await uploadShortVideoFile(video, file)
    return isOk(reply) ? '' : reply.msg || '上传失败，请重试'
  } catch (reason) {
    return (await hasArrived(video)) ? '' : describeUploadFailure(reason)
  }
}

/** Sends a video's file after its record, also when the form is gone by then. */
export async function sendFilm(video: Published, file: Blob): Promise<void> {
  let fault = await send(video, file)
  if (!fault) return
  while (fault) {
    const content = `${fault}。标题、封面等内容都已保存，只需重新上传视频文件。`
    if (!(await confirmDialog({ title: '视频没有上传成功', content, confirmText: '重新上传' }))) return
    fault = await send(video, file)
  }
  toast('视频已上传，请耐心等待审核')
}
