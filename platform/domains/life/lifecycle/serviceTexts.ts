/** Texts about a service that follow from its records, so merchants don't write them. */
import type { Platform } from '../../../platform'
import { bookingTemplates, openingHours, type DayRule, type Slot } from '../records/hours'
import { servicePromises, type LifeService } from '../records/services'
import { lifeShops } from '../records/shops'
import { addressOf } from './shopAddress'

const dayNames = ['周一', '周二', '周三', '周四', '周五', '周六', '周日']

/**
 * Cuts the times to hours and minutes, so "08:00:00" becomes "08:00".
 */
const toRange = ({ startTime, endTime }: Slot) => `${startTime.slice(0, 5)}-${endTime.slice(0, 5)}`
const toHours = ({ allDay, slots }: DayRule) => (allDay ? '24小时' : slots.map(toRange).join('、'))

/** Opening hours as text, of all days or only of `days`: "周一至周六 08:00-12:00、13:00-20:00；周日 09:00-17:00". */
export function hoursText({ db }: Pick<Platform, 'db'>, shopId: number, days?: number[]): string {
  // A shop without stored hours yields no rules and ends up as '暂停营业'. The filter makes a new
  // array, so the sort doesn't reorder the stored rules.
  const rules = (db(openingHours).get(shopId)?.rules ?? [])
    .filter(({ week }) => !days || days.includes(week))
    .sort((a, b) => a.week - b.week)
  const spans: { from: number; to: number; hours: string }[] = []
  for (const rule of rules) {
    const last = spans.at(-1)
    const hours = toHours(rule)
    // A span grows only when the hours are equal and the day follows directly. Equal hours on days
    // 1, 2, 3 and 5 give two spans, 周一至周三 and 周五, because day 4 is missing. This relies on the
    // sort by `week`.
    if (last?.hours === hours && last.to === rule.week - 1) last.to = rule.week
    else spans.push({ from: rule.week, to: rule.week, hours })
  }
  // Weeks count from 1 for Monday to 7 for Sunday, while the array starts at 0.
  const name = (week: number) => dayNames[week - 1]!
  return spans.map(({ from, to, hours }) => `${name(from)}${to > from ? `至${name(to)}` : ''} ${hours}`).join('；') || '暂停营业'
}

const showContent = ({ details }: LifeService) => JSON.stringify(details.map(({ title, description }) => ({ title, description })))

export function serviceTexts(platform: Pick<Platform, 'db'>, service: LifeService) {
  const shop = platform.db(lifeShops).need(service.shopId, '店铺不存在')
  const isHomeVisit = service.serviceType === 2
  // Keeps the days on which something can be booked. Without a template the result is undefined,
  // and hoursText then covers all opening days. An empty list is different: it matches no day and
  // gives '暂停营业'.
  const bookableDays = platform
    .db(bookingTemplates)
    .get(service.storeAppointmentId)
    ?.rules.filter(({ allDay, slots }) => allDay || slots.length)
    .map(({ week }) => week)
  return {
    content: showContent(service),
    onlineReservation: isHomeVisit ? ('1' as const) : ('0' as const),
    availableUseTime: hoursText(platform, service.shopId, isHomeVisit ? bookableDays : undefined),
    reservationRules: isHomeVisit ? '提前1小时在线预约' : '营业时间内免预约',
    refundPolicy: '未预约且未使用的券可随时申请退款，过期未使用自动退款；服务完成后7天内可申请售后。',
    merchantServices: servicePromises
      .filter(({ id }) => service.prodGuarantee.split(',').includes(String(id)))
      .map(({ serveName, remark }) => ({ serveName, remark })),
    suitableStores: [{ businessName: shop.businessName, address: addressOf(shop).whole }],
  }
}
