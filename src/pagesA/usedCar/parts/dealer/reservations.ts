/** The bookings of a store: what a dealer and the staff see of them, and what they do with them. */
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
import { askForEvidence, askWhoGoes } from '@/components/localConsole/bookings/popups'
import { formatDate } from '@/core/dates'
import { usePagedList } from '@/core/pagedList'
import { dataOf, needList, type Id } from '@/core/request'
import { unsigned } from '@/core/uploads'
import { confirmDialog, maskWhile, toast } from '@/kit/feedback'
import { onSeenAgain } from '@/kit/inSight'
import { choosePhotoSource } from '../pickSource'
import { isTimeOver } from '../reservationStates'
import { isDealer } from '../sellerStates'

/** The store whose bookings a person handles: their own, or the one that employs them. */
export const workplaceOf = (user: UsedCarUser) => (isDealer(user) ? user.businessId : user.employerId || user.businessId) || undefined

/** Until somebody is named who receives the buyer. */
export function actionsOf(reservation: CarStoreReservation, now?: Date) {
  const { status, businessUserId } = reservation
  const isNew = !Number(status) && !businessUserId
  const canAssign = Number(status ?? 0) <= 1 && !businessUserId && !isTimeOver(reservation, now)
  return { isNew, canAssign }
}

/** "2026年5月1日" */
const writeDay = (date: string | undefined) => {
  const [year, month, day] = (date ?? '').split('-').map(Number)
  return day ? `${year}年${month}月${day}日` : ''
}

type Visit = Pick<CarStoreReservation, 'date' | 'timeRange'>

const writeTime = ({ date, timeRange }: Visit) => `${writeDay(date)} ${timeRange}`

/** All of them: a store has a few dozen at most. */
async function loadStaff(businessId: Id) {
  const staff: UsedCarStoreStaff[] = []
  for (let pageNum = 1; ; pageNum++) {
    const rows = await needList(listUsedCarStoreStaff({ businessId, pageNum, pageSize: 10, userName: '' }))
    staff.push(...rows)
    if (rows.length < 10) return staff
  }
}

interface DeskOptions {
  /** Asked when somebody is to be named, and for the calendar. */
  findStore: () => Promise<Id | undefined>
  /** What is typed into the search field counts from the next load on. */
  words?: Ref<string>
  /** The first ten alone. */
  isShort?: boolean
}

export function useReservations({ findStore, words = ref(''), isShort = false }: DeskOptions) {
  const tab = ref<CarReservationStatus | ''>('')
  const isCalendar = ref(false)
  const day = ref(formatDate(new Date()))

  let keyword = ''
  const list = usePagedList<CarStoreReservation>(
    async (pageNum, pageSize) => {
      if (pageNum === 1) keyword = words.value.trim()
      if (isShort && pageNum > 1) return { rows: [] }
      const date = isCalendar.value ? day.value : ''
      return { rows: await needList(listUsedCarStoreReservations({ pageNum, pageSize, status: tab.value, keyword, date })) }
    },
    { id: ({ id }) => id },
  )

  const month = ref(day.value.slice(0, 7))
  const bookedDates = shallowRef<string[]>([])
  async function loadDates() {
    if (!isCalendar.value) return
    const sellerId = await findStore().catch(() => undefined)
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
    // The calendar starts the list anew by itself when it closes.
    if (isCalendar.value) isCalendar.value = false
    else void list.restart()
  }

  const reload = () => Promise.all([list.renew(), loadDates()])
  onSeenAgain(reload)
  const { change, isStale } = useChanges(reload)

  /** The buyer may have moved or cancelled the visit since it was shown: the dealer agrees to the time that holds now. */
  async function agreesToTime({ id, ...shown }: CarStoreReservation): Promise<boolean | undefined> {
    const visit = await maskWhile(dataOf(getUsedCarStoreReservation(id)))
    if (!visit) return undefined
    if (!actionsOf(visit).canAssign) {
      toast('该预约已取消或处理，无法接单')
      return false
    }
    if (writeTime(visit) === writeTime(shown)) return true
    const content = `买家已将看车时间改为 ${writeTime(visit)}，是否仍要接单？`
    return (await confirmDialog({ title: '预约时间已修改', content })) && agreesToTime(visit)
  }

  function assign(reservation: CarStoreReservation) {
    const { id } = reservation
    if (isStale()) return
    return askWhoGoes({
      load: async () => loadStaff((await findStore()) ?? ''),
      describe: ({ id: employee, userName, phone }) => ({ id: employee, name: userName, line: phone }),
      replaces: true,
      cancelText: '取消',
      confirmText: '确定',
      missingText: '请选择接待员工!',
      emptyText: '暂无员工',
      assign: async ([employee]) => {
        const isAgreed = await agreesToTime(reservation)
        if (isAgreed)
          return change(() => acceptUsedCarReservation({ id, businessUserId: employee!.id }), '接单成功!', {
            failedText: '系统繁忙，请稍后再试!',
          })
        // The list then tells when the buyer comes.
        if (isAgreed === false) void reload()
        return isAgreed === false
      },
    })
  }
  async function accept(reservation: CarStoreReservation) {
    if (isStale()) return
    const content = `是否确定要接单 ${writeTime(reservation)}的看车预约？`
    if (await confirmDialog({ title: '是否接单', content })) await assign(reservation)
  }
  function refuse({ id }: CarStoreReservation) {
    if (isStale()) return
    return askForEvidence({
      title: '拒绝接单原因：',
      placeholder: '拒绝接单原因描述，有助于用户更好的了解被拒绝的原因',
      missingText: '请输入拒绝接单原因',
      picturesOptional: true,
      transfer: unsigned,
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
