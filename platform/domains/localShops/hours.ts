import { dayBreak } from '../../times'
import type { LocalShop } from './records'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
const SLOT = 30

const toMinutes = (text = '') => {
  const [hours = 0, minutes = 0] = text.split(':').map(Number)
  return hours * 60 + minutes || 0
}
const toClock = (minutes: number) => [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':')

function hoursOf({ workTime }: Pick<LocalShop, 'workTime'>) {
  const [opens, closes] = (workTime || '00:00-24:00').split('-').map(toMinutes)
  return { opens: opens ?? 0, closes: closes || 24 * 60 }
}

export function isOpen(shop: Pick<LocalShop, 'workTime'>, now: number): boolean {
  const { opens, closes } = hoursOf(shop)
  const time = (now - dayBreak(now)) / MINUTE
  return opens < closes ? time >= opens && time < closes : time >= opens || time < closes
}

export interface SlotDay {
  name: string
  slots: string[]
}

const dayNames = ['今天', '明天', '后天']
/** "12月24日": the slots carry the day, for some pages send the slot alone. */
const toDate = (day: number) => `${new Date(day).getMonth() + 1}月${new Date(day).getDate()}日`

/** The times that can be booked, half an hour each, from `ahead` minutes from now on. */
export function listSlots(shop: Pick<LocalShop, 'workTime'>, now: number, ahead: number): SlotDay[] {
  const { opens, closes } = hoursOf(shop)
  const last = closes > opens ? closes : 24 * 60
  return dayNames.flatMap((name, index) => {
    const day = dayBreak(dayBreak(now) + index * DAY + DAY / 2)
    const earliest = Math.max(opens, (now - day) / MINUTE + ahead)
    const slots: string[] = []
    for (let start = Math.ceil(earliest / SLOT) * SLOT; start + SLOT <= last; start += SLOT)
      slots.push(`${toDate(day)} ${toClock(start)}-${toClock(start + SLOT)}`)
    return slots.length ? [{ name, slots }] : []
  })
}

/** When a booked slot begins and ends; undefined for a text that is none. */
export function readSlot(text: string, now: number): { from: number; to: number } | undefined {
  const [, month, date, start, end] = text.match(/(\d+)月(\d+)日 ?(\d+:\d+)-(\d+:\d+)/) ?? []
  if (!month || !date) return undefined
  const today = new Date(now)
  // A slot in January that is booked in December.
  const year = today.getFullYear() + (Number(month) < today.getMonth() + 1 ? 1 : 0)
  const day = new Date(year, Number(month) - 1, Number(date)).getTime()
  return { from: day + toMinutes(start) * MINUTE, to: day + toMinutes(end) * MINUTE }
}
