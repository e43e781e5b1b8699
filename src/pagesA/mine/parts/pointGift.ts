import type { UserKey } from '@/api/account'

/** What is wrong with a number of points to give; empty when nothing is. */
export function findPointFault(typed: string, held: number): string {
  if (Number(typed) > held) return '输入积分数量超过可用数量'
  return Number(typed) > 0 ? '' : '输入积分不能少于0'
}

const PHONE_LENGTH = 11

/** Eleven digits are a phone, fewer an ID; undefined for what can be neither. */
export function toUserKey(typed: string): UserKey | undefined {
  if (!typed || typed.length > PHONE_LENGTH) return undefined
  return typed.length === PHONE_LENGTH ? { phone: typed } : { id: typed }
}
