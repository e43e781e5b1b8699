/*
 * Holds the tables for moments, comments and drafts, and fills the first two with demo data.
 * `demoMoments` is the single source: `moments` turns each entry into a record, and
 * `momentComments` then splits the `remarks` of the same entry into comments and replies. That
 * second step finds an entry by the moment's id, so ids must follow the order of the list,
 * starting at 1. Times count back from the current time, so the data never looks old.
 */
import { demoPictures, largePicturePath } from '../../../demoPictures'
import { table } from '../../../records'
import { clipFiles, type ShortVideoClip } from '../../live/records/clips'
import { demoUser } from '../records'

export interface MomentRecord {
  id: number
  userId: number
  text: string
  pictures: string[]
  /**
   * An empty string when the moment has no video; the same goes for `posterUrl`.
   */
  video: string
  posterUrl: string
  address: string
  isPrivate: boolean
  /** Others can see it from this time on. */
  releasedAt: number
}

export interface MomentCommentRecord {
  id: number
  momentId: number
  userId: number
  text: string
  /** For replies: the top-level comment above it, and the user it answers. Both are 0 for a top-level comment. */
  threadId: number
  answeredUserId: number
  createdAt: number
}

/** A user's unpublished moment. Its id is the user's. */
export interface MomentDraft {
  id: number
  /** The form as it was sent. */
  form: Record<string, unknown>
}

const HOUR = 3600_000
const dish = (name: string) => largePicturePath(`/static/demo/takeout/${name}.png`)
const { rooms, goods } = demoPictures
const cats = '/static/demo/moments/cats.png'

interface DemoMoment {
  by: number
  text: string
  pictures?: string[]
  /**
   * Supplies both the video and its poster.
   */
  clip?: ShortVideoClip
  isPrivate?: true
  /** Comments by others, separated by "|". After ">" comes the author's reply, if it is not the usual thanks. */
  remarks?: string
}

/** Newest last. */
const demoMoments: DemoMoment[] = [
  { by: demoUser.seller, text: '周末的西湖', clip: 'lake', remarks: '拍得真美' },
  {
    by: 4,
    text: '番茄牛腩炖了两个小时，值得。#家常菜',
    pictures: [dish('rice-tomato-beef')],
    remarks: '求做法|两个小时，有耐心！',
  },
  { by: demoUser.buyer, text: '第一次登顶！@周小棠 下次一起。', clip: 'hiking', remarks: '恭喜登顶！|下次带上我|腿还好吗？' },
  {
    by: 6,
    text: '它把毛线球拆了，然后看着我。#猫咪日常',
    clip: 'cat',
    remarks: '哈哈哈哈太真实了|我家那只也这样|毛线球做错了什么|它好可爱',
  },
  { by: 7, text: '老椅子翻新完成，放在窗边正好。', pictures: [rooms[3]!] },
  { by: 8, text: '火车经过向日葵田的那一分钟。', clip: 'train', remarks: '坐的是哪一趟车？' },
  {
    by: demoUser.seller,
    text: '店里上新了，今天下单的都送小礼物。#新品',
    pictures: goods.home.slice(0, 6),
    remarks: '已经下单了|小礼物好可爱',
  },
  { by: 9, text: '阳台的花全开了。', pictures: [clipFiles('garden').posterUrl], remarks: '求养花秘诀|几天浇一次水？|开得真好' },
  { by: 10, text: '有人一起喝茶吗？', pictures: goods.drinks.slice(5, 7), remarks: '我来！|几点？在哪里？|茶壶真好看|周末愉快呀' },
  { by: demoUser.buyer, text: '给自己的备忘：周五体检，别吃早饭。', isPrivate: true },
  { by: 11, text: '新舞练了一周，终于不踩自己的脚了。', clip: 'dancing', remarks: '想看现场' },
  {
    by: 12,
    text: '这家店的拉面，我能连吃三天。@林夏 说她也能。',
    pictures: [dish('noodles-ramen'), dish('noodles-miso')],
    remarks: '看着就好吃|求地址！',
  },
  { by: 5, text: '骑了二十公里，风是甜的。#骑行', clip: 'cycling', remarks: '从哪里出发？|羡慕了|下次带上我' },
  { by: 13, text: '看海。', clip: 'beach', remarks: '海边风大吗？|拍得真美|狗狗好开心|替我也看一眼' },
  { by: 4, text: '问：一个人吃火锅，点几个菜合适？' },
  { by: 6, text: '两只猫终于肯睡一张垫子了。', pictures: [cats], remarks: '太治愈了' },
  { by: demoUser.seller, text: '谢谢@陈默 送来的橙子，甜！', pictures: goods.fresh.slice(8, 9), remarks: '看着就甜|哪里买的？' },
  { by: 8, text: '下一站去哪里，你们来投票。', remarks: '海边！>记下了，海边一票。|去山里吧|坐火车去' },
]

