import type { UserKey } from '@/api/account'

/** Returns what is wrong with the number of points, or an empty string. */
export function findPointError(typed: string, balance: number): string {
  if (Number(typed) > balance) return '输入积分数量超过可用数量'
  return Number(typed) > 0 ? '' : '输入积分不能少于0'
}

const PHONE_LENGTH = 11

/** Eleven digits are a phone number, fewer are an ID, and more are neither. */
export function toUserKey(typed: string): UserKey | undefined {
  if (!typed || typed.length > PHONE_LENGTH) return undefined
  return typed.length === PHONE_LENGTH ? { phone: typed } : { id: typed }
}
