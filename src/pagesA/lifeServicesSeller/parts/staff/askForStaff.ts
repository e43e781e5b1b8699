import { listLifeStoreAvailableEmployees, type LifeStoreEmployee } from '@/api/lifeStoreStaff'
import { askForAssignees } from '@/components/localConsole/bookings/popups'
import { needList } from '@/core/request'

export interface Visit {
  /** Date such as "2026-05-01", hours such as "09:00". */
  date: string
  starHour: string
  endHour: string
  /** Undefined when one person takes over from another. */
  staffNeeded?: number
}

/**
 * Lets the merchant choose from the staff who are free for a visit. `assign` submits the choice; the popup stays open until it
 * resolves with true.
 */
export const askForStaff = ({ staffNeeded, ...time }: Visit, assign: (staff: LifeStoreEmployee[]) => Promise<boolean | undefined>) =>
  askForAssignees({
    load: () => needList(listLifeStoreAvailableEmployees({ name: '', ...time })),
    describe: ({ id, userIndex }) => ({ id, name: userIndex.nickName, details: userIndex.userName }),
    count: staffNeeded,
    missingText: staffNeeded === undefined ? '请选择员工' : '分配人数不够',
    emptyText: '该时段没有空闲的员工',
    assign: (staff) => assign([...staff].sort((a, b) => Number(a.id) - Number(b.id))),
  })
