import type { AppointmentTemplate, BusinessTimeRule } from '@/api/lifeStoreTimes'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import { isWithinHours } from '../lifecycle/slots'
import { bookingTemplates, openingHours, WHOLE_DAY, type BookingTemplate, type DayRule, type Slot } from '../records/hours'
import { lifeServices } from '../records/services'

const role = 'lifeSeller'
const MAX_SLOTS = 48

export const toRule = ({ week, allDay, slots }: DayRule, storeId: number, templateId?: number): BusinessTimeRule => ({
  id: (templateId ?? storeId) * 10 + week,
  storeId,
  appointmentId: templateId ?? null,
  week,
  allDay,
  appointmentTime: JSON.stringify(slots),
  appointmentTimeDTOList: slots,
})

const isTime = (time: unknown): time is string => typeof time === 'string' && /^([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/.test(time)

function readSlots(sent: unknown, needsCount: boolean): Slot[] {
  const slots = (Array.isArray(sent) ? sent : []).map((entry): Slot => {
    const { startTime, endTime, num } = Object(entry) as Record<string, unknown>
    if (!isTime(startTime) || !isTime(endTime) || endTime <= startTime) throw refuse('结束时间必须大于起始时间')
    if (needsCount && !(Number.isInteger(Number(num)) && Number(num) > 0)) throw refuse('可预约数必须为正整数')
    return { startTime, endTime, ...(needsCount && { num: Number(num) }) }
  })
  if (slots.length > MAX_SLOTS) throw refuse('时间段过多')
  if (slots.some((slot, index) => index > 0 && slot.startTime <= slots[index - 1]!.endTime))
    throw refuse('每个营业时段的起始时间必须大于上一个营业时段的结束时间')
  return slots
}

/** Reads the rules of a week. Days without slots are closed and have no rule. */
function readRules(sent: unknown, needsCount = false): DayRule[] {
  const rules = (Array.isArray(sent) ? sent : []).map((entry): DayRule => {
    const { week, allDay, appointmentTimeDTOList } = Object(entry) as Record<string, unknown>
    if (!Number.isInteger(Number(week)) || Number(week) < 1 || Number(week) > 7) throw refuse('请选择营业日')
    const isWholeDay = Number(allDay) === 1
    const slots = readSlots(appointmentTimeDTOList, needsCount)
    const [first] = slots
    return {
      week: Number(week),
      allDay: isWholeDay ? 1 : 0,
      slots: isWholeDay && (first || !needsCount) ? [{ ...WHOLE_DAY, ...(needsCount && { num: first!.num }) }] : slots,
    }
  })
  if (new Set(rules.map(({ week }) => week)).size < rules.length) throw refuse('营业日重复')
  return rules.filter(({ slots }) => slots.length).sort((a, b) => a.week - b.week)
}

/** Opening hours and booking templates. Changes reach customers at once. */
export function serveLifeOpeningHours({ storeApi, db }: Platform) {
  const hoursOf = (shopId: number) => db(openingHours).get(shopId) ?? db(openingHours).add({ id: shopId, rules: [] })

  // The app requests this path with a double slash.
  storeApi.get('/city-store//business/businessTime', role, ({ shopId }) => ok(hoursOf(shopId).rules.map((rule) => toRule(rule, shopId))))

  storeApi.post('/city-store/business/addOrUpdateBusinessTimeRules', role, ({ shopId, body }) => {
    hoursOf(shopId).rules = readRules(body)
    return ok(null, '保存成功')
  })

  const toTemplate = ({ id, shopId, name, rules }: BookingTemplate): AppointmentTemplate => ({
    id,
    storeId: shopId,
    name,
    isDel: 0,
    storeAppointmentRulesList: rules.map((rule) => toRule(rule, shopId, id)),
  })

  storeApi.get('/city-store/storeAppointment/list', role, (call) =>
    rows(db(bookingTemplates).list({ shopId: call.shopId }), { ...call, pageSize: 1000 }, toTemplate),
  )

  storeApi.post('/city-store/storeAppointment/addOrUpdate', role, ({ shopId, text, body }) => {
    const existing = text('id') ? db(bookingTemplates).need(text('id'), '预约模板不存在', { shopId }) : undefined
    if (existing && text('isDel') === '1') {
      const user = db(lifeServices).find({ shopId, storeAppointmentId: existing.id })
      if (user) throw refuse(`商品“${user.prodName}”正在使用该模板，不能删除`)
      db(bookingTemplates).remove(existing.id)
      return ok(null, '删除成功')
    }
    const { storeAppointmentRulesList } = Object(body) as { storeAppointmentRulesList?: unknown }
    const rules = readRules(storeAppointmentRulesList, true)
    const hours = hoursOf(shopId).rules
    const isOpen = ({ week, slots }: DayRule) =>
      slots.every((slot) =>
        isWithinHours(
          hours.find((day) => day.week === week),
          slot,
        ),
      )
    // New templates are not checked: they may be copies of one that no longer fits the opening hours.
    if (existing && !rules.every(isOpen)) throw refuse('预约时间不在营业时间范围内，请重新设置')
    const name = text('name').slice(0, 50) || '未命名模板'
    if (existing) Object.assign(existing, { name, rules })
    else db(bookingTemplates).add({ shopId, name, rules })
    return ok(null, '保存成功')
  })
}
