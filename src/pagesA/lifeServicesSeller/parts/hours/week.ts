import type { BusinessTimeRule, BusinessTimeSlot } from '@/api/lifeStoreTimes'

/** Monday is day 1. */
export const weekdays = ['周一', '周二', '周三', '周四', '周五', '周六', '周日']

export const WHOLE_DAY: Readonly<BusinessTimeSlot> = { startTime: '00:00:00', endTime: '23:59:59' }

/** The server may send a day as text, and omit the slots of a day that has none. */
export const normaliseRules = (rules: readonly BusinessTimeRule[] = []): BusinessTimeRule[] =>
  rules.map((rule) => ({ ...rule, week: Number(rule.week), appointmentTimeDTOList: rule.appointmentTimeDTOList ?? [] }))

export const isWholeDay = ({ allDay }: BusinessTimeRule) => Number(allDay) === 1

/** "24小时", or "09:00-18:00" for each slot. */
export const describeHours = (rule: BusinessTimeRule): string[] =>
  isWholeDay(rule)
    ? ['24小时']
    : (rule.appointmentTimeDTOList ?? []).flatMap(({ startTime, endTime }) =>
        startTime && endTime ? `${startTime.slice(0, 5)}-${endTime.slice(0, 5)}` : [],
      )

/** The server expects the slots twice: as a list, and as JSON text. */
const withSlots = (rule: BusinessTimeRule, slots: BusinessTimeSlot[]): BusinessTimeRule => ({
  ...rule,
  appointmentTime: JSON.stringify(slots),
  appointmentTimeDTOList: slots,
})

const isPositiveInteger = (value: unknown) => Number.isInteger(Number(value)) && Number(value) > 0

const isWithin = (hours: BusinessTimeRule, { startTime, endTime }: BusinessTimeSlot) =>
  isWholeDay(hours) || hours.appointmentTimeDTOList.some((open) => open.startTime <= startTime && endTime <= open.endTime)

/**
 * Names the weekday, because a week may hold a dozen slots. `hours` are that day's opening hours, given only for bookable slots.
 */
function findDayError(rule: BusinessTimeRule, hours?: BusinessTimeRule): string | undefined {
  const error = findSlotError(rule, hours)
  return error && `${weekdays[rule.week - 1]}：${error}`
}

function findSlotError(rule: BusinessTimeRule, hours?: BusinessTimeRule): string | undefined {
  const slots = rule.appointmentTimeDTOList
  const hasInvalidCount = (slot?: BusinessTimeSlot) => hours && !isPositiveInteger(slot?.num)
  const outside = '预约时间不在营业时间范围内，请重新设置'
  if (isWholeDay(rule)) {
    if (hasInvalidCount(slots[0])) return '可预约数必须为正整数'
    return hours && !isWholeDay(hours) ? outside : undefined
  }
  for (const [index, slot] of slots.entries()) {
    if (hasInvalidCount(slot)) return '可预约数必须为正整数'
    if (!slot.startTime || slot.endTime <= slot.startTime) return '结束时间必须大于起始时间'
    if (index && slot.startTime <= slots[index - 1]!.endTime) return '每个营业时段的起始时间必须大于上一个营业时段的结束时间'
    if (hours && !isWithin(hours, slot)) return outside
  }
  return undefined
}

/** Returns the opening hours to save, or a message about what is wrong with them. */
export function validateOpeningHours(rules: readonly BusinessTimeRule[]): BusinessTimeRule[] | string {
  for (const rule of rules) {
    const error = findDayError(rule)
    if (error) return error
  }
  return rules
    .map((rule) => withSlots(rule, isWholeDay(rule) ? [{ ...WHOLE_DAY }] : rule.appointmentTimeDTOList))
    .filter(({ appointmentTimeDTOList }) => appointmentTimeDTOList.length)
}

/**
 * Returns the bookable hours to save, or a message about what is wrong with them. Days on which the shop no longer opens are
 * dropped, because the merchant cannot edit them.
 */
export function validateBookableHours(
  rules: readonly BusinessTimeRule[],
  openingHours: readonly BusinessTimeRule[],
): BusinessTimeRule[] | string {
  const saved: BusinessTimeRule[] = []
  for (const rule of rules) {
    const hours = openingHours.find(({ week }) => week === rule.week)
    if (!hours) continue
    const error = findDayError(rule, hours)
    if (error) return error
    const slots = rule.appointmentTimeDTOList.map((slot) => ({ ...slot, num: Number(slot.num) }))
    if (slots.length) saved.push(isWholeDay(rule) ? { ...rule, appointmentTimeDTOList: slots } : withSlots(rule, slots))
  }
  return saved
}
