import dayjs from 'dayjs'
import { listLifeStoreEmployees } from '@/api/lifeStoreStaff'
import { useLoaded } from '@/core/loaded'
import { needData } from '@/core/request'
import { weekdays } from '../hours/week'

/** Everybody who works in the shop. */
export const useShopStaff = () =>
  useLoaded(() => needData(listLifeStoreEmployees({ name: '', pageNum: 1, pageSize: 2000 }).then((reply) => ({ ...reply, data: reply.rows }))))

/** The two weeks that can be planned, from today on. */
export const listPlannedDays = () =>
  Array.from({ length: 14 }, (_, offset) => {
    const day = dayjs().add(offset, 'day')
    /** 1 Monday to 7 Sunday. */
    const week = day.day() || 7
    return { date: day.format('YYYY-MM-DD'), week, weekday: weekdays[week - 1]!, label: day.format('MM.DD') }
  })

export type PlannedDay = ReturnType<typeof listPlannedDays>[number]
