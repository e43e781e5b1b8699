import { randomInt } from 'node:crypto'
import type { Platform } from '../../platform'
import { refuse } from '../../replies'
import { smsCodes } from './records'

const LIFETIME = 5 * 60_000

export const isPhone = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** Instead of an SMS, the code appears on the console and in the records. */
export function sendCode({ db, schedule, log }: Platform, phone: string) {
  if (!isPhone(phone)) throw refuse('请输入正确的手机号')
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  db(smsCodes).add({ id: phone, code, endsAt: schedule.now() + LIFETIME })
  log(`短信 → ${phone}：验证码 ${code}，5分钟内有效`)
}

/** Refuses a code that is wrong, expired, already used or meant for another phone. */
export function checkCode({ db, schedule }: Platform, phone: string, code: string) {
  const sent = db(smsCodes).get(phone)
  if (!sent || sent.code !== code || sent.endsAt <= schedule.now()) throw refuse('验证码错误或已过期')
}

/** Checks a code and uses it up. */
export function consumeCode(platform: Platform, phone: string, code: string) {
  checkCode(platform, phone, code)
  platform.db(smsCodes).remove(phone)
}
