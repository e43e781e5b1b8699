/** Texts and actions for each state of a viewing reservation, for the buyer and for the store. */
import type { CarReservation, CarReservationStatus } from '@/api/carReservations'
import { toChinaTime } from '@/core/dates'

export type BuyerAction = 'cancel' | 'change' | 'rebook' | 'call' | 'complain' | 'review'

export const buyerActionTexts: Record<BuyerAction, string> = {
  cancel: '取消预约',
  change: '修改预约',
  rebook: '重新预约',
  call: '联系商家',
  complain: '投诉',
  review: '评价',
}

interface StateTexts {
  /** Shown in lists. */
  text: string
  /** Shown on the details page. */
  title: string
  tip: string
  icon: string
}

interface ReservationState {
  /** The visit is requested or accepted, and has not taken place yet. */
  isOpen: boolean
  buyer: StateTexts & { listActions: BuyerAction[]; actions: BuyerAction[] }
  store: StateTexts
}

const icon = (name: string) => `/static/usedCar/${name}.png`
const clock = icon('time-circle-filled')
const greyClock = icon('time-circle-filled-black')
const closedTip = (done: string) => `此订单已${done}服务，详情可在下方查看`

const states: Record<CarReservationStatus, ReservationState> = {
  0: {
    isOpen: true,
    buyer: {
      text: '待确认',
      title: '请耐心等待商家接单',
      tip: '您已提交看车申请，请耐心等待商家处理',
      icon: clock,
      listActions: ['cancel', 'change'],
      actions: ['cancel', 'change'],
    },
    store: { text: '待接单', title: '新的看车预约，请尽快处理', tip: '用户已提交看车申请，请在预约单列表中处理', icon: clock },
  },
  1: {
    isOpen: true,
    buyer: {
      text: '待看车',
      title: '商家已接单，请按照约定时间上门看车',
      tip: '您的预约商家已处理，请按照约定时间进行看车',
      icon: icon('check-circle-filled'),
      listActions: ['cancel'],
      actions: ['cancel'],
    },
    store: { text: '待看车', title: '已接单，等待用户上门看车', tip: '您已接受用户的看车预约，请耐心等待用户上门看车', icon: clock },
  },
  2: {
    isOpen: false,
    buyer: {
      text: '已完成',
      title: '订单已完成',
      tip: closedTip('完成'),
      icon: greyClock,
      listActions: ['call'],
      actions: ['complain', 'review'],
    },
    store: { text: '已完成', title: '订单已完成', tip: closedTip('完成'), icon: greyClock },
  },
  3: {
    isOpen: false,
    buyer: {
      text: '已取消',
      title: '预约已取消',
      tip: closedTip('取消'),
      icon: greyClock,
      listActions: ['rebook'],
      actions: ['rebook'],
    },
    store: { text: '已取消', title: '预约已取消', tip: closedTip('取消'), icon: greyClock },
  },
  4: {
    isOpen: false,
    buyer: {
      text: '已拒绝',
      title: '商家拒绝了您的预约申请',
      tip: '您可以重新预约，如果超出时间您未处理，本次申请将关闭',
      icon: icon('warning-circle-filled'),
      listActions: ['rebook'],
      actions: ['rebook'],
    },
    store: { text: '已拒绝', title: '订单已拒绝', tip: '您已拒绝用户的预约申请', icon: icon('warning-circle-filled') },
  },
  5: {
    isOpen: false,
    buyer: { text: '已评价', title: '订单已评价', tip: closedTip('评价'), icon: greyClock, listActions: ['call'], actions: [] },
    store: { text: '已评价', title: '订单已评价', tip: closedTip('评价'), icon: greyClock },
  },
}

const none = { text: '', title: '', tip: '', icon: greyClock }
const unknown: ReservationState = { isOpen: false, buyer: { ...none, listActions: [], actions: [] }, store: none }

/** An unknown status has no text and no actions. */
export const reservationState = ({ status }: Pick<CarReservation, 'status'>): ReservationState =>
  states[Number(status ?? 0) as CarReservationStatus] ?? unknown

interface Tab {
  text: string
  status: CarReservationStatus | ''
}

export const buyerTabs: Tab[] = [
  { text: '全部', status: '' },
  { text: '待看车', status: 1 },
  { text: '待评价', status: 2 },
  { text: '已完成', status: 5 },
  { text: '已取消', status: 3 },
]

export const storeTabs: Tab[] = [
  { text: '全部', status: '' },
  { text: '新订单', status: 0 },
  { text: '已接单', status: 1 },
  { text: '已完成', status: 2 },
  { text: '已取消', status: 3 },
  { text: '已拒绝', status: 4 },
]

const HALF_A_YEAR = 183 * 24 * 3600_000

/**
 * Whether a buyer's reservation is still to come, in which case the car cannot be booked again. Its date has no year ("05-01").
 */
export function isUpcoming(reservation: Pick<CarReservation, 'status' | 'date' | 'timeRange'>, now = new Date()): boolean {
  if (!reservationState(reservation).isOpen) return false
  const [month = 0, day = 0] = reservation.date.split('-').slice(-2).map(Number)
  const [hour = 24, minute = 0] = (reservation.timeRange?.split('-')[1] ?? '').split(':').map(Number)
  const clock = toChinaTime(now)
  const distance = toChinaTime(`${clock.year()}-${month}-${day} ${hour}:${minute}`).diff(clock)
  // The year is missing, so the nearest possible date counts.
  return (distance > 0 && distance < HALF_A_YEAR) || distance < -HALF_A_YEAR
}

/** Whether the time of a store's reservation ("2026-05-01", "09:00-10:00") has passed, so that it can no longer be accepted. */
export function isTimeOver({ date, timeRange }: Pick<CarReservation, 'date' | 'timeRange'>, now = new Date()): boolean {
  const end = timeRange?.split('-')[1] ?? ''
  return `${date} ${end}` <= toChinaTime(now).format('YYYY-MM-DD HH:mm')
}
