/** The bookings of a store, with the actions of dealers and employees. */
import { ref, shallowRef, watch, type Ref } from 'vue'
import {
  acceptUsedCarReservation,
  getUsedCarStoreReservation,
  listUsedCarStoreBookedDates,
  listUsedCarStoreReservations,
  refuseUsedCarReservation,
  type CarReservationStatus,
  type CarStoreReservation,
} from '@/api/carReservations'
import { listUsedCarStoreStaff, type UsedCarStoreStaff, type UsedCarUser } from '@/api/carStores'
import { useChanges } from '@/components/localConsole/bookings/changes'
import { askForEvidence, askForAssignees } from '@/components/localConsole/bookings/popups'
import { formatDate } from '@/core/dates'
import { usePagedList } from '@/core/pagedList'
import { dataOf, needList, type Id } from '@/core/request'
import { withoutToken } from '@/core/uploads'
import { confirmDialog, maskWhile, toast } from '@/kit/feedback'
import { onVisibleAgain } from '@/kit/visibility'
import { choosePhotoSource } from '../pickSource'
import { isTimeOver } from '../reservationStates'
import { isDealer } from '../sellerStates'

/** Id of the store whose bookings the user handles: their own, or the one they work for. */
export const storeIdOf = (user: UsedCarUser) => (isDealer(user) ? user.businessId : user.employerId || user.businessId) || undefined

/** Actions are only possible until an employee is assigned. */
export function actionsOf(reservation: CarStoreReservation, now?: Date) {
  const { status, businessUserId } = reservation
  const isNew = !Number(status) && !businessUserId
  const canAssign = Number(status ?? 0) <= 1 && !businessUserId && !isTimeOver(reservation, now)
  return { isNew, canAssign }
}

/** "2026年5月1日" */
const formatDay = (date: string | undefined) => {
  const [year, month, day] = (date ?? '').split('-').map(Number)
  return day ? `${year}年${month}月${day}日` : ''
}

type Visit = Pick<CarStoreReservation, 'date' | 'timeRange'>

const formatTime = ({ date, timeRange }: Visit) => `${formatDay(date)} ${timeRange}`

/** Loads all pages, because a store has a few dozen employees at most. */
async function loadStaff(businessId: Id) {
  const staff: UsedCarStoreStaff[] = []
  for (let pageNum = 1; ; pageNum++) {
    const rows = await needList(listUsedCarStoreStaff({ businessId, pageNum, pageSize: 10, userName: '' }))
    staff.push(...rows)
    if (rows.length < 10) return staff
  }
}

interface ReservationOptions {
  /** Called for assigning an employee, and for the calendar. */
  findStoreId: () => Promise<Id | undefined>
  /** Text of the search field. A change applies from the next load of the list on. */
  typedKeyword?: Ref<string>
  /** Loads only the first ten bookings. */
  onlyFirstPage?: boolean
}

export function useReservations({ findStoreId, typedKeyword = ref(''), onlyFirstPage = false }: ReservationOptions) {
  const tab = ref<CarReservationStatus | ''>('')
  const isCalendar = ref(false)
  const day = ref(formatDate(new Date()))

  let keyword = ''
  const list = usePagedList<CarStoreReservation>(
    async (pageNum, pageSize) => {
      if (pageNum === 1) keyword = typedKeyword.value.trim()
      if (onlyFirstPage && pageNum > 1) return { rows: [] }
      const date = isCalendar.value ? day.value : ''
      return { rows: await needList(listUsedCarStoreReservations({ pageNum, pageSize, status: tab.value, keyword, date })) }
    },
    { id: ({ id }) => id },
  )

  const month = ref(day.value.slice(0, 7))
  const bookedDates = shallowRef<string[]>([])
  async function loadDates() {
    if (!isCalendar.value) return
    const sellerId = await findStoreId().catch(() => undefined)
    if (!sellerId) return
    const shown = month.value
    const [year = 0, number = 0] = shown.split('-').map(Number)
    const dates = await dataOf(listUsedCarStoreBookedDates({ sellerId, year, month: number }))
    if (dates !== undefined && shown === month.value) bookedDates.value = dates ?? []
  }
  function showMonth(next: string) {
    month.value = next
    bookedDates.value = []
    void loadDates()
  }

  watch(isCalendar, () => {
    month.value = day.value.slice(0, 7)
    void loadDates()
    void list.restart()
  })
  function chooseDay(next: string) {
    day.value = next
    void list.restart()
  }
  function show(next: CarReservationStatus | '') {
    if (next === tab.value) return
    tab.value = next
    // Closing the calendar also restarts the list.
    if (isCalendar.value) isCalendar.value = false
    else void list.restart()
  }

  const reload = () => Promise.all([list.reloadPages(), loadDates()])
  onVisibleAgain(reload)
  const { change, isStale } = useChanges(reload)

  /**
   * The buyer may have changed or cancelled the visit in the meantime, so the dealer has to agree to its current time. Undefined
   * if the visit fails to load.
   */
  async function confirmCurrentTime({ id, ...shown }: CarStoreReservation): Promise<boolean | undefined> {
    const visit = await maskWhile(dataOf(getUsedCarStoreReservation(id)))
    if (!visit) return undefined
    if (!actionsOf(visit).canAssign) {
      toast('该预约已取消或处理，无法接单')
      return false
    }
    if (formatTime(visit) === formatTime(shown)) return true
    const content = `买家已将看车时间改为 ${formatTime(visit)}，是否仍要接单？`
    return (await confirmDialog({ title: '预约时间已修改', content })) && confirmCurrentTime(visit)
  }

  function assign(reservation: CarStoreReservation) {
    const { id } = reservation
    if (isStale()) return
    return askForAssignees({
      load: async () => loadStaff((await findStoreId()) ?? ''),
      describe: ({ id: employee, userName, phone }) => ({ id: employee, name: userName, details: phone }),
      replaces: true,
      cancelText: '取消',
      confirmText: '确定',
      missingText: '请选择接待员工!',
      emptyText: '暂无员工',
      assign: async ([employee]) => {
        const isConfirmed = await confirmCurrentTime(reservation)
        if (isConfirmed)
          return change(() => acceptUsedCarReservation({ id, businessUserId: employee!.id }), '接单成功!', {
            failedText: '系统繁忙，请稍后再试!',
          })
        // The reloaded list shows the current time of the visit.
        if (isConfirmed === false) void reload()
        return isConfirmed === false
      },
    })
  }
  async function accept(reservation: CarStoreReservation) {
    if (isStale()) return
    const content = `是否确定要接单 ${formatTime(reservation)}的看车预约？`
    if (await confirmDialog({ title: '是否接单', content })) await assign(reservation)
  }
  function refuse({ id }: CarStoreReservation) {
    if (isStale()) return
    return askForEvidence({
      title: '拒绝接单原因：',
      placeholder: '拒绝接单原因描述，有助于用户更好的了解被拒绝的原因',
      missingText: '请输入拒绝接单原因',
      picturesOptional: true,
      transfer: withoutToken,
      chooseSource: choosePhotoSource,
      send: ({ text, pictures }) =>
        change(() => refuseUsedCarReservation({ id, refuse: text, refusePic: pictures }), '操作成功', {
          failedText: '系统繁忙,请稍后再试',
        }),
    })
  }

  return { tab, show, list, isCalendar, day, chooseDay, bookedDates, showMonth, accept, assign, refuse }
}

export type ReservationDesk = ReturnType<typeof useReservations>
