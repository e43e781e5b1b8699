import { table } from '../../../records'
import { products } from '../../mall/records/goods'
import { demoUser } from '../../people/records'
import { clipFiles } from './clips'
import { demoVideos, demoCommentsOn } from './demoVideos'

export const videoClasses = ['美食', '旅行', '萌宠', '生活', '运动', '好物'].map((className, at) => ({ id: at + 1, className }))

export const videoTopics = ['一人食', '周末去哪儿', '猫咪日常', '城市夜景', '好物开箱', '跟我一起动'].map((topicName, at) => ({
  id: at + 1,
  topicName,
}))

/** 0 in review, 1 approved, 2 refused, 3 waiting for its file. */
export type VideoStatus = 0 | 1 | 2 | 3

export interface VideoRecord {
  id: number
  userId: number
  title: string
  description: string
  videoUrl: string
  posterUrl: string
  /** 0 for none. */
  prodId: number
  videoClassId: number
  videoTopicId: string
  status: VideoStatus
  /** Who may watch: 0 everyone, 1 the author, 2 followers, 3 mutual followers. */
  watchPermi: 0 | 1 | 2 | 3
  commentPermi: number
  lat: string
  lng: string
  address: string
  isTiming: 0 | 1
  /** The scheduled time as it was sent. Others see the video from `releasedAt` on. */
  timing: string
  pickUser: string
  releasedAt: number
  forwardNum: number
  /** Made-up likes, besides those in `reactions`. */
  earlierLikes: number
}

/** Videos that existed when the platform started. Only these have demo records in other tables. */
export const isDemoVideo = ({ id }: VideoRecord) => id <= demoVideos.length

/** A comment on a video, or a reply below such a comment. */
export interface VideoCommentRecord {
  id: number
  videoId: number
  userId: number
  content: string
  /**
   * For a reply: the comment above it, and in `answeredUserId` the user whom it answers. Both are 0 for a comment on the video
   * itself.
   */
  threadId: number
  answeredUserId: number
  createdAt: number
}

const HOUR = 3600_000
const PLACES: [address: string, lat: string, lng: string][] = [
  ['杭州市西湖区', '30.2592', '120.1302'],
  ['上海市徐汇区', '31.1886', '121.4368'],
  ['南京市鼓楼区', '32.0664', '118.7697'],
]

export const videos = table<VideoRecord>('videos', ({ db, schedule }) =>
  demoVideos.map(({ title, description = '', clip, by, classId, goods, watchPermi = 0 }, at): Omit<VideoRecord, 'id'> => {
    const [address = '', lat = '', lng = ''] = at % 3 === 1 ? PLACES[at % PLACES.length]! : []
    return {
      userId: by,
      title,
      description,
      ...clipFiles(clip),
      prodId: goods ? (db(products).find(({ status, prodName }) => status === 1 && prodName.includes(goods))?.id ?? 0) : 0,
      videoClassId: classId,
      videoTopicId: '',
      status: 1,
      watchPermi,
      commentPermi: 0,
      lat,
      lng,
      address,
      isTiming: 0,
      timing: '',
      pickUser: '',
      releasedAt: schedule.now() - (at + 1) * 5 * HOUR,
      forwardNum: (at * 37) % 90,
      earlierLikes: ((at + 1) * 7919) % 23_000,
    }
  }),
)

export const videoComments = table<VideoCommentRecord>('videoComments', ({ db, schedule }) => {
  const people = [4, 5, 6, 7, 8, 9, 10, 11, 12, demoUser.buyer, demoUser.seller]
  const comments: VideoCommentRecord[] = []
  const add = (comment: Omit<VideoCommentRecord, 'id'>) => {
    comments.push({ id: comments.length + 1, ...comment })
    return comments.length
  }
  for (const { id: videoId, userId: author, releasedAt, watchPermi } of db(videos).list(isDemoVideo)) {
    const viewers = people.filter((id) => id !== author)
    // The first video has several pages of comments, private videos have none.
    const count = videoId === 1 ? 26 : watchPermi === 1 ? 0 : (videoId * 5) % 9
    const texts = demoCommentsOn(demoVideos[videoId - 1]!.clip, videoId - 1)
    for (const [at, [content, answer]] of texts.slice(0, count).entries()) {
      const userId = viewers[(videoId + at) % viewers.length]!
      const createdAt = Math.min(schedule.now() - 60_000, releasedAt + ((at + 1) * HOUR) / 8)
      const threadId = add({ videoId, userId, content, threadId: 0, answeredUserId: 0, createdAt })
      if (at % 3) continue
      add({ videoId, userId: author, content: answer, threadId, answeredUserId: userId, createdAt: createdAt + 30_000 })
      const thanks = content.endsWith('？') ? '好的，谢谢！' : '哈哈，说得对'
      if (at % 2) add({ videoId, userId, content: thanks, threadId, answeredUserId: author, createdAt: createdAt + 45_000 })
    }
  }
  return comments
})
