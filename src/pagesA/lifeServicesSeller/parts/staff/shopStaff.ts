import dayjs from 'dayjs'
import { computed, ref } from 'vue'
import { listLifeStoreEmployees } from '@/api/lifeStoreStaff'
import { useLoaded } from '@/core/loaded'
import { needList } from '@/core/request'
import { useToday } from '@/core/today'
import { weekdays } from '../hours/week'

export const useShopStaff = () => useLoaded(() => needList(listLifeStoreEmployees({ name: '', pageNum: 1, pageSize: 2000 })))

const listPlannedDays = (today: string) =>
  Array.from({ length: 14 }, (_, offset) => {
    const day = dayjs(today).add(offset, 'day')
    /** 1 Monday to 7 Sunday. */
    const week = day.day() || 7
    return { date: day.format('YYYY-MM-DD'), week, weekday: weekdays[week - 1]!, label: day.format('MM.DD') }
  })

export type PlannedDay = ReturnType<typeof listPlannedDays>[number]

/** The next two weeks, starting today, and the chosen day. Falls back to today if the chosen day is not among them. */
export function usePlannedDays(initialDate?: string) {
  const today = useToday()
  const days = computed(() => listPlannedDays(today.value))
  const chosen = ref(initialDate)
  const day = computed({
    get: () => days.value.find(({ date }) => date === chosen.value) ?? days.value[0]!,
    set: ({ date }) => (chosen.value = date),
  })
  return { days, day }
}
