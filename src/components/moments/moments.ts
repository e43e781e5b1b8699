import { praiseMoment, type Moment, type MomentComment, type MomentInfo } from '@/api/moments'
import { readJsonText } from '@/core/jsonText'
import { isTaken, type ApiRows } from '@/core/request'
import { toast } from '@/kit/feedback'

/** A moment whose content has been read. */
export interface ShownMoment extends Omit<Moment, 'info' | 'pic' | 'video'> {
  pictures: string[]
  video: string
}

/** Lists carry the content twice: as one text, and its parts beside it. */
export function readMoment({ info, pic, video, ...moment }: Moment): ShownMoment {
  const content = readJsonText<Partial<MomentInfo>>(info)
  const pictures = content?.pic ?? readJsonText<string[]>(pic)
  return {
    ...moment,
    text: moment.text ?? content?.text,
    pictures: Array.isArray(pictures) ? pictures.filter(Boolean) : [],
    video: content?.video || video || '',
  }
}

/** For `usePagedList`. */
export async function loadMoments(question: Promise<ApiRows<Moment>>) {
  const reply = await question
  return { ...reply, rows: (reply.rows ?? []).map(readMoment) }
}

/** Whatever marks a like counts, but not the text "0". */
export const isLikedComment = ({ isEvaluate }: Pick<MomentComment, 'isEvaluate'>) => !!isEvaluate && isEvaluate !== '0'

export function setPraise(moment: ShownMoment, isPraised: boolean) {
  moment.isPraise = isPraised ? 1 : 0
  moment.praiseNumber = Math.max(0, Number(moment.praiseNumber ?? 0) + (isPraised ? 1 : -1))
}

/** Gives the like or takes it back, each tap once, and tells what the server says. */
export async function praise(moment: ShownMoment) {
  const change = praiseMoment({ momentsId: moment.id })
  if (!(await isTaken(change))) return
  setPraise(moment, !Number(moment.isPraise))
  toast((await change).msg, 1500)
}
