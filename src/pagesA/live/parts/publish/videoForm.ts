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

/** What a draft holds takes the place of what was typed; the goods stay. */
export const readDraft = (draft: ShortVideo): Partial<ShortVideoForm> =>
  Object.fromEntries(fields.map((field) => [field, draft[field] ?? emptyForm[field]]))

export const audiences: Record<ShortVideoForm['watchPermi'], string> = {
  0: '全部人可见',
  1: '仅自己可见',
  2: '关注可见',
  3: '互关可见',
}

/** A path on the device says nothing to anybody else. */
export const isOnServer = (address: string) => /^(https?:\/)?\//.test(address)
