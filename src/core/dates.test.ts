import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatChatTime, formatDate, formatDateChinese, formatDateTime, formatRelativeAge, nameZone, readTime } from './dates'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 0, 2, 12) }))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test('dates read the same from a date, from milliseconds and from the servers’ text', () => {
  const date = new Date(2024, 2, 5, 7, 8, 9)
  for (const time of [date, date.getTime(), '2024-03-05 07:08:09']) {
    expect(formatDate(time)).toBe('2024-03-05')
    expect([formatDate(time, 1), formatDate(time, '1'), formatDateTime(time)]).toEqual(Array(3).fill('2024-03-05 07:08:09'))
    expect([formatDateChinese(time), formatDateChinese(time, 1)]).toEqual(['2024年03月05日', '2024-03-05 07:08:09'])
  }
})

test.each([
  ['2024-01-02 08:05:00', '08:05'],
  ['2024-01-01 23:59:00', '昨天'],
  ['2024-01-03 00:00:00', '01-03'],
  ['2023-12-31 10:00:00', '2023-12-31'],
])('a message of %s is dated %s', (time, label) => expect(formatChatTime(time)).toBe(label))

test.each([
  [-5, '最近'],
  [2.96, '最近'],
  [3, '7天前'],
  [7, '30天前'],
  [30, '90天前'],
  [90, '半年前'],
  [183, '1年前'],
  [366, '1年前'],
  [548, '2年前'],
])('%d days ago is %s', (days, label) => expect(formatRelativeAge(Date.now() - days * 86_400_000)).toBe(label))

test('what is no date stays empty, and is not taken for now', () => {
  for (const format of [formatDate, formatDateChinese, formatChatTime, formatRelativeAge])
    expect([undefined, null, '', 'soon'].map((time) => format(time))).toEqual(['', '', '', ''])
})

// On 29 March the clocks in London leave out the hour after one, and on 8 March those in New York the one after two.
test.each(['Asia/Shanghai', 'Asia/Tokyo', 'Europe/London', 'America/New_York'])('a phone in %s reads and writes China’s time', (zone) => {
  vi.stubEnv('TZ', zone)
  vi.stubEnv('VITE_HOURS_AHEAD', '8')
  for (const text of ['2026-03-29 01:30:00', '2026-03-08 02:30:00', '2026-07-01 00:10:00']) {
    const moment = Date.parse(`${text.replace(' ', 'T')}+08:00`)
    expect(readTime(text)).toBe(moment)
    expect([text, moment, new Date(moment), new Date(moment).toISOString(), `${new Date(moment)}`].map(formatDateTime)).toEqual(
      Array(5).fill(text),
    )
  }
  expect(formatDate('2026-07-01')).toBe('2026-07-01')
  expect(readTime('')).toBeNaN()
  expect(nameZone('08:30')).toBe(zone === 'Asia/Shanghai' ? '08:30' : '08:30（北京时间）')
})

test('where nothing else is set, the servers write China’s time', () => {
  vi.stubEnv('VITE_HOURS_AHEAD', '')
  expect(readTime('2024-03-05 08:00:00')).toBe(Date.UTC(2024, 2, 5))
})
