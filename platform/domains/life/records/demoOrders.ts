import type { Draft, DataContext } from '../../../records'
import { formatTime } from '../../../times'
import { makePastOrder } from '../../localShops/demoRecords'
import { PAY_WITHIN } from '../../localShops/orders'
import { demoPictures } from '../../../demoPictures'
import { demoUser, users } from '../../people/records'
import { userAddresses } from '../../places/addressBook'
import { bookingTemplates, type Slot } from './hours'
import type { LifeOrder } from './orders'
import { lifeServices } from './services'
import { employees } from './staff'
import { makeTickets, nextPartId, type Contact, type Evidence, type AfterSalesCase, type Ticket, type TicketStatus } from './tickets'

const HOUR = 3600_000
const DAY = 24 * HOUR

interface Plan {
  userId: number
  shopId?: number
  /** Indexes in the shop's menu, with the quantity. */
  services: [index: number, num: number][]
  hoursAgo: number
  /** One for each ticket. The last one applies to all further tickets. */
  states: TicketStatus[]
  /** The appointment, in days from today. */
  day?: number
  /** Index of the slot on that day. */
  slot?: number
  staff?: number[]
  /** How far the staff have got with the service. */
  work?: 'started' | 'ended' | 'abnormal'
  arbitration?: Ticket['arbitration']
  serve?: Pick<AfterSalesCase, 'kind' | 'step' | 'reason' | 'supplement'>
  remark?: string
  isReviewed?: boolean
  /** Only for unpaid orders. */
  pay?: 'open' | 'cancelled'
}

const { seller, buyer, newcomer } = demoUser

/** Orders for every list of the demo seller's console, and tickets for the demo accounts. */
const plans: Plan[] = [
  { userId: 7, services: [[0, 1]], hoursAgo: 1, states: [3], remark: '家里有猫，请轻一点' },
  { userId: newcomer, services: [[4, 2]], hoursAgo: 2, states: [3, 2], day: 2, slot: 1 },
  { userId: 8, services: [[1, 1]], hoursAgo: 3, states: [1], day: 0, slot: 4, remark: '地下车库可以停车' },
  { userId: 9, services: [[2, 1]], hoursAgo: 5, states: [1], day: 1, slot: 0 },
  { userId: 10, services: [[8, 2]], hoursAgo: 7, states: [1, 6], day: 2, slot: 2, staff: [buyer] },
  { userId: 11, services: [[5, 1]], hoursAgo: 9, states: [1], day: 5, slot: 3 },
  { userId: 12, services: [[3, 1]], hoursAgo: 20, states: [6], day: 0, slot: 3, staff: [buyer] },
  { userId: 13, services: [[9, 1]], hoursAgo: 22, states: [6], day: 1, slot: 2, staff: [4] },
  { userId: 7, services: [[6, 1]], hoursAgo: 26, states: [6], day: 3, slot: 1, staff: [buyer] },
  { userId: 8, services: [[0, 1]], hoursAgo: 28, states: [5], day: 0, slot: 2, staff: [buyer] },
  { userId: 9, services: [[7, 1]], hoursAgo: 30, states: [5], day: 0, slot: 1, staff: [buyer], work: 'started' },
  { userId: 10, services: [[10, 1]], hoursAgo: 33, states: [5], day: 0, slot: 0, staff: [5], work: 'ended' },
  { userId: 11, services: [[1, 1]], hoursAgo: 40, states: [9], day: -1, slot: 1, staff: [buyer], work: 'abnormal' },
  { userId: 12, services: [[4, 1]], hoursAgo: 60, states: [9], day: -2, slot: 0, staff: [4], work: 'abnormal', arbitration: 1 },
  { userId: 13, services: [[6, 1]], hoursAgo: 70, states: [7], day: -1, slot: 2 },
  { userId: 7, services: [[12, 2]], hoursAgo: 8, states: [3, 5] },
  { userId: 8, services: [[11, 1]], hoursAgo: 50, states: [4] },
  {
    userId: 9,
    services: [[5, 1]],
    hoursAgo: 80,
    states: [4],
    day: -2,
    slot: 3,
    staff: [5],
    work: 'ended',
    serve: { kind: 'afterSale', step: 'reviewed', reason: '服务质量不符合预期', supplement: '卫生间的角落没有清洁干净' },
  },
  {
    userId: 10,
    services: [[3, 1]],
    hoursAgo: 90,
    states: [4],
    day: -3,
    slot: 1,
    staff: [4],
    work: 'ended',
    serve: { kind: 'afterSale', step: 'reviewed', reason: '服务人员迟到', supplement: '比约定时间晚了一个小时' },
  },
  {
    userId: 11,
    services: [[8, 1]],
    hoursAgo: 130,
    states: [4],
    day: -4,
    slot: 0,
    staff: [6],
    work: 'ended',
    serve: { kind: 'afterSale', step: 'refused', reason: '与描述不符', supplement: '感觉洗得不够干净' },
  },
  {
    userId: 12,
    services: [[0, 1]],
    hoursAgo: 150,
    states: [3],
    serve: { kind: 'refund', step: 'paid', reason: '计划有变，不需要了', supplement: '' },
  },

  { userId: buyer, shopId: 2, services: [[0, 3]], hoursAgo: 30, states: [3] },
  { userId: buyer, shopId: 9, services: [[0, 1]], hoursAgo: 26, states: [3] },
  {
    userId: buyer,
    shopId: 17,
    services: [
      [0, 1],
      [4, 1],
    ],
    hoursAgo: 75,
    states: [4],
    day: -2,
    slot: 1,
    staff: [8],
    work: 'ended',
  },
  { userId: buyer, shopId: 4, services: [[0, 1]], hoursAgo: 9 * 24, states: [4], isReviewed: true },
  { userId: seller, shopId: 7, services: [[0, 1]], hoursAgo: 3 * 24, states: [4] },
]

