import { isIdNumber, type FormRule } from '@/components/form/formCheck'
import { isPhoneNumber } from '@/core/format'

/** The minimum number of points for an application. */
export const MIN_POINTS = 10_000

export interface ShareForm {
  points: string
  realName: string
  idCard: string
  phone: string
}

const fields = ['points', 'realName', 'idCard', 'phone'] as const

export const isComplete = (form: ShareForm) => fields.every((field) => form[field])

export const shareRules: FormRule<ShareForm>[] = [
  ...fields.map((field) => [field, '请将信息填写完整'] as const),
  ['points', '行权配股额度不能小于1万', (points) => Number(points) >= MIN_POINTS],
  ['idCard', '请输入正确的身份证号', isIdNumber],
  ['phone', '请输入正确的手机号', isPhoneNumber],
]
