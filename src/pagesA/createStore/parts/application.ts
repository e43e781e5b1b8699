/** What a store application asks of a person and of a company. */
import type { RegionNode } from '@/api/addresses'
import type { StoreApplicationForm } from '@/api/shops'
import { regionText } from '@/components/address/region'
import { isIdNumber, isMobileNumber, type FormRule } from '@/components/form/formCheck'
import type { Id } from '@/core/reply'

export type Applicant = 'person' | 'business'

/** Anyone who is not a person ("1") is a company. */
export const applicantOf = ({ businessTypeId }: Pick<StoreApplicationForm, 'businessTypeId'>): Applicant =>
  Number(businessTypeId) === 1 ? 'person' : 'business'

export const newApplication = (businessTypeId: '1' | '2'): StoreApplicationForm => ({
  businessTypeId,
  storeOwer: '',
  storeOwerCard: '',
  phone: '',
  licenseLegalIdcardImageId: '',
  licenseLegalIdcardImage2Id: '',
  licenseImageId: '',
  businessName: '',
  storeType: '',
  businessNature: '',
  licenseBusinessScope: '',
  licenseCAddress: '',
  provinceId: '',
  cityId: '',
  areaId: '',
  regionId: '',
  licenseAddress: '',
  bankName: '',
  bankAccountName: '',
  bankCAccount: '',
  bankAccountPermit: '',
})

const rulesFor = (owner: string): FormRule<StoreApplicationForm>[] => [
  ['licenseLegalIdcardImageId', '请上传身份证正面照片'],
  ['licenseLegalIdcardImage2Id', '请上传身份证反面照片'],
  ['storeOwer', `${owner}姓名不能为空`],
  ['storeOwerCard', `${owner}身份证号不能为空`],
  ['storeOwerCard', '身份证号格式不正确', isIdNumber],
  ['phone', '联系方式不能为空'],
  ['phone', '手机号格式不正确', isMobileNumber],
  ['businessName', '店铺名称不能为空'],
  ['storeType', '店铺类型不能为空'],
  ['licenseBusinessScope', '经营范围不能为空'],
  ['licenseCAddress', '经营地址不能为空'],
  ['regionId', '请选择所属区域'],
  ['licenseAddress', '详细地址不能为空'],
  ['bankName', '开户行银行名称不能为空'],
  ['bankAccountName', '开户名称不能为空'],
  ['bankCAccount', '银行卡号不能为空'],
]

export const applicationRules: Record<Applicant, readonly FormRule<StoreApplicationForm>[]> = {
  person: rulesFor('店主'),
  business: [['licenseImageId', '请上传营业执照照片'], ...rulesFor('法人'), ['bankAccountPermit', '开户许可证不能为空']],
}

/** Which level of its address a store belongs to. */
export type RegionLevel = 'provinceId' | 'cityId' | 'areaId'
export const regionLevels: { value: RegionLevel; text: string }[] = [
  { value: 'provinceId', text: '省' },
  { value: 'cityId', text: '市' },
  { value: 'areaId', text: '区' },
]

/** A new business address renews the store's region. Where no level shows as chosen, it is asked for again. */
export function addressFields(path: readonly RegionNode[], level: RegionLevel | '') {
  const [provinceId, cityId, areaId]: (Id | undefined)[] = path.map(({ id }) => id)
  const ids = { provinceId: provinceId ?? '', cityId: cityId ?? '', areaId: areaId ?? '' }
  return { licenseCAddress: regionText(path), ...ids, regionId: level ? ids[level] : '' }
}

const asText = (id: Id | null | undefined) => String(id ?? '')

/** What is sent: with the form go all further fields of an earlier application. */
export const toSentApplication = (form: StoreApplicationForm): StoreApplicationForm =>
  applicantOf(form) === 'business'
    ? form
    : {
        ...form,
        storeType: asText(form.storeType),
        businessNature: asText(form.businessNature),
        licenseBusinessScope: asText(form.licenseBusinessScope),
      }
