/** The application to open a shop, the same for takeout and life services. */
import type { RegionNode } from '@/api/addresses'
import type { OwnerPapers } from '@/api/shops'
import type { Amount } from '@/api/values'
import type { FormRule } from '@/components/form/formCheck'
import { accountRules, newOwnerPapers, ownerRules } from '@/components/shopApplication/ownerPapers'
import type { Id } from '@/core/request'

export type Region = readonly (Pick<RegionNode, 'name'> & { id?: Id | null })[]

export interface Application extends OwnerPapers {
  licences: readonly string[]
  certificates: readonly string[]
  businessName: string
  /** The kind of shop: one of the `kinds` of its `ApplicationSide`. */
  kind: number | string
  region: Region
  address: string
  latitude: Amount
  longitude: Amount
  brief?: string
}

export const newApplication = (): Application => ({
  ...newOwnerPapers(),
  licences: [],
  certificates: [],
  businessName: '',
  kind: '',
  region: [],
  address: '',
  latitude: '',
  longitude: '',
})

export const applicationRules = ({ needsDistrict }: { needsDistrict: boolean }): FormRule<Application>[] => [
  ['licences', '请上传营业执照照片'],
  ['certificates', '请上传店铺资质'],
  ...ownerRules('法人'),
  ['businessName', '店铺名称不能为空'],
  ['kind', '店铺类型不能为空'],
  ['region', '经营地址不能为空'],
  ['region', '经营地址不能为空', (region: Region) => !needsDistrict || !!region[2]?.id],
  ['address', '详细地址不能为空'],
  ...accountRules(),
]
