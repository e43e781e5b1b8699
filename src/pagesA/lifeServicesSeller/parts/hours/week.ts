import type { BusinessTimeRule, BusinessTimeSlot } from '@/api/lifeStoreTimes'

/** Monday is day 1. */
export const weekdays = ['周一', '周二', '周三', '周四', '周五', '周六', '周日']

export const WHOLE_DAY: Readonly<BusinessTimeSlot> = { startTime: '00:00:00', endTime: '23:59:59' }

/** A server may write a day as text, and leave out the slots of a day without any. */
export const readRules = (rules: readonly BusinessTimeRule[] = []): BusinessTimeRule[] =>
  rules.map((rule) => ({ ...rule, week: Number(rule.week), appointmentTimeDTOList: rule.appointmentTimeDTOList ?? [] }))

export const isWholeDay = ({ allDay }: BusinessTimeRule) => Number(allDay) === 1

/** "24小时", or "09:00-18:00" for each slot. */
export const describeHours = (rule: BusinessTimeRule): string[] =>
  isWholeDay(rule)
    ? ['24小时']
    : (rule.appointmentTimeDTOList ?? []).flatMap(({ startTime, endTime }) =>
        startTime && endTime ? `${startTime.slice(0, 5)}-${endTime.slice(0, 5)}` : [],
      )

/** A day's rule with these slots, as the server takes it. */
const writeSlots = (rule: BusinessTimeRule, slots: BusinessTimeSlot[]): BusinessTimeRule => ({
  ...rule,
  appointmentTime: JSON.stringify(slots),
  appointmentTimeDTOList: slots,
})

const isCount = (value: unknown) => Number.isInteger(Number(value)) && Number(value) > 0

const isWithin = (hours: BusinessTimeRule, { startTime, endTime }: BusinessTimeSlot) =>
  isWholeDay(hours) || hours.appointmentTimeDTOList.some((open) => open.startTime <= startTime && endTime <= open.endTime)

/** With its day: a week holds a dozen slots. `hours`: when the shop is open that day, if the slots are to be booked. */
function findDayFault(rule: BusinessTimeRule, hours?: BusinessTimeRule): string | undefined {
  const fault = findSlotFault(rule, hours)
  return fault && `${weekdays[rule.week - 1]}：${fault}`
}

function findSlotFault(rule: BusinessTimeRule, hours?: BusinessTimeRule): string | undefined {
  const slots = rule.appointmentTimeDTOList
  const isMiscounted = (slot?: BusinessTimeSlot) => hours && !isCount(slot?.num)
  const outside = '预约时间不在营业时间范围内，请重新设置'
  if (isWholeDay(rule)) {
    if (isMiscounted(slots[0])) return '可预约数必须为正整数'
    return hours && !isWholeDay(hours) ? outside : undefined
  }
  for (const [index, slot] of slots.entries()) {
    if (isMiscounted(slot)) return '可预约数必须为正整数'
    if (!slot.startTime || slot.endTime <= slot.startTime) return '结束时间必须大于起始时间'
    if (index && slot.startTime <= slots[index - 1]!.endTime) return '每个营业时段的起始时间必须大于上一个营业时段的结束时间'
    if (hours && !isWithin(hours, slot)) return outside
  }
  return undefined
}

/** The opening hours as they are saved, or what is wrong with them. */
export function readOpeningHours(rules: readonly BusinessTimeRule[]): BusinessTimeRule[] | string {
  for (const rule of rules) {
    const fault = findDayFault(rule)
    if (fault) return fault
  }
  return rules
    .map((rule) => writeSlots(rule, isWholeDay(rule) ? [{ ...WHOLE_DAY }] : rule.appointmentTimeDTOList))
    .filter(({ appointmentTimeDTOList }) => appointmentTimeDTOList.length)
}

/**
 * The hours that can be booked, as they are saved, or what is wrong with them. Days on which the shop no longer opens
 * are left out: nobody could correct them.
 */
export function readBookableHours(
  rules: readonly BusinessTimeRule[],
  openingHours: readonly BusinessTimeRule[],
): BusinessTimeRule[] | string {
  const saved: BusinessTimeRule[] = []
  for (const rule of rules) {
    const hours = openingHours.find(({ week }) => week === rule.week)
    if (!hours) continue
    const fault = findDayFault(rule, hours)
    if (fault) return fault
    const slots = rule.appointmentTimeDTOList.map((slot) => ({ ...slot, num: Number(slot.num) }))
    if (slots.length) saved.push(isWholeDay(rule) ? { ...rule, appointmentTimeDTOList: slots } : writeSlots(rule, slots))
  }
  return saved
}
