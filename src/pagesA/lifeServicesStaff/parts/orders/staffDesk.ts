import * as staff from '@/api/lifeStaff'
import type { EmployeeAppointment } from '@/api/lifeStoreStaff'
import { BOOKED, createListLoader, type DeskSide } from '@/components/localConsole/bookings/desk'
import { readVisit, type StaffVisit } from './visit'

export const staffDesk: DeskSide<StaffVisit, EmployeeAppointment> = {
  area: 'lifeServicesStaff',
  searchKey: 'searchQueryLifeServicesStaff',
  tabs: [
    { text: '已预约', value: BOOKED, list: createListLoader(staff.listStaffReservations, readVisit) },
    { text: '进行中', value: 3, list: createListLoader(staff.listStaffInProgressOrders, readVisit) },
    { text: '已完成', value: 5, list: createListLoader(staff.listStaffFinishedOrders, readVisit) },
    { text: '异常单', value: 6, list: createListLoader(staff.listStaffAbnormalOrders, readVisit) },
  ],
  listBookedDates: staff.listStaffBookedDates,
  listDay: staff.listStaffDayReservations,
}
