/** What somebody fills in to open a shop, the same for takeout and for the life services. */
import type { RegionNode } from '@/api/addresses'
import type { OwnerPapers } from '@/api/takeoutSeller'
import type { Amount } from '@/api/values'
import { isIdNumber, isMobileNumber, type FormRule } from '@/components/form/formCheck'
import type { Id } from '@/core/request'

export type Region = readonly (Pick<RegionNode, 'name'> & { id?: Id | null })[]

export interface Application extends OwnerPapers {
  licences: readonly string[]
  certificates: readonly string[]
  businessName: string
  /** What kind of shop it is: one of its side's `kinds`. */
  kind: number | string
  region: Region
  address: string
  latitude: Amount
  longitude: Amount
  brief?: string
}

export const newApplication = (): Application => ({
  licences: [],
  certificates: [],
  licenseLegalIdcardImageId: '',
  licenseLegalIdcardImage2Id: '',
  storeOwer: '',
  storeOwerCard: '',
  phone: '',
  businessName: '',
  kind: '',
  region: [],
  address: '',
  latitude: '',
  longitude: '',
  bankName: '',
  bankAccountName: '',
  bankCAccount: '',
  bankAccountPermit: '',
})

export const applicationRules = ({ needsDistrict }: { needsDistrict: boolean }): FormRule<Application>[] => [
  ['licences', '请上传营业执照照片'],
  ['certificates', '请上传店铺资质'],
  ['licenseLegalIdcardImageId', '请上传身份证正面照片'],
  ['licenseLegalIdcardImage2Id', '请上传身份证反面照片'],
  ['storeOwer', '法人姓名不能为空'],
  ['storeOwerCard', '法人身份证号不能为空'],
  ['storeOwerCard', '身份证号格式不正确', isIdNumber],
  ['phone', '联系方式不能为空'],
  ['phone', '手机号格式不正确', isMobileNumber],
  ['businessName', '店铺名称不能为空'],
  ['kind', '店铺类型不能为空'],
  ['region', '经营地址不能为空'],
  ['region', '经营地址不能为空', (region: Region) => !needsDistrict || !!region[2]?.id],
  ['address', '详细地址不能为空'],
  ['bankName', '开户行银行名称不能为空'],
  ['bankAccountName', '开户名称不能为空'],
  ['bankCAccount', '银行卡号不能为空'],
  ['bankAccountPermit', '开户许可证不能为空'],
]
