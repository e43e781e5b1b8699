import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Paging } from './values'

export interface BankCard {
  id: Id
  bank: string
  number: string | number
  /** The branch that holds the account. */
  subBranch: string
  /** The phone number registered with the bank. */
  phone: string
}

export const listBankCards = (paging: Paging) => request<ApiRows<BankCard>>({ url: '/user/bank/list', method: 'POST', data: paging })

export const saveBankCard = (card: Omit<BankCard, 'id'>) => request<ApiResponse>({ url: '/user/bank', method: 'POST', data: card })

export const unbindBankCard = (id: Id) => request<ApiResponse>({ url: path`/user/bank/${id}`, method: 'DELETE' })
