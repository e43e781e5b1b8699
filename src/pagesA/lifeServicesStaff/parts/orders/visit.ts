/** An employee's appointment with its JSON texts parsed, and the contents of its card on each page. */
import type { OrderedService } from '@/api/lifeStoreOrders'
import type { EmployeeAppointment } from '@/api/lifeStoreStaff'
import { latestArrival } from '@/components/localConsole/bookings/clock'
import type { DeskPage } from '@/components/localConsole/bookings/desk'
import { readAppointment, type EmployeeVisit } from '@/components/localConsole/bookings/records'

interface Report {
  text?: string
  pictures?: string
}

export interface StaffVisit extends EmployeeVisit {
  /** `end` with seconds, such as "23:59:59" at the end of a whole day. */
  exactEnd: string
  service?: OrderedService
  /** 4 completed, 5 the customer's code was redeemed, 6 upcoming. */
  status: number
  started?: Report
  ended?: Report
  abnormal?: Report
}

const readReport = (time?: string, text?: string, pictures?: string): Report | undefined => (time ? { text, pictures } : undefined)

export function readVisit(row: EmployeeAppointment): StaffVisit {
  return {
    ...readAppointment(row),
    exactEnd: row.endHour ?? '',
    service: row.childOrder?.qmProd,
    status: Number(row.orderOsa?.status),
    started: readReport(row.startServiceTime, row.startServiceEvidence, row.startServicePic),
    ended: readReport(row.endServiceTime, row.endServiceEvidence, row.endServicePic),
    abnormal: readReport(row.abnormalTime, row.abnormalEvidence, row.abnormalPic),
  }
}

export type VisitButton = '上报异常' | '确定服务' | '结束服务'

export function readCard({ status, started, ended, abnormal, start, end, service }: StaffVisit, page: DeskPage) {
  const isDay = page === 'day'
  const isUpcoming = status === 6 && !abnormal
  const isAtWork = status === 5 && !!started && !ended
  const canStart = status === 5 && !started && !ended

  let state = ''
  if (isUpcoming) state = '待核销'
  else if (status === 5 && started && ended && !abnormal) state = '服务完成'
  else if (status === 4 && (isDay || !abnormal)) state = '已完成'

  const buttons: VisitButton[] = []
  if (isUpcoming) buttons.push('上报异常')
  if (canStart) buttons.push('确定服务')
  if (isAtWork) buttons.push('结束服务')

  return {
    state,
    buttons,
    isAtWork,
    isAbnormal: !!abnormal && (!isDay || status === 6),
    /** The latest time to arrive. Undefined once the service has started. */
    due: isUpcoming || canStart ? latestArrival(start, end) : undefined,
    arrival: status === 5 ? started : undefined,
    completion: status === 5 && started ? ended : undefined,
    service: page === 'desk' ? service : undefined,
  }
}
