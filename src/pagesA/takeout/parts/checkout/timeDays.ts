import type { TakeoutTimeDay } from '@/api/takeout'
import type { TimeDay } from './TimeSheet.vue'

/** The time slots of a takeout shop, those of a delivery with what it costs. */
export const toTimeDays = (days: readonly TakeoutTimeDay[]): TimeDay[] =>
  days.map(({ name, data, fee }) => ({
    name,
    slots: data.map((text, index) => ({ text, note: fee && `配送约${fee[index]}元` })),
  }))

/** The slot that stands for no booking: the first one while the shop is open. */
export const AT_ONCE = '立即配送'
export const isAtOnce = (slot: string | undefined) => slot === AT_ONCE

export const TIME_GONE = '所选时间已不可预约，请重新选择'

/** A date holds longer than the name of its day: "明天5月2日" is "今天5月2日" after midnight. */
const withoutDayName = (time: string) => time.replace(/^\D+(?=\d+月)/, '')

/**
 * Day and place of an order's time, which may begin with the name of its day. Empty without one; the place is -1 for one
 * that is not offered any more.
 */
export function findSlot(days: readonly TakeoutTimeDay[], time: string | undefined): number[] {
  if (!time) return []
  const places = days.map(({ name, data }) => data.findIndex((text) => text === withoutDayName(time) || name + text === time))
  const day = Math.max(
    0,
    places.findIndex((place) => place >= 0),
  )
  return [day, places[day] ?? -1]
}
