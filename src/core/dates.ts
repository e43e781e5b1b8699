/** Formats dates and times in China time, which the servers use too. Missing or invalid dates give an empty string. */
import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc'
import { appSettings } from './settings'

dayjs.extend(utc)

/**
 * Whether a text is in server time, like "2024-03-05 07:08:09". Other texts carry their own time zone, like
 * "2024-03-05T07:08:09+08:00".
 */
const isServerTime = (time: TimeValue) => typeof time === 'string' && /^\d{4}[\d/-]*[T\s]*[\d:.]*$/i.test(time)

/**
 * A time as the servers' clock shows it, whatever the phone's time zone. Only the fields of the result are right: its timestamp
 * is shifted by `utcOffsetHours`.
 */
export function toChinaTime(time: TimeValue = Date.now()): Dayjs {
  const date = dayjs.utc(time)
  return isServerTime(time) ? date : date.add(appSettings.utcOffsetHours, 'hour')
}

/** Timestamp of a server date such as "2024-03-05 07:08:09"; NaN if there is none. */
export const toTimestamp = (text?: string | null): number => toChinaTime(text ?? null).valueOf() - appSettings.utcOffsetHours * 3600_000

/** Marks a time as China time if the phone is in another time zone. For times that the user chooses or waits for. */
export const labelChinaTime = (text: string) =>
  appSettings.utcOffsetHours * 60 === -new Date().getTimezoneOffset() ? text : `${text}（北京时间）`

/** A Date, a timestamp in milliseconds, or a server date such as "2024-03-05 07:08:09". */
export type TimeValue = Date | number | string | null | undefined

/** 1 adds the time of day. */
export type DateMode = 0 | 1 | '0' | '1'

function write(time: TimeValue, pattern: string | ((date: Dayjs) => string)): string {
  const date = toChinaTime(time ?? null) // dayjs reads undefined as the current time.
  if (!date.isValid()) return ''
  return typeof pattern === 'string' ? date.format(pattern) : pattern(date)
}

const dateAndTime = 'YYYY-MM-DD HH:mm:ss'
const hasTime = (mode?: DateMode) => Number(mode) === 1

/** "2024-03-05", or "2024-03-05 07:08:09" in mode 1. */
export const formatDate = (time: TimeValue, mode?: DateMode): string => write(time, hasTime(mode) ? dateAndTime : 'YYYY-MM-DD')

/** "2024-03-05 07:08:09". */
export const formatDateTime = (time: TimeValue): string => formatDate(time, 1)

/** "2024年03月05日", or "2024-03-05 07:08:09" in mode 1. */
export const formatDateChinese = (time: TimeValue, mode?: DateMode): string => write(time, hasTime(mode) ? dateAndTime : 'YYYY年MM月DD日')

/** Turns "2024-3-5" and "2024/03/05" into "2024-03-05". Returns an empty string for a day that does not exist. */
export function normaliseDate(text: string): string {
  const day = text
    .split(/[-/]/)
    .map((part) => part.padStart(2, '0'))
    .join('-')
  // 31 April would be formatted as 1 May.
  return formatDate(day) === day ? day : ''
}

/** Time of a message in the message list: "08:05", "昨天", "01-03" or "2023-12-31". */
export const formatChatTime = (time: TimeValue): string =>
  write(time, (date) => {
    const now = toChinaTime()
    if (date.isSame(now, 'day')) return date.format('HH:mm')
    if (date.isSame(now.subtract(1, 'day'), 'day')) return '昨天'
    return date.format(date.isSame(now, 'year') ? 'MM-DD' : 'YYYY-MM-DD')
  })

/** Each label applies to ages below its number of days. */
const ages: [days: number, label: string][] = [
  [3, '最近'],
  [7, '7天前'],
  [30, '30天前'],
  [90, '90天前'],
  [183, '半年前'],
  [366, '1年前'],
]

/** Rough age, such as "最近", "半年前" or "2年前". */
export const formatRelativeAge = (time: TimeValue): string =>
  write(time, (date) => {
    const days = Math.trunc(toChinaTime().diff(date) / 86_400_000)
    return ages.find(([limit]) => days < limit)?.[1] ?? `${Math.round(days / 365)}年前`
  })