/**
 * Entries are 7 hours apart. With 18 of them, the first was released 126 hours ago and the last 7
 * hours ago, so none lies in the future. Every third entry, from the first on, gets an address.
 */
export const moments = table<MomentRecord>('moments', ({ schedule }) =>
  demoMoments.map(({ by, text, pictures = [], clip, isPrivate = false }, at) => {
    const files = clip && clipFiles(clip)
    return {
      userId: by,
      text,
      pictures,
      video: files?.videoUrl ?? '',
      posterUrl: files?.posterUrl ?? '',
      address: at % 3 ? '' : '浙江省杭州市',
      isPrivate,
      releasedAt: schedule.now() - (demoMoments.length - at) * 7 * HOUR,
    }
  }),
)

/**
 * Built in two passes: the first lists the remarks of all moments in one row, the second numbers
 * them and adds replies. Numbering needs the full list, because reply ids start after the last
 * remark. The filter on `id` keeps the lookup in `demoMoments` within range.
 */
export const momentComments = table<MomentCommentRecord>('momentComments', ({ db }) =>
  db(moments)
    .list(({ id }) => id <= demoMoments.length)
    .flatMap(({ id, userId, releasedAt }) => {
      // Leaves out the author, then skips up to three writers so that moments don't all start with
      // the same one. Moment 2 is by user 4, so 5 to 11 remain, two are skipped, and 7 and 8 write
      // its two remarks. At least four writers are left, so a moment can have at most four
      // remarks.
      const writers = [4, 5, 6, 7, 8, 9, 10, 11].filter((writer) => writer !== userId).slice(id % 4)
      const { remarks } = demoMoments[id - 1]!
      return (remarks?.split('|') ?? []).map((remark, at) => ({
        momentId: id,
        userId: writers[at]!,
        remark: remark.split('>'),
        createdAt: releasedAt + ((at + 1) * HOUR) / 2,
      }))
    })
    .flatMap(({ remark: [text = '', answer = '谢谢喜欢～'], ...comment }, at, all) => {
      // The author replies to every third comment.
      const id = at + 1
      // Comments 1, 4, 7 and so on get a reply. With 36 remarks, the reply to comment 1 has id 37
      // and that to comment 34 has id 70. An answer after ">" shows only if its remark falls on
      // such a place, so adding remarks earlier in the list can hide it.
      const topLevelComment = { ...comment, id, text, threadId: 0, answeredUserId: 0 }
      if (at % 3) return [topLevelComment]
      return [
        topLevelComment,
        {
          ...comment,
          id: all.length + id,
          userId: db(moments).need(comment.momentId, '').userId,
          text: answer,
          threadId: id,
          answeredUserId: comment.userId,
          createdAt: comment.createdAt + HOUR / 4,
        },
      ]
    }),
)

/**
 * Starts empty and holds a row only for users with a saved draft.
 */
export const momentDrafts = table<MomentDraft>('momentDrafts')

/**
 * The endpoint for topics uses the position plus 1 as the id, so new topics belong at the end to
 * keep the existing ids.
 */
export const momentTopics = ['家常菜', '猫咪日常', '新品', '骑行', '周末去哪儿', '好物分享', '读书笔记', '旅行']
