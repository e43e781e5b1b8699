/** Certification forms of development companies and agencies. */
import {
  getHouseBusinessStatus,
  getHouseIntermediaryBusinessStatus,
  type HouseAgencyRegistration,
  type HouseBusinessRegistration,
  type HouseCertification,
  type HouseCompanyRegistration,
} from '@/api/houseAccount'
import type { FormRule } from '@/components/form/formCheck'
import type { ApiResponse } from '@/core/request'

/** The fields of both forms. Each form submits only its own. */
export type BusinessPapers = Omit<HouseCompanyRegistration, 'type'> & Omit<HouseAgencyRegistration, 'type'>

type PictureField = Exclude<keyof BusinessPapers, 'identityType' | 'licenseCName' | 'licenseLegalName' | 'bankCAccount' | 'certOrg'>

interface Paper {
  field: PictureField
  text: string
  /** Number of the sample picture. */
  sample: string
  /** Message when the document is missing. Left out for documents that are not always required. */
  missing?: string
}

interface BusinessForm {
  /** Server code of the registration. The `type` in `certificationKinds` uses different codes. */
  type: HouseBusinessRegistration['type']
  title: string
  /** Label of the name field. */
  name: string
  getCertification: () => Promise<ApiResponse<HouseCertification<HouseBusinessRegistration>>>
  papers: readonly Paper[]
  /** Whether someone other than the legal representative may apply. */
  hasIdentity: boolean
}

const identityCard: readonly Paper[] = [
  { field: 'licenseLegalIdcardImageFront', text: '法人身份证人像面', sample: '01', missing: '请上传法人身份证人像面' },
  { field: 'licenseLegalIdCardImageBack', text: '法人身份证国徽页', sample: '02', missing: '请上传法人身份证国徽页' },
]
const licence: Paper = { field: 'licenseImage', text: '营业执照/经营证明', sample: '04', missing: '请上传营业执照/经营证明' }

export const businessForms = {
  company: {
    type: 2,
    title: '企业认证',
    name: '企业名称',
    getCertification: getHouseBusinessStatus,
    papers: [
      ...identityCard,
      { field: 'authorization', text: '销售委托书', sample: '03' },
      licence,
      { field: 'certQualify', text: '房地产开发企业资质证书', sample: '05' },
      { field: 'certRecord', text: '项目开发备案证明', sample: '06' },
      { field: 'certSale', text: '商品房预售许可证', sample: '07' },
      { field: 'certLand', text: '土地使用权证或不动产权证', sample: '08' },
    ],
    hasIdentity: true,
  },
  agency: {
    type: 1,
    title: '中介机构认证',
    name: '机构名称',
    getCertification: getHouseIntermediaryBusinessStatus,
    papers: [
      ...identityCard,
      licence,
      { field: 'certIns', text: '房地产经纪机构备案证明', sample: '06', missing: '请上传房地产经纪机构备案证明' },
      { field: 'certOffice', text: '办公场所证明', sample: '09', missing: '请上传办公场所证明' },
    ],
    hasIdentity: false,
  },
} as const satisfies Record<string, BusinessForm>

export const emptyPapers = (): BusinessPapers => ({
  licenseCName: '',
  licenseLegalName: '',
  bankCAccount: '',
  certOrg: '',
  identityType: 1,
  licenseLegalIdcardImageFront: '',
  licenseLegalIdCardImageBack: '',
  authorization: '',
  licenseImage: '',
  certQualify: '',
  certRecord: '',
  certSale: '',
  certLand: '',
  certIns: '',
  certOffice: '',
})

export const needsAuthorization = ({ identityType }: Pick<BusinessPapers, 'identityType'>) => Number(identityType) === 2

export function rulesOf({ name, papers, hasIdentity }: BusinessForm, form: BusinessPapers): FormRule<BusinessPapers>[] {
  return [
    ['licenseCName', `请输入${name}`],
    ['licenseLegalName', '请输入法人姓名'],
    ['bankCAccount', '请输入对公银行账户'],
    ['certOrg', '请输入组织机构代码/统一社会信用代码'],
    ...papers.flatMap(({ field, missing }): FormRule<BusinessPapers>[] => (missing ? [[field, missing]] : [])),
    ...(hasIdentity && needsAuthorization(form) ? ([['authorization', '非法人需上传销售委托书']] as const) : []),
  ]
}

export function toRegistration({ type, papers, hasIdentity }: BusinessForm, form: BusinessPapers) {
  const { licenseCName, licenseLegalName, bankCAccount, certOrg, identityType } = form
  const pictures = Object.fromEntries(papers.map(({ field }) => [field, form[field]]))
  const texts = { licenseCName, licenseLegalName, bankCAccount, certOrg, ...(hasIdentity && { identityType }) }
  return { type, ...texts, ...pictures } as HouseBusinessRegistration
}
