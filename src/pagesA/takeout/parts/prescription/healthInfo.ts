/** The seven health questions for a prescription. Each is answered with "无" or "有", and most ask for details. */
import type { MedicineUser } from '@/api/takeoutMedicine'

type PlainKey = 'liverFunction' | 'cardiovascularFunction' | 'renalFunction'
type DetailKey = 'allergyHistory' | 'geneticFamilyHistory' | 'pregnancy' | 'otherMedicalHistory'

interface HealthQuestion {
  name: string
  key: PlainKey | DetailKey
  /** The details that "有" requires: a text, one of the names, or at least one of them. */
  detailType?: 'text' | 'one' | 'many'
  names?: readonly string[]
}

const commonIllnesses = ['糖尿病', '哮喘', '恶性肿瘤', '高血压']

const healthQuestions: readonly HealthQuestion[] = [
  { key: 'liverFunction', name: '肝功能异常' },
  { key: 'cardiovascularFunction', name: '心血管功能异常' },
  { key: 'renalFunction', name: '肾功能异常' },
  { key: 'allergyHistory', name: '过敏史', detailType: 'text' },
  { key: 'geneticFamilyHistory', name: '家族遗传病史', detailType: 'many', names: commonIllnesses },
  { key: 'pregnancy', name: '备孕/怀孕/哺乳期', detailType: 'one', names: ['备孕', '怀孕', '哺乳期'] },
  { key: 'otherMedicalHistory', name: '其他病史', detailType: 'many', names: commonIllnesses },
]

export interface HealthAnswer extends HealthQuestion {
  isYes: boolean
  text: string
  names: string[]
  chosen: string[]
}

export const toHealthAnswers = (person: MedicineUser): HealthAnswer[] =>
  healthQuestions.map((question) => {
    const isYes = Number(person[question.key]) === 1
    const field = question.detailType && (question.key as DetailKey)
    const chosen = (isYes && field && question.detailType !== 'text' && person[`${field}Tags`]) || []
    return {
      ...question,
      isYes,
      text: (isYes && field && question.detailType === 'text' && person[`${field}Text`]) || '',
      names: [...new Set([...(question.names ?? []), ...chosen])],
      chosen: [...chosen],
    }
  })

/** Returns a message about the first incomplete answer. */
export function findIncompleteAnswer(answers: readonly HealthAnswer[]): string | undefined {
  for (const { isYes, detailType, name, text, chosen } of answers) {
    if (isYes && detailType === 'text' && !text.trim()) return `请填写${name}`
    if (isYes && detailType && detailType !== 'text' && !chosen.length) return `请选择${name}`
  }
  return undefined
}

const detailOf = ({ detailType, text, chosen }: HealthAnswer, sign: string) => (detailType === 'text' ? text : chosen.join(sign))

/** One line of text. Empty if every answer is "无". */
export const describeHealth = (answers: readonly HealthAnswer[]) =>
  answers
    .filter(({ isYes }) => isYes)
    .map((answer) => `有${answer.name}${answer.detailType ? `(${detailOf(answer, '、')})` : ''};`)
    .join('')

/** The fields of the record. Those without a value are not sent. */
export const toHealthFields = (answers: readonly HealthAnswer[]): Partial<MedicineUser> =>
  Object.assign(
    {},
    ...answers.map((answer) => {
      const { key, isYes, detailType, text, chosen } = answer
      if (!detailType) return { [key]: isYes ? 1 : 0 }
      const tags = detailType === 'text' ? text.split(',') : [...chosen]
      return { [key]: isYes ? 1 : 0, [`${key}Tags`]: isYes ? tags : [], [`${key}Text`]: isYes ? detailOf(answer, ',') : undefined }
    }),
  )

export const newMedicineUser = (): MedicineUser => ({
  name: '',
  idCard: '',
  phone: '',
  relation: 1,
  liverFunction: 0,
  cardiovascularFunction: 0,
  renalFunction: 0,
  allergyHistory: 0,
  allergyHistoryTags: [],
  geneticFamilyHistory: 0,
  geneticFamilyHistoryTags: [],
  pregnancy: 0,
  pregnancyTags: [],
  otherMedicalHistory: 0,
  otherMedicalHistoryTags: [],
})
