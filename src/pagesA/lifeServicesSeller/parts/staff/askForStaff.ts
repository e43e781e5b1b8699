import { listLifeStoreAvailableEmployees, type LifeStoreEmployee } from '@/api/lifeStoreStaff'
import { askWhoGoes } from '@/components/localConsole/bookings/popups'
import { needList } from '@/core/request'

export interface Visit {
  /** "2026-05-01", "09:00" */
  date: string
  starHour: string
  endHour: string
  /** Absent where one person takes over from another. */
  staffNeeded?: number
}

/** Offers who is free for a visit. `assign` sends the choice; the popup stays until it says true. */
export const askForStaff = ({ staffNeeded, ...time }: Visit, assign: (staff: LifeStoreEmployee[]) => Promise<boolean | undefined>) =>
  askWhoGoes({
    load: () => needList(listLifeStoreAvailableEmployees({ name: '', ...time })),
    describe: ({ id, userIndex }) => ({ id, name: userIndex.nickName, line: userIndex.userName }),
    count: staffNeeded,
    missingText: staffNeeded === undefined ? '请选择员工' : '分配人数不够',
    emptyText: '该时段没有空闲的员工',
    assign: (staff) => assign([...staff].sort((a, b) => Number(a.id) - Number(b.id))),
  })
