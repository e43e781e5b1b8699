import type { ShortVideo, ShortVideoForm } from '@/api/shortVideos'

export const emptyForm: Required<ShortVideoForm> = {
  videoUrl: '',
  posterUrl: '',
  title: '',
  description: '',
  videoClassId: '',
  videoTopicId: '',
  pickUser: '',
  watchPermi: 0,
  commentPermi: 0,
  isTiming: 0,
  timing: '',
  lat: '',
  lng: '',
  address: '',
  prodId: '',
}

const fields = Object.keys(emptyForm).filter((field) => field !== 'prodId') as Exclude<keyof ShortVideoForm, 'prodId'>[]

/** The form fields of a draft. Empty ones also replace what was typed. The goods are not part of a draft. */
export const readDraft = (draft: ShortVideo): Partial<ShortVideoForm> =>
  Object.fromEntries(fields.map((field) => [field, draft[field] ?? emptyForm[field]]))

export const audiences: Record<ShortVideoForm['watchPermi'], string> = {
  0: '全部人可见',
  1: '仅自己可见',
  2: '关注可见',
  3: '互关可见',
}

/** False for an address on this device, such as a blob URL, which works nowhere else. */
export const isOnServer = (address: string) => /^(https?:\/)?\//.test(address)
