/** The texts of the notices in the message centre, and the page that each one opens. */
import { nav } from '@/kit/nav'
import type { LogisticsTrace } from '@/api/afterSales'
import { listChatMessages, type ChatMessage, type SystemNotice } from '@/api/messages'
import { courierCompanyName, traceStateInfo } from '@/core/couriers'
import { needReply, type Id } from '@/core/reply'

export interface ParcelNotice {
  store?: { storePic: string; storeName: string }
  /** Has no trace until a courier has collected the parcel. */
  trans?: { lastResult?: LogisticsTrace | null }
  products?: { orderId: Id; orderChildId: Id; address: string; skuPic: string }[]
}

export interface AfterSaleNotice {
  orderId: Id
  refund: string
  goodsInfo?: { skuName: string; skuPic: string }
  serveSchedule: unknown
}

/** A message with its parsed content. Null if that is damaged, which only affects this notice. */
export type Notice<Content> = ChatMessage & { notice: Content | null }

function readContent<Content>(message: ChatMessage): Notice<Content> {
  try {
    const { content } = message
    return { ...message, notice: typeof content === 'string' ? JSON.parse(content) : content }
  } catch {
    return { ...message, notice: null }
  }
}

export const listNotices =
  <Content>(msgType: 2 | 3) =>
  async (pageNum: number, pageSize: number) => {
    const { rows, total } = await needReply(listChatMessages({ msgType }, pageNum, pageSize))
    return { rows: (rows ?? []).map((message) => readContent<Content>(message)), total }
  }

/** The `NoticeCard` props for a parcel. */
export function describeParcel({ store, trans, products }: ParcelNotice, createTime: string) {
  const trace = trans?.lastResult
  const first = products?.[0]
  return {
    from: store?.storeName,
    fromPicture: store?.storePic,
    time: trace?.data?.[0]?.time ?? createTime,
    headline: traceStateInfo(Number(trace?.state)).name,
    details: { 物流公司: courierCompanyName(trace?.com ?? ''), 收货地址: first?.address },
    picture: first?.skuPic,
  }
}

const steps: Record<string, string> = { 1: '提交申请', 2: '商家审核', 3: '商家收货', 4: '商家处理', 5: '完成' }

/** The server sends the step as a string. Anything else counts as cancelled. */
export const afterSaleStepText = (step: unknown) => (typeof step === 'string' && Object.hasOwn(steps, step) ? steps[step]! : '取消')

/** The `NoticeCard` props for an after-sales case. */
export const describeCase = ({ refund, goodsInfo, serveSchedule }: AfterSaleNotice, { createTime, msg }: ChatMessage) => ({
  from: refund,
  fromPicture: '/static/icon/msg_insurance.png',
  time: createTime,
  headline: msg,
  details: { 包裹信息: goodsInfo?.skuName, 售后进度: afterSaleStepText(serveSchedule) },
  picture: goodsInfo?.skuPic,
})

interface NoticeKind {
  icon: 'like' | 'comment' | 'share' | 'collect' | 'describe'
  text: string
  /** The text below: the title of the video or post, or the user's own comment. */
  about?: 'videoTitle' | 'oldContent'
  opens: 'video' | 'post' | 'user'
}

const kinds: Record<number, NoticeKind> = {
  1: { icon: 'like', text: '点赞了你的视频', about: 'videoTitle', opens: 'video' },
  2: { icon: 'comment', text: '评论了你的视频', about: 'videoTitle', opens: 'video' },
  3: { icon: 'share', text: '转发了你的视频', about: 'videoTitle', opens: 'video' },
  4: { icon: 'collect', text: '收藏了你的视频', about: 'videoTitle', opens: 'video' },
  5: { icon: 'like', text: '点赞了你的评论', about: 'oldContent', opens: 'video' },
  6: { icon: 'comment', text: '回复了你的评论', about: 'oldContent', opens: 'video' },
  7: { icon: 'like', text: '点赞了你的动态', about: 'videoTitle', opens: 'post' },
  8: { icon: 'comment', text: '评论了你的动态', about: 'videoTitle', opens: 'post' },
  9: { icon: 'like', text: '点赞了你的评论', about: 'oldContent', opens: 'post' },
  10: { icon: 'comment', text: '回复了你的评论', about: 'oldContent', opens: 'post' },
  11: { icon: 'describe', text: '关注了你', opens: 'user' },
}

export const kindOf = ({ type }: Pick<SystemNotice, 'type'>): NoticeKind | undefined => kinds[type]

export function openSystemNotice(notice: SystemNotice) {
  const { videoId, commentId, evaluateId, userId } = notice
  const opens = kindOf(notice)?.opens
  if (opens === 'video') nav.push('/pagesA/live/shortVideoDetailPage/index', { ids: videoId, commentId: commentId || undefined })
  else if (opens === 'post') nav.push('/pagesA/dynamics/detail', { ids: videoId, commentId: evaluateId || commentId || undefined })
  else nav.push('/pagesA/otherMainPage/index', { userId })
}
