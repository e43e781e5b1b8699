import type { TakeoutTimeDay } from '@/api/takeout'
import type { TimeDay } from './TimeSheet.vue'

/** The time slots of a takeout shop. Delivery slots also show their fee. */
export const toTimeDays = (days: readonly TakeoutTimeDay[]): TimeDay[] =>
  days.map(({ name, data, fee }) => ({
    name,
    slots: data.map((text, index) => ({ text, note: fee && `配送约${fee[index]}元` })),
  }))

/** The slot for immediate delivery. It comes first while the shop is open. */
export const IMMEDIATE_DELIVERY = '立即配送'
export const isImmediate = (slot: string | undefined) => slot === IMMEDIATE_DELIVERY

export const TIME_UNAVAILABLE = '所选时间已不可预约，请重新选择'
/** Another address clears the chosen time. Without this message, a meal for tomorrow might arrive today. */
export const TIME_CLEARED = '地址已更改，请重新选择送达时间'

/** Dates stay valid longer than the names of days: "明天5月2日" becomes "今天5月2日" after midnight. */
const withoutDayName = (time: string) => time.replace(/^\D+(?=\d+月)/, '')

/**
 * Returns the indexes of the day and the slot of an order's time, which may begin with the name of its day. Empty without a time.
 * The slot is -1 if the time is no longer offered.
 */
export function findSlot(days: readonly TakeoutTimeDay[], time: string | undefined): number[] {
  if (!time) return []
  const slotIndexes = days.map(({ name, data }) => data.findIndex((text) => text === withoutDayName(time) || name + text === time))
  const day = Math.max(
    0,
    slotIndexes.findIndex((index) => index >= 0),
  )
  return [day, slotIndexes[day] ?? -1]
}
