import type { AppointmentDay, TimeSlot } from '@/api/lifeServices'
import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { formatTime } from '../../../times'
import { bookingTemplates, openingHours, WHOLE_DAY, type DayRule, type Slot } from '../records/hours'
import { listTickets } from '../records/orders'
import type { LifeService } from '../records/services'
import type { Booking, Ticket } from '../records/tickets'

const DAYS_AHEAD = 14

const toDay = (time: number) => formatTime(time).slice(0, 10)
export const weekdayOf = (date: string) => new Date(`${date}T12:00`).getDay() || 7

/** The days that can be booked: today and the next thirteen. */
function listDays(now: number): string[] {
  const noon = new Date(now).setHours(12, 0, 0, 0)
  return Array.from({ length: DAYS_AHEAD }, (_, index) => toDay(new Date(noon).setDate(new Date(noon).getDate() + index)))
}

/** Whether a shop is open for the whole of a slot. */
export const isWithinHours = (hours: DayRule | undefined, { startTime, endTime }: Slot) =>
  !!hours && (hours.allDay === 1 || hours.slots.some((open) => open.startTime <= startTime && endTime <= open.endTime))

/** Made from the template and the start time, so that a slot keeps its id when the template's other slots change. */
const slotIdOf = (templateId: number, { startTime }: Slot) =>
  templateId * 10_000 + Number(startTime.slice(0, 2)) * 60 + Number(startTime.slice(3, 5))

/** Whether a ticket takes up a place in a slot. */
export const occupiesSlot = ({ status }: Ticket) => ![2, 3, 7].includes(status)

const NOTICE_PERIOD = 3600_000

/**
 * Appointments can be made, moved and cancelled until an hour before they start, whole-day ones until an hour before the day
 * ends.
 */
export function isBeforeDeadline({ date, start, end }: Pick<Booking, 'date' | 'start' | 'end'>, now: number): boolean {
  const isWholeDay = start === WHOLE_DAY.startTime && end === WHOLE_DAY.endTime
  return new Date(`${date}T${isWholeDay ? end : start}`).getTime() - now >= NOTICE_PERIOD
}

interface OpenSlot extends Slot {
  id: number
  templateId: number
  free: number
}

/** The template's slots on a day, within the opening hours and early enough to book. `except` does not count as booked. */
function slotsOn({ db, schedule }: Platform, { shopId, storeAppointmentId }: LifeService, date: string, except?: Ticket): OpenSlot[] {
  const template = db(bookingTemplates).get(storeAppointmentId)
  const isDay = ({ week }: DayRule) => week === weekdayOf(date)
  const hours = db(openingHours).get(shopId)?.rules.find(isDay)
  const booked = listTickets(
    db,
    shopId,
    (ticket) => ticket !== except && occupiesSlot(ticket) && ticket.booking?.date === date && ticket.booking.templateId === template?.id,
  )
  const rule = template?.rules.find(isDay)
  return (rule?.slots ?? [])
    .filter((slot) => isWithinHours(hours, slot) && isBeforeDeadline({ date, start: slot.startTime, end: slot.endTime }, schedule.now()))
    .map((slot) => ({
      ...slot,
      id: slotIdOf(template!.id, slot),
      templateId: template!.id,
      free: Math.max(0, (slot.num ?? 1) - booked.filter(({ ticket }) => ticket.booking?.start === slot.startTime).length),
    }))
}

const toClock = (time: string) => time.slice(0, 5)

export const showSlots = (platform: Platform, service: LifeService, date: string): TimeSlot[] =>
  listDays(platform.schedule.now()).includes(date)
    ? slotsOn(platform, service, date).map(({ id, startTime, endTime, free }) => ({
        id,
        start: toClock(startTime),
        end: toClock(endTime),
        num: free,
      }))
    : []

const dayNames = ['今天', '明天', '后天']

export const showDays = (platform: Platform, service: LifeService): AppointmentDay[] =>
  listDays(platform.schedule.now()).map((localDate, index) => {
    const date = `${Number(localDate.slice(5, 7))}月${Number(localDate.slice(8))}日`
    return { dateStr: dayNames[index] ? `${dayNames[index]} ${date}` : date, localDate, data: showSlots(platform, service, localDate) }
  })

/** Returns the booking for a slot, or refuses with the reason. */
export function createBooking(platform: Platform, service: LifeService, ticket: Ticket, date: string, slotId: number): Booking {
  const slot = listDays(platform.schedule.now()).includes(date)
    ? slotsOn(platform, service, date, ticket).find(({ id }) => id === slotId)
    : undefined
  if (!slot) throw refuse('该时段不可预约，请重新选择')
  if (date > toDay(ticket.endsAt)) throw refuse('该日期超出券的有效期，请重新选择')
  if (!slot.free) throw refuse('该时段已约满，请重新选择')
  return { date, start: slot.startTime, end: slot.endTime, templateId: slot.templateId }
}
