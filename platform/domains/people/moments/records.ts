import { demoPictures } from '../../../demoPictures'
import { table } from '../../../records'
import { clipFiles, type ShortVideoClip } from '../../live/records/clips'
import { demoUser } from '../records'

export interface MomentRecord {
  id: number
  userId: number
  text: string
  pictures: string[]
  video: string
  posterUrl: string
  address: string
  isPrivate: boolean
  /** Others see it from then on. */
  releasedAt: number
}

export interface MomentCommentRecord {
  id: number
  momentId: number
  userId: number
  text: string
  /** The comment on the moment under which it stands, and whom it answers; 0 when it is itself one. */
  threadId: number
  answeredUserId: number
  createdAt: number
}

/** What a user has begun to write. The id is the user's. */
export interface MomentDraft {
  id: number
  /** The form as it was sent. */
  form: Record<string, unknown>
}

const HOUR = 3600_000
const { dishes, houses, rooms, goods } = demoPictures

interface DemoMoment {
  by: number
  text: string
  pictures?: string[]
  clip?: ShortVideoClip
  isPrivate?: true
}

/** The newest last. */
const demoMoments: DemoMoment[] = [
  { by: demoUser.seller, text: '周末的西湖', clip: 'lake' },
  { by: 4, text: '番茄牛腩炖了两个小时，值得。#家常菜', pictures: dishes.slice(0, 3) },
  { by: demoUser.buyer, text: '第一次登顶！@周小棠 下次一起。', clip: 'hiking' },
  { by: 6, text: '它把毛线球拆了，然后看着我。#猫咪日常', clip: 'cat' },
  { by: 7, text: '老家具翻新完成，放在窗边正好。', pictures: rooms.slice(2, 6) },
  { by: 8, text: '火车经过向日葵田的那一分钟。', clip: 'train' },
  { by: demoUser.seller, text: '店里上新了，今天下单的都送小礼物。#新品', pictures: goods.home.slice(0, 6) },
  { by: 9, text: '阳台的花全开了。', pictures: houses.slice(0, 2) },
  { by: 10, text: '有人一起喝茶吗？', pictures: goods.drinks.slice(4, 7) },
  { by: demoUser.buyer, text: '给自己的备忘：周五体检，别吃早饭。', isPrivate: true },
  { by: 11, text: '新舞练了一周，终于不踩自己的脚了。', clip: 'dancing' },
  { by: 12, text: '这家店的拉面，我能连吃三天。@林夏 说她也能。', pictures: dishes.slice(6, 15) },
  { by: 5, text: '夜骑二十公里，风是甜的。#夜骑', clip: 'cycling' },
  { by: 13, text: '看海。', clip: 'beach' },
  { by: 4, text: '问：一个人吃火锅，点几个菜合适？' },
  { by: 6, text: '两只猫终于肯睡一张垫子了。', pictures: goods.pets.slice(0, 4) },
  { by: demoUser.seller, text: '谢谢@陈默 送来的橙子，甜！', pictures: goods.fresh.slice(8, 9) },
  { by: 8, text: '下一站去哪里，你们来投票。' },
] // prettier-ignore

export const moments = table<MomentRecord>('moments', ({ schedule }) =>
  demoMoments.map(({ by, text, pictures = [], clip, isPrivate = false }, at) => {
    const film = clip && clipFiles(clip)
    return {
      userId: by,
      text,
      pictures,
      video: film?.videoUrl ?? '',
      posterUrl: film?.posterUrl ?? '',
      address: at % 3 ? '' : '浙江省杭州市',
      isPrivate,
      releasedAt: schedule.now() - (demoMoments.length - at) * 7 * HOUR,
    }
  }),
)

const remarks = ['拍得真美', '羡慕了', '下次带上我', '哈哈哈哈太真实了', '求地址！', '周末愉快呀', '学到了，谢谢分享']

export const momentComments = table<MomentCommentRecord>('momentComments', ({ db }) =>
  db(moments)
    .list(({ id, isPrivate }) => id <= demoMoments.length && !isPrivate)
    .flatMap(({ id, userId, releasedAt }) => {
      const writers = [4, 5, 6, 7, 8, 9, 10, 11].filter((writer) => writer !== userId).slice(id % 4, (id % 4) + (id % 5))
      return writers.map((writer, at) => ({
        momentId: id,
        userId: writer,
        text: remarks[(id + at) % remarks.length]!,
        threadId: 0,
        answeredUserId: 0,
        createdAt: releasedAt + ((at + 1) * HOUR) / 2,
      }))
    })
    .flatMap((comment, at, all) => {
      // Every third is answered by the moment's author.
      const id = at + 1
      const author = db(moments).need(comment.momentId, '').userId
      if (at % 3) return [{ id, ...comment }]
      const answer = {
        ...comment,
        id: all.length + id,
        userId: author,
        text: '谢谢喜欢～',
        threadId: id,
        answeredUserId: comment.userId,
        createdAt: comment.createdAt + HOUR / 4,
      }
      return [{ id, ...comment }, answer]
    }),
)

export const momentDrafts = table<MomentDraft>('momentDrafts')

export const momentTopics = ['家常菜', '猫咪日常', '新品', '夜骑', '周末去哪儿', '好物分享', '读书笔记', '旅行']
