/** How the income from an order stands, and up to which day it can be settled. */
import type { SettlementApplication, SettlementStatus } from '@/api/regionIncome'
import { formatDate, readDay } from '@/core/dates'

const incomeStates: Record<string, string> = {
  0: '不可结算(配送中)',
  1: '待结算(配送完成)',
  2: '已结算',
  3: '失效',
  4: '结算中',
} satisfies Record<SettlementStatus, string>

/** `isOpen`: the money is still to come. */
export const incomeState = (status: SettlementStatus) => ({ text: incomeStates[status] ?? '', isOpen: ['1', '4'].includes(String(status)) })

export const applicationStates = [
  { text: '结算中', value: 0 },
  { text: '已结算', value: 1 },
] as const

export const applicationState = ({ status }: Pick<SettlementApplication, 'status'>) =>
  applicationStates.find(({ value }) => String(value) === String(status))?.text ?? ''

/** A real day, written as "2024-03-05" or with "/", and not one to come. */
export function isValidCutoffDate(text: string): boolean {
  const day = readDay(text)
  return !!day && day <= formatDate(Date.now())
}
