/** The user's money: wallet transactions, withdrawals, and the balance for gifts in live rooms. */
import { request, type ApiResponse, type RequestOptions } from '@/core/request'
import type { Amount, Code, Paging } from './values'

/** 1 income, 2 spending, 5 refund, 6 recharge, 7 withdrawal. */
export type BalanceLineKind = '1' | '2' | '5' | '6' | '7'

export interface BalanceLine {
  status: Code<number>
  /** Yuan, negative for money that left the wallet. */
  number: Amount
  info: string
  /** The wallet's balance after the transaction. */
  balance: Amount
  createTime: string
}

/** An empty `status` returns every kind. */
export const listBalanceLines = (filter: Paging & { status: BalanceLineKind | '' }) =>
  request<ApiResponse<BalanceLine[]>>({ url: '/user/getBalanceInfo', data: filter })

export const withdrawBalance = (withdrawal: { amount: number; bankName: string; bankNumber: string | number }) =>
  request<ApiResponse>({ url: '/user/balance/withdraw', method: 'POST', data: withdrawal })

export const getLiveBalance = (options?: RequestOptions) => request<ApiResponse<number>>({ url: '/live/user/balance', ...options })
