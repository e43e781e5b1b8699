import { table } from '../../../records'
import { demoShops } from './catalogue'

/** Times are "09:00:00". */
export interface Slot {
  startTime: string
  endTime: string
  /** How many bookings the slot takes. Only templates set it. */
  num?: number
}

/** Hours of a weekday, 1 (Monday) to 7 (Sunday). Days without a rule are closed. */
export interface DayRule {
  week: number
  /** 1: one slot from midnight to midnight. */
  allDay: 0 | 1
  slots: Slot[]
}

/** A shop's opening hours; the id is the shop's. */
export interface OpeningHours {
  id: number
  rules: DayRule[]
}

/** When services can be booked, and how many bookings each slot takes. Several services can share a template. */
export interface BookingTemplate {
  id: number
  shopId: number
  name: string
  rules: DayRule[]
}

export const WHOLE_DAY: Slot = { startTime: '00:00:00', endTime: '23:59:59' }

const toMinutes = (time: string) => {
  const [hours = 0, minutes = 0] = time.split(':').map(Number)
  return hours * 60 + minutes
}
const toTime = (minutes: number) => `${[Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':')}:00`

const VISIT_MINUTES = 90
const GAP_MINUTES = 30

/** Divides opening hours into visits of 90 minutes with half an hour between them. */
function splitIntoSlots({ startTime, endTime }: Slot): Slot[] {
  const slots: Slot[] = []
  for (let start = toMinutes(startTime); start + VISIT_MINUTES <= toMinutes(endTime); start += VISIT_MINUTES + GAP_MINUTES)
    slots.push({ startTime: toTime(start), endTime: toTime(start + VISIT_MINUTES), num: 3 })
  return slots
}

const week = [1, 2, 3, 4, 5, 6, 7]

/** The first shop closes for lunch, and has shorter hours on Sunday. */
function demoRules(shopId: number, opens: string, closes: string): DayRule[] {
  const slot = (from: string, to: string): Slot => ({ startTime: `${from}:00`, endTime: `${to}:00` })
  return week.map((day) => ({
    week: day,
    allDay: 0,
    slots: shopId > 1 ? [slot(opens, closes)] : day === 7 ? [slot('09:00', '17:00')] : [slot(opens, '12:00'), slot('13:00', closes)],
  }))
}

export const openingHours = table<OpeningHours>('lifeOpeningHours', () =>
  demoShops.map(({ id, opens, closes }) => ({ id, rules: demoRules(id, opens, closes) })),
)

const toTemplate = (rules: DayRule[]) => rules.map((rule) => ({ ...rule, slots: rule.slots.flatMap(splitIntoSlots) }))

export const bookingTemplates = table<BookingTemplate>('lifeBookingTemplates', () => [
  ...demoShops.map(({ id, opens, closes }) => ({ id, shopId: id, name: '标准预约', rules: toTemplate(demoRules(id, opens, closes)) })),
  { shopId: 1, name: '仅工作日', rules: toTemplate(demoRules(1, '08:00', '18:00').slice(0, 5)) },
])
