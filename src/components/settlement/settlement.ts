/** The status of income, and the date up to which it can be settled. */
import type { SettlementApplication, SettlementStatus } from '@/api/regionIncome'
import { formatDate, normaliseDate } from '@/core/dates'

const incomeStates: Record<string, string> = {
  0: '不可结算(配送中)',
  1: '待结算(配送完成)',
  2: '已结算',
  3: '失效',
  4: '结算中',
} satisfies Record<SettlementStatus, string>

/** `isDue`: can be settled or is being settled, but not paid yet. */
export const incomeState = (status: SettlementStatus) => ({ text: incomeStates[status] ?? '', isDue: ['1', '4'].includes(String(status)) })

export const applicationStates = [
  { text: '结算中', value: 0 },
  { text: '已结算', value: 1 },
] as const

export const applicationState = ({ status }: Pick<SettlementApplication, 'status'>) =>
  applicationStates.find(({ value }) => String(value) === String(status))?.text ?? ''

/** True for an existing date that is not in the future, such as "2024-03-05" or "2024/3/5". */
export function isValidCutoffDate(text: string): boolean {
  const day = normaliseDate(text)
  return !!day && day <= formatDate(Date.now())
}
