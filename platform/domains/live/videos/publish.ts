import { randomUUID } from 'node:crypto'
import { addresses } from '../../../addresses'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { ON_SALE, products } from '../../mall/records/goods'
import { deliver } from '../../messages/chat'
import { reactions } from '../../people/reactions'
import { customerServiceId } from '../../people/records'
import { saveUpload, readUpload } from '../../site/uploads'
import { senderTypes } from '../../../sockets'
import { readTime } from '../../../times'
import { videoClasses, videoComments, videos, type VideoRecord } from '../records/videos'
import { APPROVED, IN_REVIEW, REFUSED, UPLOADING, videosFor } from './view'

/** How long the simulated review of a video takes. */
const REVIEW_DELAY = 6000

type Form = Omit<VideoRecord, 'id' | 'userId' | 'status' | 'forwardNum' | 'earlierLikes'>

/** Publishing a video: first the record, then the file unless it has been uploaded before, then the review. */
export function serveVideoPublishing(platform: Platform) {
  const { api, db, schedule } = platform

  function readForm({ text, number }: Call): Form {
    const [title, posterUrl, timing] = [text('title'), text('posterUrl'), text('timing')]
    if (!posterUrl) throw refuse('请上传视频封面')
    const isTiming = number('isTiming') === 1 ? 1 : 0
    const timed = isTiming ? readTime(timing) : schedule.now()
    if (!timed) throw refuse('请选择定时发送时间')
    const watchPermi = number('watchPermi')
    if (watchPermi !== 0 && watchPermi !== 1 && watchPermi !== 2 && watchPermi !== 3) throw refuse('可见范围不正确')
    const prodId = number('prodId')
    return {
      title,
      posterUrl,
      isTiming,
      timing: isTiming ? timing : '',
      releasedAt: Math.max(timed, schedule.now()),
      watchPermi,
      description: text('description'),
      videoUrl: text('videoUrl'),
      videoClassId: videoClasses.find(({ id }) => id === number('videoClassId'))?.id ?? videoClasses[0]!.id,
      videoTopicId: text('videoTopicId'),
      commentPermi: number('commentPermi'),
      lat: text('lat'),
      lng: text('lng'),
      address: text('address'),
      pickUser: text('pickUser'),
      prodId: prodId && db(products).need(prodId, '商品不存在或已下架', { status: ON_SALE }).id,
    }
  }

  /** The lists of the author's own videos don't show that a video was refused, so customer service writes to the author. */
  function refuseVideo(video: VideoRecord) {
    video.status = REFUSED
    const message = `很抱歉，您的短视频“${video.title || video.description}”没有通过审核，其他人看不到它。请修改内容后重新发布。`
    deliver(platform, { type: senderTypes.user, id: customerServiceId }, { type: senderTypes.user, id: video.userId }, 1, message)
  }

  function review(video: VideoRecord) {
    video.status = IN_REVIEW
    schedule.after(REVIEW_DELAY, () => {
      // The video has been deleted or reviewed in the meantime.
      if (db(videos).get(video.id)?.status !== IN_REVIEW) return
      if ((video.title + video.description).includes('拒绝')) refuseVideo(video)
      else video.status = APPROVED
    })
  }

  /** Whether the file is on the server. Any other address is a path on the user's device. */
  const isUploaded = (address: string) => /^(https?:\/\/[^/]+)?\/(uploads|static)\//.test(address)

  api.post('/live/video', 'user', (call) => {
    const form = readForm(call)
    if (!form.videoUrl) throw refuse('请上传视频')
    const needsFile = !isUploaded(form.videoUrl)
    // Only the author gets this random address, which is needed to upload the file.
    if (needsFile) form.videoUrl = `${addresses.uploads}/${randomUUID()}.mp4`
    const video = db(videos).add({ ...form, userId: call.user.id, status: UPLOADING, forwardNum: 0, earlierLikes: 0 })
    if (!needsFile) review(video)
    return ok({ id: video.id, videoUrl: video.videoUrl }, '发布成功')
  })

  api.post('/live/video/file/upload/:id', 'anyone', async ({ request, text }) => {
    const { file, form } = await readUpload(request)
    const video = db(videos).need(text('id'), '视频不存在', { status: UPLOADING })
    if (form.get('url') !== video.videoUrl) throw refuse('视频不存在')
    const { url } = await saveUpload(platform, file)
    video.videoUrl = url
    review(video)
    return ok({ url }, '上传成功')
  })

  // After a refusal, the author can edit the video and submit it again.
  api.get('/live/video/isDraft', 'user', ({ user }) => {
    const latest = db(videos).list({ userId: user.id }).at(-1)
    return ok(latest?.status === REFUSED ? videosFor(platform, user).show(latest) : null)
  })

  api.put('/live/video', 'user', (call) => {
    const video = db(videos).need(call.text('id'), '视频不存在', { userId: call.user.id })
    const { releasedAt, videoUrl, prodId, ...form } = readForm(call)
    const reviewedText = ({ title, description, posterUrl }: Pick<Form, 'title' | 'description' | 'posterUrl'>) =>
      [title, description, posterUrl].join('\n')
    const needsReview = reviewedText(form) !== reviewedText(video)
    // Without `prodId` the goods stay as they are. Only a changed `timing` sets a new release time.
    Object.assign(video, form, form.timing !== video.timing && { releasedAt }, Object(call.body).prodId !== undefined && { prodId })
    if (isUploaded(videoUrl) && videoUrl !== video.videoUrl && video.status !== UPLOADING) Object.assign(video, { videoUrl })
    else if (!needsReview) return ok(null, '修改成功')
    if (video.status !== UPLOADING) review(video)
    return ok(null, '修改成功')
  })

  api.delete('/live/video/:id', 'user', ({ user, text }) => {
    const { id } = db(videos).need(text('id'), '视频不存在', { userId: user.id })
    const commentIds = new Set(
      db(videoComments)
        .list({ videoId: id })
        .map((comment) => comment.id),
    )
    db(reactions).removeAll(({ kind, targetId }) =>
      kind === 'commentLike' ? commentIds.has(targetId) : kind.startsWith('video') && targetId === id,
    )
    db(videoComments).removeAll({ videoId: id })
    db(videos).remove(id)
    return ok(null, '删除成功')
  })
}
