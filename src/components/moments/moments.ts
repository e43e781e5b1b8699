import { praiseMoment, type Moment, type MomentComment, type MomentInfo } from '@/api/moments'
import { readJsonText } from '@/core/jsonText'
import { succeeds, type ApiRows } from '@/core/request'
import { toast } from '@/kit/feedback'

/** A moment with its content parsed. */
export interface ParsedMoment extends Omit<Moment, 'info' | 'pic' | 'video'> {
  pictures: string[]
  video: string
}

/** Lists contain the content twice: as JSON text in `info`, and in separate fields. */
export function readMoment({ info, pic, video, ...moment }: Moment): ParsedMoment {
  const content = readJsonText<Partial<MomentInfo>>(info)
  const pictures = content?.pic ?? readJsonText<string[]>(pic)
  return {
    ...moment,
    text: moment.text ?? content?.text,
    pictures: Array.isArray(pictures) ? pictures.filter(Boolean) : [],
    video: content?.video || video || '',
  }
}

/** Loads moments for `usePagedList`. */
export async function loadMoments(request: Promise<ApiRows<Moment>>) {
  const reply = await request
  return { ...reply, rows: (reply.rows ?? []).map(readMoment) }
}

/** Any value counts as a like, except an empty one and the text "0". */
export const isLikedComment = ({ isEvaluate }: Pick<MomentComment, 'isEvaluate'>) => !!isEvaluate && isEvaluate !== '0'

export function setLiked(moment: ParsedMoment, isLiked: boolean) {
  moment.isPraise = isLiked ? 1 : 0
  moment.praiseNumber = Math.max(0, Number(moment.praiseNumber ?? 0) + (isLiked ? 1 : -1))
}

/** Likes a moment, or takes the like back, and shows the server's message. */
export async function toggleLike(moment: ParsedMoment) {
  const change = praiseMoment({ momentsId: moment.id })
  if (!(await succeeds(change))) return
  setLiked(moment, !Number(moment.isPraise))
  toast((await change).msg, 1500)
}
