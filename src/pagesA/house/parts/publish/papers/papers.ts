/** The owner's documents that a listing needs, and their uploads. */
import { reactive, toRaw } from 'vue'
import type { FormRule } from '@/components/form/formCheck'
import { dropItems, type PersistentRun } from '@/components/media/upload/uploadItem'
import type { HouseOwnerPapers } from '@/api/houseReleases'
import type { OwnerPapers } from '../listingDraft'

interface Paper {
  field: keyof HouseOwnerPapers
  text: string
  /** Message when the document is missing. */
  missing: string
  sample?: string
}

const sample = (number: string) => `/static/house/mine_certify_photo${number}.png`

/** Proof of the owner's identity, by type of document. */
export const identityPapers: Record<number, Paper[]> = {
  1: [
    { field: 'ownerIdFrontImg', text: '身份证人像面', missing: '请上传产权人身份证人像面', sample: sample('01') },
    { field: 'ownerIdBackImg', text: '身份证国徽面', missing: '请上传产权人身份证国徽面', sample: sample('02') },
  ],
  2: [{ field: 'hukoubookletImg', text: '拍摄常住人口登记卡', missing: '请上传产权人常住人口登记卡', sample: sample('11') }],
  3: [{ field: 'passportImg', text: '拍摄护照个人信息页', missing: '请上传产权人护照个人信息页', sample: sample('12') }],
}

/** Proof of ownership: the deed (1) or other documents (2). */
export const deedPapers: Record<number, Paper[]> = {
  1: [
    { field: 'houseBookIndexPageImg', text: '房本原件首页', missing: '请上传房本原件首页', sample: sample('08') },
    { field: 'houseBookInfoPageImg', text: '房本原件信息页', missing: '请上传房本原件信息页', sample: sample('13') },
  ],
  2: [
    {
      field: 'otherInfoImg',
      text: '上传加盖银行公章的房本复印件\\银行抵押合同\\其他材料',
      missing: '请上传加盖银行公章的房本复印件、银行抵押合同、其他材料',
    },
  ],
}

/** The kind whose documents are complete, else one that has been started, else the first. */
export function initialKind(kinds: Record<number, Paper[]>, papers: OwnerPapers): number {
  const isThere = ({ field }: Paper) => !!papers[field]
  const all = Object.entries(kinds)
  const [kind] = all.find(([, boxes]) => boxes.every(isThere)) ?? all.find(([, boxes]) => boxes.some(isThere)) ?? all[0]!
  return Number(kind)
}

export const toRules = (papers: readonly Paper[]): FormRule<OwnerPapers>[] => papers.map(({ field, missing }) => [field, missing])

type Uploads = Partial<Record<Paper['field'], PersistentRun>>
const uploads = new WeakMap<OwnerPapers, Uploads>()

/** The upload of one document. Its URL is stored with the owner's other documents, whichever page is open by then. */
export function uploadOf(papers: OwnerPapers, field: Paper['field']): PersistentRun {
  const own = uploads.get(toRaw(papers)) ?? {}
  uploads.set(toRaw(papers), own)
  return (own[field] ??= reactive<PersistentRun>({
    items: [],
    isRunning: false,
    receiveFiles: ([picture]) => (papers[field] = picture?.url),
  }))
}

/** Called when the user leaves the listing form. */
export function dropUploads(papers: OwnerPapers) {
  for (const { items } of Object.values(uploads.get(toRaw(papers)) ?? {})) dropItems(items.splice(0))
}
