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

/** Day and place of an order's time, which may begin with the name of its day; empty without one. */
export function findSlot(days: readonly TakeoutTimeDay[], time: string | undefined): number[] {
  if (!time) return []
  const places = days.map(({ name, data }) => data.findIndex((text) => time === text || time === name + text))
  const day = Math.max(
    0,
    places.findIndex((place) => place >= 0),
  )
  return [day, places[day] ?? -1]
}
