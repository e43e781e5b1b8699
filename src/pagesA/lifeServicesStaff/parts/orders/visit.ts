/** An employee's appointment with its texts read, and what its card shows on each page. */
import type { OrderedService } from '@/api/lifeStoreOrders'
import type { EmployeeAppointment } from '@/api/lifeStoreStaff'
import { latestArrival } from '@/components/localConsole/bookings/clock'
import type { Place } from '@/components/localConsole/bookings/desk'
import { readAppointment, type EmployeeVisit } from '@/components/localConsole/bookings/records'

interface Report {
  text?: string
  pictures?: string
}

export interface StaffVisit extends EmployeeVisit {
  /** `end` to the second: "23:59:59" ends a whole day. */
  until: string
  service?: OrderedService
  /** 4 complete, 5 the customer's code is written off, 6 to come. */
  status: number
  started?: Report
  ended?: Report
  abnormal?: Report
}

const readReport = (time?: string, text?: string, pictures?: string): Report | undefined => (time ? { text, pictures } : undefined)

export function readVisit(row: EmployeeAppointment): StaffVisit {
  return {
    ...readAppointment(row),
    until: row.endHour ?? '',
    service: row.childOrder?.qmProd,
    status: Number(row.orderOsa?.status),
    started: readReport(row.startServiceTime, row.startServiceEvidence, row.startServicePic),
    ended: readReport(row.endServiceTime, row.endServiceEvidence, row.endServicePic),
    abnormal: readReport(row.abnormalTime, row.abnormalEvidence, row.abnormalPic),
  }
}

export type VisitButton = '上报异常' | '确定服务' | '结束服务'

export function readCard({ status, started, ended, abnormal, start, end, service }: StaffVisit, place: Place) {
  const isDay = place === 'day'
  const isToCome = status === 6 && !abnormal
  const isAtWork = status === 5 && !!started && !ended
  const canStart = status === 5 && !started && !ended

  let state = ''
  if (isToCome) state = '待核销'
  else if (status === 5 && started && ended && !abnormal) state = '服务完成'
  else if (status === 4 && (isDay || !abnormal)) state = '已完成'

  const buttons: VisitButton[] = []
  if (isToCome) buttons.push('上报异常')
  if (canStart) buttons.push('确定服务')
  if (isAtWork) buttons.push('结束服务')

  return {
    state,
    buttons,
    isAtWork,
    isAbnormal: !!abnormal && (!isDay || status === 6),
    /** From then on somebody waits. */
    due: isToCome || canStart ? latestArrival(start, end) : undefined,
    arrival: status === 5 ? started : undefined,
    completion: status === 5 && started ? ended : undefined,
    service: place === 'desk' ? service : undefined,
  }
}