/** Orders of the demo accounts in states that `plans` lacks. They come last, so that the other orders keep their ids. */
const further: Plan[] = [
  { userId: buyer, shopId: 17, services: [[1, 1]], hoursAgo: 0, states: [], pay: 'open' },
  {
    userId: buyer,
    shopId: 17,
    services: [
      [0, 1],
      [2, 2],
    ],
    hoursAgo: 4,
    states: [1, 6, 2],
    day: 2,
    slot: 1,
    staff: [8],
  },
  { userId: buyer, shopId: 2, services: [[1, 2]], hoursAgo: 50, states: [5, 3] },
  { userId: buyer, shopId: 4, services: [[1, 1]], hoursAgo: 60, states: [], pay: 'cancelled' },
  { userId: buyer, shopId: 17, services: [[3, 1]], hoursAgo: 70, states: [7], day: -1, slot: 2 },
  {
    userId: buyer,
    shopId: 17,
    services: [[1, 1]],
    hoursAgo: 130,
    states: [4],
    day: -4,
    slot: 0,
    staff: [8],
    work: 'ended',
    serve: { kind: 'afterSale', step: 'refused', reason: '与描述不符', supplement: '窗台没有擦' },
  },
  { userId: seller, shopId: 17, services: [[0, 1]], hoursAgo: 6, states: [1], day: 1, slot: 2 },
  { userId: seller, shopId: 2, services: [[0, 2]], hoursAgo: 28, states: [3] },
]

/** Completed orders of the past weeks, some with several tickets. */
const past: Plan[] = Array.from({ length: 82 }, (_, index) => {
  const day = -5 - Math.floor(index * 0.7)
  const service = (index * 5) % 13
  return {
    userId: 4 + ((index * 3) % 10),
    services: [[service, index % 6 === 0 ? 2 : 1]],
    hoursAgo: (2 - day) * 24 + (index % 9),
    states: [4],
    ...(service < 11 && { day, slot: index % 4, staff: [[buyer, 4, 5, 6][index % 4]!], work: 'ended' as const }),
    isReviewed: index % 2 === 0,
  }
})

const streets = ['文苑路', '翠柏路', '古墩路', '学院路', '莫干山路']

function contactOf({ db }: DataContext, userId: number): Contact {
  const savedAddress = db(userAddresses).find({ userId })
  const name = db(users).need(userId, '').nickName
  const { province_name, city_name, area_name, street_name } = savedAddress?.address ?? {}
  return {
    userName: savedAddress?.consignee ?? name,
    phone: savedAddress?.phone ?? `0001000${String(userId).padStart(4, '0')}`,
    address: savedAddress
      ? [province_name, city_name, area_name, street_name, savedAddress.info].join('')
      : `浙江省杭州市西湖区${streets[userId % streets.length]}${userId * 8}号${(userId % 6) + 1}幢${userId}02室`,
    distance: 1 + (userId % 5) * 0.6,
  }
}

