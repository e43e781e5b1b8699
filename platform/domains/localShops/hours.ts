import { startOfDay } from '../../times'
import type { LocalShop } from './records'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
const SLOT_MINUTES = 30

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
  const time = (now - startOfDay(now)) / MINUTE
  return opens < closes ? time >= opens && time < closes : time >= opens || time < closes
}

export interface SlotDay {
  name: string
  slots: string[]
}

const dayNames = ['今天', '明天', '后天']
/** "12月24日". Slots include their date, because some pages send nothing but the slot. */
const toDate = (day: number) => `${new Date(day).getMonth() + 1}月${new Date(day).getDate()}日`

/** The half-hour slots that can be booked, at least `ahead` minutes from now. */
export function listSlots(shop: Pick<LocalShop, 'workTime'>, now: number, ahead: number): SlotDay[] {
  const { opens, closes } = hoursOf(shop)
  const last = closes > opens ? closes : 24 * 60
  return dayNames.flatMap((name, index) => {
    const day = startOfDay(startOfDay(now) + index * DAY + DAY / 2)
    const earliest = Math.max(opens, (now - day) / MINUTE + ahead)
    const slots: string[] = []
    for (let start = Math.ceil(earliest / SLOT_MINUTES) * SLOT_MINUTES; start + SLOT_MINUTES <= last; start += SLOT_MINUTES)
      slots.push(`${toDate(day)} ${toClock(start)}-${toClock(start + SLOT_MINUTES)}`)
    return slots.length ? [{ name, slots }] : []
  })
}

/** Start and end of a booked slot; undefined if the text names no slot. */
export function readSlot(text: string, now: number): { from: number; to: number } | undefined {
  const [, month, date, start, end] = text.match(/(\d+)月(\d+)日 ?(\d+:\d+)-(\d+:\d+)/) ?? []
  if (!month || !date) return undefined
  const today = new Date(now)
  // In December, a slot in January belongs to the next year.
  const year = today.getFullYear() + (Number(month) < today.getMonth() + 1 ? 1 : 0)
  const day = new Date(year, Number(month) - 1, Number(date)).getTime()
  return { from: day + toMinutes(start) * MINUTE, to: day + toMinutes(end) * MINUTE }
}
