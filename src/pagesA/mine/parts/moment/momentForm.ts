import type { Moment, MomentDraft, MomentForm, MomentInfo } from '@/api/moments'
import { toTimestamp } from '@/core/dates'
import { readJsonText } from '@/core/jsonText'
import { splitPictures } from '@/core/pictures'
import { globalStore } from '@/core/store'
import type { PageQuery } from '@/kit/nav'

export type MomentKind = 'picture' | 'video'

/** The form, with state that only the page needs. The store keeps it while the map is open. */
export interface MomentFormState {
  form: MomentForm
  kind: MomentKind
  /** The feed to return to after publishing. */
  formPage: string
}

type StoredForm = MomentForm & { formPage: string }

/** The form that is kept while the map is open. */
export const storedMoment = {
  get form() {
    return globalStore.skipNumber.releaseStatus as StoredForm | undefined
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

/** The form as described by the page's query, or as it was kept for the map. */
export function openForm(query: PageQuery, stored?: StoredForm): MomentFormState {
  if (query.type && stored) {
    const { formPage, typeFlag = 'picture', ...form } = stored
    // Leaving the map without a choice clears the address.
    const address = (query.type === '1' ? query.addressParams : query.city) ?? ''
    return { form: { ...form, typeFlag, address }, kind: typeFlag, formPage }
  }
  const form = emptyForm()
  form.infoDto.pic = splitPictures(query.urlList)
  if (query.video) form.infoDto.video = query.video
  return { form, kind: query.typeFlag === 'video' ? 'video' : 'picture', formPage: query.formPage ?? '' }
}

export const toStoredForm = ({ form, kind, formPage }: MomentFormState): StoredForm => ({ ...form, typeFlag: kind, formPage })

/** Converts a saved draft into a form that replaces the whole current one. */
export function readDraft({ info, ...draft }: MomentDraft): Pick<MomentFormState, 'form' | 'kind'> {
  const { text = '', pic, video = '' } = readJsonText<Partial<MomentInfo>>(info) ?? {}
  const infoDto = { text, pic: pic ?? [], video }
  return { form: { ...emptyForm(), ...draft, timing: draft.timing || '', infoDto }, kind: video ? 'video' : 'picture' }
}

/** The content of the form as a string, to detect changes. */
export const serialiseMoment = (form: MomentForm) => JSON.stringify({ ...emptyForm(), ...form, typeFlag: undefined })

/** Returns what is missing, as a message for the user, or an empty string. */
export function findMomentError({ posterUrl, topic, infoDto }: MomentForm, kind: MomentKind): string {
  if (kind === 'video' && !posterUrl) return '请上传视频封面'
  return posterUrl || topic || infoDto.text || infoDto.pic.length || infoDto.video ? '' : '请填写内容'
}

/** How far the phone's clock may be ahead of the server's. */
const MAX_CLOCK_DIFFERENCE_MS = 60_000

/** Whether the moment was published from this form. An older one with the same text doesn't count. */
export function isPublishedMoment({ info, createTime }: Moment, { topic, infoDto }: MomentForm, sentAt: number): boolean {
  const { text = '', pic = [], video = '' } = readJsonText<Partial<MomentInfo>>(info) ?? {}
  // The server makes the title the first line of the text.
  const expectedText = [topic, infoDto.text.trim()].filter(Boolean).join('\n')
  return (
    text === expectedText &&
    pic.join() === infoDto.pic.join() &&
    video === infoDto.video &&
    toTimestamp(createTime) >= sentAt - MAX_CLOCK_DIFFERENCE_MS
  )
}
