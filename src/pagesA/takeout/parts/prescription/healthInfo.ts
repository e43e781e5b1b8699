/** What a doctor has to know before a prescription: seven questions, each with "无" or "有" and mostly more about it. */
import type { MedicineUser } from '@/api/takeoutMedicine'

type PlainKey = 'liverFunction' | 'cardiovascularFunction' | 'renalFunction'
type DetailKey = 'allergyHistory' | 'geneticFamilyHistory' | 'pregnancy' | 'otherMedicalHistory'

interface HealthQuestion {
  name: string
  key: PlainKey | DetailKey
  /** What is asked of someone who has it: a text, one of the names, or one and more of them. */
  more?: 'text' | 'one' | 'many'
  names?: readonly string[]
}

const commonIllnesses = ['糖尿病', '哮喘', '恶性肿瘤', '高血压']

const healthQuestions: readonly HealthQuestion[] = [
  { key: 'liverFunction', name: '肝功能异常' },
  { key: 'cardiovascularFunction', name: '心血管功能异常' },
  { key: 'renalFunction', name: '肾功能异常' },
  { key: 'allergyHistory', name: '过敏史', more: 'text' },
  { key: 'geneticFamilyHistory', name: '家族遗传病史', more: 'many', names: commonIllnesses },
  { key: 'pregnancy', name: '备孕/怀孕/哺乳期', more: 'one', names: ['备孕', '怀孕', '哺乳期'] },
  { key: 'otherMedicalHistory', name: '其他病史', more: 'many', names: commonIllnesses },
]

export interface HealthAnswer extends HealthQuestion {
  has: boolean
  text: string
  names: string[]
  chosen: string[]
}

export const readHealth = (person: MedicineUser): HealthAnswer[] =>
  healthQuestions.map((question) => {
    const has = Number(person[question.key]) === 1
    const field = question.more && (question.key as DetailKey)
    const chosen = (has && field && question.more !== 'text' && person[`${field}Tags`]) || []
    return {
      ...question,
      has,
      text: (has && field && question.more === 'text' && person[`${field}Text`]) || '',
      names: [...new Set([...(question.names ?? []), ...chosen])],
      chosen: [...chosen],
    }
  })

/** What is missing in the first answer that is not complete. */
export function findHealthGap(answers: readonly HealthAnswer[]): string | undefined {
  for (const { has, more, name, text, chosen } of answers) {
    if (has && more === 'text' && !text.trim()) return `请填写${name}`
    if (has && more && more !== 'text' && !chosen.length) return `请选择${name}`
  }
  return undefined
}

const detailOf = ({ more, text, chosen }: HealthAnswer, sign: string) => (more === 'text' ? text : chosen.join(sign))

/** In one line; empty for someone who has nothing of it all. */
export const describeHealth = (answers: readonly HealthAnswer[]) =>
  answers
    .filter(({ has }) => has)
    .map((answer) => `有${answer.name}${answer.more ? `(${detailOf(answer, '、')})` : ''};`)
    .join('')

/** The fields of the record. Those without a value are not sent. */
export const writeHealth = (answers: readonly HealthAnswer[]): Partial<MedicineUser> =>
  Object.assign(
    {},
    ...answers.map((answer) => {
      const { key, has, more, text, chosen } = answer
      if (!more) return { [key]: has ? 1 : 0 }
      const tags = more === 'text' ? text.split(',') : [...chosen]
      return { [key]: has ? 1 : 0, [`${key}Tags`]: has ? tags : [], [`${key}Text`]: has ? detailOf(answer, ',') : undefined }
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
