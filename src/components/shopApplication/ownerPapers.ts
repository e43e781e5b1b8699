/** What every shop application asks about the owner, with the rules of its fields. */
import type { OwnerPapers } from '@/api/shops'
import { isIdNumber, isMobileNumber, type FormRule } from '@/components/form/formCheck'

export const newOwnerPapers = (): OwnerPapers => ({
  storeOwer: '',
  storeOwerCard: '',
  phone: '',
  licenseLegalIdcardImageId: '',
  licenseLegalIdcardImage2Id: '',
  bankName: '',
  bankAccountName: '',
  bankCAccount: '',
  bankAccountPermit: '',
})

/** For `OwnerCard`. */
export const ownerRules = (owner: '法人' | '店主'): FormRule<OwnerPapers>[] => [
  ['licenseLegalIdcardImageId', '请上传身份证正面照片'],
  ['licenseLegalIdcardImage2Id', '请上传身份证反面照片'],
  ['storeOwer', `${owner}姓名不能为空`],
  ['storeOwerCard', `${owner}身份证号不能为空`],
  ['storeOwerCard', '身份证号格式不正确', isIdNumber],
  ['phone', '联系方式不能为空'],
  ['phone', '手机号格式不正确', isMobileNumber],
]

/** For `AccountRows`. Only a company has a permit. */
export const accountRules = ({ isPerson = false } = {}): FormRule<OwnerPapers>[] => [
  ['bankName', '开户行银行名称不能为空'],
  ['bankAccountName', '开户名称不能为空'],
  ['bankCAccount', '银行卡号不能为空'],
  ...(isPerson ? [] : ([['bankAccountPermit', '开户许可证不能为空']] as const)),
]
