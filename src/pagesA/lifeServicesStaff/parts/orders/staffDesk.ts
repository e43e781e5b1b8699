import * as staff from '@/api/lifeStaff'
import type { EmployeeAppointment } from '@/api/lifeStoreStaff'
import { BOOKED, reading, type DeskSide } from '@/components/localConsole/bookings/desk'
import { readVisit, type StaffVisit } from './visit'

export const staffDesk: DeskSide<StaffVisit, EmployeeAppointment> = {
  area: 'lifeServicesStaff',
  searchKey: 'searchQueryLifeServicesStaff',
  tabs: [
    { text: '已预约', value: BOOKED, list: reading(staff.listStaffReservations, readVisit) },
    { text: '进行中', value: 3, list: reading(staff.listStaffInProgressOrders, readVisit) },
    { text: '已完成', value: 5, list: reading(staff.listStaffFinishedOrders, readVisit) },
    { text: '异常单', value: 6, list: reading(staff.listStaffAbnormalOrders, readVisit) },
  ],
  listBookedDates: staff.listStaffBookedDates,
  listDay: staff.listStaffDayReservations,
}
