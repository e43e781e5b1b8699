import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse } from '../../replies'
import type { Call } from '../../routes'
import { liveRooms } from './records/liveRooms'
import { videoComments } from './records/videos'
import { videosFor } from './videos/view'

export interface Report {
  id: number
  userId: number
  subject: 'video' | 'comment' | 'live'
  subjectId: number
  reason: number
  intro: string
  createdAt: number
}

export const reports = table<Report>('reports')

const reasons = ['违法违规', '色情低俗', '虚假信息', '人身攻击', '侵犯权益', '广告引流', '危害未成年人', '其他'].map((title, at) => ({
  id: at + 1,
  title,
}))

/** Reports about videos, comments and live streams, which are also logged to the console. */
export function serveContentReports(platform: Platform) {
  const { api, db, schedule, log } = platform
  api.get('/live/report/reason', 'user', () => ok(reasons))

  const acceptReports = (subject: Report['subject'], findId: (call: Call<'user'>) => number) => (call: Call<'user'>) => {
    const { user, number, text } = call
    const about = { userId: user.id, subject, subjectId: findId(call) }
    const reason = reasons.find(({ id }) => id === number('reason'))
    if (!reason) throw refuse('请选择举报类型')
    if (db(reports).find(about)) throw refuse('您已举报过，请耐心等待处理')
    db(reports).add({ ...about, reason: reason.id, intro: text('intro').slice(0, 200), createdAt: schedule.now() })
    log(`收到举报：${subject} ${about.subjectId}，${reason.title}`)
    return ok(null, '举报提交成功')
  }
  api.post(
    '/live/report/',
    'user',
    acceptReports('video', ({ user, text }) => videosFor(platform, user).needVideo(text('videoId')).id),
  )
  api.post(
    '/live/report/comment',
    'user',
    acceptReports('comment', ({ text }) => db(videoComments).need(text('commentId'), '该评论已删除').id),
  )
  api.post(
    '/live/report/v2',
    'user',
    acceptReports('live', ({ text }) => db(liveRooms).need(text('liveId'), '直播间不存在').id),
  )
}
