/** Points in time as people read them: in China's time, as the servers write them. What is no date gives the empty text. */
import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc'
import { appSettings } from './settings'

dayjs.extend(utc)

/** "2024-03-05 07:08:09" is what the servers' clock shows; other texts name a moment, as "2024-03-05T07:08:09+08:00" does. */
const isClock = (time: TimeValue) => typeof time === 'string' && /^\d{4}[\d/-]*[T\s]*[\d:.]*$/i.test(time)

/** What the servers' clock shows, wherever the phone is. */
export function inChina(time: TimeValue = Date.now()): Dayjs {
  const date = dayjs.utc(time)
  return isClock(time) ? date : date.add(appSettings.hoursAhead, 'hour')
}

/** The moment of a server's text "2024-03-05 07:08:09"; NaN for none. */
export const readTime = (text?: string | null): number => inChina(text ?? null).valueOf() - appSettings.hoursAhead * 3600_000

/** Tells of a time that somebody chooses or waits for whose it is, where the phone's clock shows another one. */
export const nameZone = (text: string) => (appSettings.hoursAhead * 60 === -new Date().getTimezoneOffset() ? text : `${text}（北京时间）`)

/** A date, milliseconds since 1970, or the servers' text "2024-03-05 07:08:09". */
export type TimeValue = Date | number | string | null | undefined

/** 1 adds the time of day. */
export type DateMode = 0 | 1 | '0' | '1'

function write(time: TimeValue, pattern: string | ((date: Dayjs) => string)): string {
  const date = inChina(time ?? null) // An absent time would be taken for now.
  if (!date.isValid()) return ''
  return typeof pattern === 'string' ? date.format(pattern) : pattern(date)
}

const dateAndTime = 'YYYY-MM-DD HH:mm:ss'
const hasTime = (mode?: DateMode) => Number(mode) === 1

/** 2024-03-05; in mode 1 2024-03-05 07:08:09. */
export const formatDate = (time: TimeValue, mode?: DateMode): string => write(time, hasTime(mode) ? dateAndTime : 'YYYY-MM-DD')

/** 2024-03-05 07:08:09. */
export const formatDateTime = (time: TimeValue): string => formatDate(time, 1)

/** 2024年03月05日; in mode 1 2024-03-05 07:08:09. */
export const formatDateChinese = (time: TimeValue, mode?: DateMode): string => write(time, hasTime(mode) ? dateAndTime : 'YYYY年MM月DD日')

/** "2024-3-5" and "2024/03/05" as "2024-03-05"; the empty text for a day that no calendar has. */
export function readDay(text: string): string {
  const day = text
    .split(/[-/]/)
    .map((part) => part.padStart(2, '0'))
    .join('-')
  // A day past the end of its month is written as one of the next.
  return formatDate(day) === day ? day : ''
}

/** How a message list dates its rows: 08:05, 昨天, 01-03 or 2023-12-31. */
export const formatChatTime = (time: TimeValue): string =>
  write(time, (date) => {
    const now = inChina()
    if (date.isSame(now, 'day')) return date.format('HH:mm')
    if (date.isSame(now.subtract(1, 'day'), 'day')) return '昨天'
    return date.format(date.isSame(now, 'year') ? 'MM-DD' : 'YYYY-MM-DD')
  })

/** Each label serves ages below its number of days. */
const ages: [days: number, label: string][] = [
  [3, '最近'],
  [7, '7天前'],
  [30, '30天前'],
  [90, '90天前'],
  [183, '半年前'],
  [366, '1年前'],
]

/** How long ago something happened, coarsely. */
export const formatRelativeAge = (time: TimeValue): string =>
  write(time, (date) => {
    const days = Math.trunc(inChina().diff(date) / 86_400_000)
    return ages.find(([limit]) => days < limit)?.[1] ?? `${Math.round(days / 365)}年前`
  })
