import type { CarReservationStatus } from '@/api/carReservations'
import { table, type DataContext } from '../../../records'
import { formatTime } from '../../../times'
import { demoUser, isSimulatedAccount, users } from '../../people/records'
import { demoCars, serviceBookPicture } from '../catalogue'
import { toDay } from '../days'
import { cars, isOnSale } from './cars'
import { DEMO_STORE, employees } from './stores'

export interface Review {
  score: number
  comment: string
  isAnonymous: boolean
  reply: string
  /** "2026-05-01 08:30:00" */
  date: string
}

export interface Reservation {
  id: number
  userId: number
  carId: number
  storeId: number
  /** "2026-05-01" */
  date: string
  timeRange: string
  phone: string
  status: CarReservationStatus
  refuse: string
  refusePic: string
  /** 0 until an employee is assigned. */
  employeeId: number
  createdAt: number
  review?: Review
}

export interface Complaint {
  id: number
  userId: number
  reservationId: number
  carId: number
  phone: string
  info: string
  pic: string
  createdAt: number
  isHandled: boolean
  feedback: string
  feedbackTime: string
}

const DAY = 24 * 3600_000

/** Stars, the buyer's comment and, after "|", the dealer's reply. */
const opinions = [
  '5车况和描述一致，师傅讲解很耐心，当天就定了。|感谢信任，祝您用车愉快！',
  '4里程真实，内饰保养得不错，就是停车有点难找。|',
  '5约的时间一到就有人接待，还陪着试驾了一圈。|欢迎下次带朋友来。',
  '3车还可以，价格谈不下来，再考虑一下。|价格已经是底价了，您可以再看看同款。',
  '5检测报告给得很齐全，底盘也升起来看了。|',
  '4外观有两处小划痕，提前就说明了，比较实在。|我们会在交车前处理好的。',
] // prettier-ignore

const texts = ['预约很快就确认了，', '周末去看的，', '第二次来这家店，', '朋友推荐来的，', '开了四十分钟过去，']

interface Plan {
  carId: number
  userId: number
  status: CarReservationStatus
  /** Days from today. */
  days: number
  opinion?: number
}

export const reservations = table<Reservation>('usedCarReservations', (context) => {
  const { db, schedule } = context
  const now = schedule.now()
  const make = ({ carId, userId, status, days, opinion }: Plan, index: number): Omit<Reservation, 'id'> => {
    const car = db(cars).get(carId)!
    const [text = '', reply = ''] = (opinions[(opinion ?? 0) % opinions.length] ?? '').split('|')
    const hasEmployee = [1, 2, 5].includes(status)
    const start = 9 + (index % 8)
    return {
      userId,
      carId,
      storeId: car.businessId,
      date: toDay(now + days * DAY),
      timeRange: `${String(start).padStart(2, '0')}:00-${start + 1}:00`,
      phone: db(users).get(userId)!.phone || '13900000000',
      status,
      refuse: status === 4 ? '这辆车已被其他客户预定，您可以看看店里的同款。' : '',
      refusePic: status === 4 ? serviceBookPicture : '',
      employeeId: hasEmployee
        ? (db(employees).list({ storeId: car.businessId })[index % 3]?.id ?? db(employees).find({ storeId: car.businessId })!.id)
        : 0,
      createdAt: now + Math.min(0, days) * DAY - (index + 1) * 3600_000,
      ...(opinion !== undefined && {
        review: {
          score: Number(text[0]),
          comment: (opinion >= opinions.length ? texts[opinion % texts.length]! : '') + text.slice(1),
          isAnonymous: opinion % 4 === 1,
          reply,
          date: formatTime(now + (days + 1) * DAY - 3600_000),
        },
      }),
    }
  }
  return plan(context).map(make)
})

/** Reservations in every state for the demo buyer and the demo dealer, and reviews for most cars. */
function plan({ db }: DataContext): Plan[] {
  // Only demo cars: a dealer may have published others before this table is first used.
  const sold = db(cars).list((car) => car.id <= demoCars.length && isOnSale(car) && car.businessId)
  const own = sold.filter(({ businessId }) => businessId === DEMO_STORE).map(({ id }) => id)
  const others = sold.filter(({ businessId }) => businessId !== DEMO_STORE).map(({ id }) => id)
  const visitors = db(users)
    .list(isSimulatedAccount)
    .map(({ id }) => id)
  const visitor = (index: number) => visitors[index % visitors.length]!

  const reviewed = [...own.slice(0, 1), ...others].flatMap((carId, at) =>
    Array.from({ length: at ? at % 3 : 13 }, (_, index) => ({
      carId,
      userId: visitor(at + index),
      status: 5 as const,
      days: -3 - at - index * 4,
      opinion: at + index,
    })),
  )
  const states: [status: CarReservationStatus, days: number][] = [[0, 1], [1, 2], [2, -1], [3, 1], [4, 2], [5, -6]] // prettier-ignore
  const visits = [0, 1].flatMap((round) =>
    states.map(([status, days], index) => ({
      carId: own[(round * 5 + index + 1) % own.length]!,
      userId: visitor(index + round * 3),
      status,
      days: days + round,
      ...(status === 5 && { opinion: index + round }),
    })),
  )
  const buyers = states.map(([status, days], index) => ({
    // The new reservation and the unanswered review go to the demo dealer, who can respond to them.
    carId: status === 0 || status === 5 ? own[index + 2]! : others[index * 3 + 1]!,
    userId: demoUser.buyer,
    status,
    days,
    ...(status === 5 && { opinion: 1 }),
  }))
  return [...reviewed, ...visits, ...buyers]
}

export const complaints = table<Complaint>('usedCarComplaints', ({ db, schedule }) => {
  const now = schedule.now()
  const visit = db(reservations).find({ userId: demoUser.buyer, status: 5 })!
  const about = { userId: demoUser.buyer, reservationId: visit.id, carId: visit.carId, phone: visit.phone, pic: serviceBookPicture }
  return [
    {
      ...about,
      info: '到店后等了四十分钟才有人接待。',
      createdAt: now - 5 * DAY,
      isHandled: true,
      feedback: '已与店铺核实，当天接待人员不足，店铺向您致歉并赠送一次免费检测。',
      feedbackTime: formatTime(now - 4 * DAY),
    },
    { ...about, info: '保养记录与页面上写的不一致。', createdAt: now - 2 * 3600_000, isHandled: false, feedback: '', feedbackTime: '' },
  ]
})