/** `find` returns the stored order. Later changes have to go there, not to the draft. */
export function makeDemoOrders(context: DataContext, find: (id: number) => LifeOrder | undefined): Draft<LifeOrder>[] {
  const { db, schedule } = context
  const now = schedule.now()
  const all = [...[...plans, ...past].sort((a, b) => b.hoursAgo - a.hoursAgo), ...further]

  function book(ticket: Ticket, shopId: number, { day = 0, slot = 0 }: Plan) {
    const at = new Date(now)
    at.setHours(12, 0, 0, 0)
    at.setDate(at.getDate() + day)
    const rule = db(bookingTemplates)
      .get(shopId)
      ?.rules.find(({ week }) => week === (at.getDay() || 7))
    const found = rule?.slots[slot % rule.slots.length] ?? ({ startTime: '09:00:00', endTime: '10:30:00' } satisfies Slot)
    ticket.booking = { date: formatTime(at.getTime()).slice(0, 10), start: found.startTime, end: found.endTime, templateId: shopId }
  }

  function addJobs(ticket: Ticket, shopId: number, pic: string, { staff = [], work: done }: Plan) {
    const begin = new Date(`${ticket.booking!.date}T${ticket.booking!.start}`).getTime()
    const proof = (text: string, minutes: number): Evidence => ({ at: Math.min(now, begin + minutes * 60_000), text, pics: pic })
    for (const userId of staff) {
      const employeeId = db(employees).find({ shopId, userId })?.id ?? 0
      ticket.jobs.push({
        id: nextPartId(ticket, ticket.jobs),
        employeeId,
        userId,
        ...((done === 'started' || done === 'ended') && { started: proof('已到达，工具和现场都检查过了', 2) }),
        ...(done === 'ended' && { ended: proof('服务完成，现场已清理干净', 80) }),
        ...(done === 'abnormal' && { abnormal: proof('到达后顾客不在家，电话无人接听', 20) }),
      })
    }
  }

  function addCase(order: LifeOrder, ticket: Ticket, serve: NonNullable<Plan['serve']>) {
    const appliedAt = order.paidAt + 40 * HOUR < now ? order.paidAt + 40 * HOUR : now - HOUR
    const isAnswered = serve.step === 'refused' || serve.step === 'paid'
    ticket.serves.push({
      ...serve,
      id: nextPartId(ticket, ticket.serves),
      amount: ticket.paid,
      supplementPic: serve.kind === 'afterSale' ? demoPictures.rooms[3]! : '',
      rejectReason: serve.step === 'refused' ? '服务完成时您已当面确认，现场照片显示清洗干净' : '',
      rejectPic: serve.step === 'refused' ? demoPictures.rooms[5]! : '',
      appliedAt,
      reviewedAt: appliedAt + 60_000,
      answeredAt: isAnswered ? appliedAt + 120_000 : 0,
      paidAt: serve.step === 'paid' ? appliedAt + 180_000 : 0,
    })
    if (serve.step === 'paid') addRefund(order, ticket)
  }

  function addRefund(order: LifeOrder, ticket: Ticket) {
    const line = order.lines.find(({ id }) => id === ticket.lineId)!
    line.refunded += ticket.paid
    line.returned += 1
    order.refunded += ticket.paid
  }

  function expireUnpaid(id: number) {
    const order = find(id)
    if (order?.pay === 'open') order.pay = 'late'
  }

  return all.map((plan, index) => {
    const { userId, shopId = 1, services, hoursAgo, states, serve, arbitration } = plan
    const id = index + 1
    const base = makePastOrder({
      id, letter: 'L', userId, shopId, goods: services, menu: db(lifeServices).list({ shopId }), fees: 0,
      remark: plan.remark ?? '', isReviewed: plan.isReviewed ?? false, payWay: id % 2 ? 1 : 2, paidAt: now - hoursAgo * HOUR,
    }) // prettier-ignore
    const { lines, paidAt } = base
    const contact = contactOf(context, userId)
    if (plan.pay) {
      if (plan.pay === 'open') schedule.after(PAY_WITHIN, () => expireUnpaid(id))
      return { ...base, contact, pay: plan.pay, paidAt: 0, paidByApp: 0, tickets: [] }
    }
    const order: LifeOrder = {
      ...base,
      contact,
      tickets: makeTickets({ ...base, contact }, (serviceId) => db(lifeServices).need(serviceId, '')),
    }

    order.tickets.forEach((ticket, at) => {
      const status = states[Math.min(at, states.length - 1)]!
      ticket.status = status
      if (ticket.serviceType === 2 && status !== 3) {
        book(ticket, shopId, plan)
        if (![1, 2, 7].includes(status)) addJobs(ticket, shopId, lines[0]!.pic, plan)
      }
      const usedAt = Math.min(now - HOUR, paidAt + DAY)
      if (status === 4 || status === 5) ticket.redeemedAt = usedAt
      if (status === 4) Object.assign(ticket, { completedAt: usedAt, isSettled: true })
      if (status === 9 && arbitration !== undefined) ticket.arbitration = arbitration
      if (status === 7) {
        addCase(order, ticket, { kind: 'refund', step: 'paid', reason: '商家取消预约', supplement: '' })
      }
      if (serve) addCase(order, ticket, serve)
    })
    return order
  })
}
