/** The form of a store application: its empty fields, its rules, and what is sent. */
import type { RegionNode } from '@/api/addresses'
import type { StoreApplicationForm } from '@/api/shops'
import { regionText } from '@/components/address/region'
import type { FormRule } from '@/components/form/formCheck'
import { accountRules, newOwnerPapers, ownerRules } from '@/components/shopApplication/ownerPapers'
import type { Id } from '@/core/reply'

export type Applicant = 'person' | 'business'

/** Type 1 is a person, all others are companies. */
export const applicantOf = ({ businessTypeId }: Pick<StoreApplicationForm, 'businessTypeId'>): Applicant =>
  Number(businessTypeId) === 1 ? 'person' : 'business'

export const newApplication = (businessTypeId: '1' | '2'): StoreApplicationForm => ({
  ...newOwnerPapers(),
  businessTypeId,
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
})

const shopRules: FormRule<StoreApplicationForm>[] = [
  ['businessName', '店铺名称不能为空'],
  ['storeType', '店铺类型不能为空'],
  ['licenseBusinessScope', '经营范围不能为空'],
  ['licenseCAddress', '经营地址不能为空'],
  ['regionId', '请选择所属区域'],
  ['licenseAddress', '详细地址不能为空'],
]

export const applicationRules: Record<Applicant, readonly FormRule<StoreApplicationForm>[]> = {
  person: [...ownerRules('店主'), ...shopRules, ...accountRules({ isPerson: true })],
  business: [['licenseImageId', '请上传营业执照照片'], ...ownerRules('法人'), ...shopRules, ...accountRules()],
}

/** Whether the store belongs to the province, the city or the district of its address. */
export type RegionLevel = 'provinceId' | 'cityId' | 'areaId'
export const regionLevels: { value: RegionLevel; text: string }[] = [
  { value: 'provinceId', text: '省' },
  { value: 'cityId', text: '市' },
  { value: 'areaId', text: '区' },
]

/**
 * The form fields that change with a new business address. Without a chosen level the region is cleared, so the form asks for it.
 */
export function addressFields(path: readonly RegionNode[], level: RegionLevel | '') {
  const [provinceId, cityId, areaId]: (Id | undefined)[] = path.map(({ id }) => id)
  const ids = { provinceId: provinceId ?? '', cityId: cityId ?? '', areaId: areaId ?? '' }
  return { licenseCAddress: regionText(path), ...ids, regionId: level ? ids[level] : '' }
}

const asText = (id: Id | null | undefined) => String(id ?? '')

/** The application as it is sent. It keeps further fields of a refused one, such as its id. */
export const toApplicationRequest = (form: StoreApplicationForm): StoreApplicationForm =>
  applicantOf(form) === 'business'
    ? form
    : {
        ...form,
        storeType: asText(form.storeType),
        businessNature: asText(form.businessNature),
        licenseBusinessScope: asText(form.licenseBusinessScope),
      }
