import type { Moment, MomentDraft, MomentForm, MomentInfo } from '@/api/moments'
import { readTime } from '@/core/dates'
import { readJsonText } from '@/core/jsonText'
import { splitPictures } from '@/core/pictures'
import { globalStore } from '@/core/store'
import type { PageQuery } from '@/kit/nav'

export type MomentKind = 'picture' | 'video'

/** The form with what only the page needs: on the way to the map and back it is kept in the store. */
export interface KeptForm {
  form: MomentForm
  kind: MomentKind
  /** The feed to which the moment leads back. */
  formPage: string
}

type FlatForm = MomentForm & { formPage: string }

/** What waits for the way back from the map. */
export const keptMoment = {
  get form() {
    return globalStore.skipNumber.releaseStatus as FlatForm | undefined
  },
  set form(releaseStatus) {
    globalStore.skipNumber = { ...globalStore.skipNumber, releaseStatus }
  },
}

const emptyForm = (): MomentForm => ({
  status: 1,
  address: '',
  infoDto: { text: '', pic: [], video: '' },
  posterUrl: '',
  topic: '',
  pickUser: '',
  isTiming: 0,
  timing: '',
  isCache: '',
})

/** The form as the address opens it, or as it was left for the map. */
export function openForm(query: PageQuery, kept?: FlatForm): KeptForm {
  if (query.type && kept) {
    const { formPage, typeFlag = 'picture', ...form } = kept
    // Who leaves the map without a place has none.
    const address = (query.type === '1' ? query.addressParams : query.city) ?? ''
    return { form: { ...form, typeFlag, address }, kind: typeFlag, formPage }
  }
  const form = emptyForm()
  form.infoDto.pic = splitPictures(query.urlList)
  if (query.video) form.infoDto.video = query.video
  return { form, kind: query.typeFlag === 'video' ? 'video' : 'picture', formPage: query.formPage ?? '' }
}

export const keepForm = ({ form, kind, formPage }: KeptForm): FlatForm => ({ ...form, typeFlag: kind, formPage })

/** The saved draft in place of the whole form. */
export function readDraft({ info, ...draft }: MomentDraft): Pick<KeptForm, 'form' | 'kind'> {
  const { text = '', pic, video = '' } = readJsonText<Partial<MomentInfo>>(info) ?? {}
  const infoDto = { text, pic: pic ?? [], video }
  return { form: { ...emptyForm(), ...draft, timing: draft.timing || '', infoDto }, kind: video ? 'video' : 'picture' }
}

/** All that the moment says, to be compared. */
export const momentText = (form: MomentForm) => JSON.stringify({ ...emptyForm(), ...form, typeFlag: undefined })

/** Why the moment cannot go out yet, in words for the person. */
export function findMomentFault({ posterUrl, topic, infoDto }: MomentForm, kind: MomentKind): string {
  if (kind === 'video' && !posterUrl) return '请上传视频封面'
  return posterUrl || topic || infoDto.text || infoDto.pic.length || infoDto.video ? '' : '请填写内容'
}

/** How far the phone's clock may be ahead of the server's. */
const CLOCKS_DIFFER = 60_000

/** Whether this is the moment that the form has become. The same words from an earlier day are another one. */
export function isSentMoment({ info, createTime }: Moment, { topic, infoDto }: MomentForm, sentAt: number): boolean {
  const { text = '', pic = [], video = '' } = readJsonText<Partial<MomentInfo>>(info) ?? {}
  // The title has become the text's first line.
  const words = [topic, infoDto.text.trim()].filter(Boolean).join('\n')
  return text === words && pic.join() === infoDto.pic.join() && video === infoDto.video && readTime(createTime) >= sentAt - CLOCKS_DIFFER
}
