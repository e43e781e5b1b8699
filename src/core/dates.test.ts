import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatChatTime, formatDate, formatDateChinese, formatDateTime, formatRelativeAge, labelChinaTime, toTimestamp } from './dates'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 0, 2, 12) }))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test('formats a Date, a timestamp and a server date alike', () => {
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
])('shows the time of a message from %s as %s', (time, label) => expect(formatChatTime(time)).toBe(label))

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
])('describes %d days ago as %s', (days, label) => expect(formatRelativeAge(Date.now() - days * 86_400_000)).toBe(label))

test('formats a missing or invalid date as an empty string, not as now', () => {
  for (const format of [formatDate, formatDateChinese, formatChatTime, formatRelativeAge])
    expect([undefined, null, '', 'soon'].map((time) => format(time))).toEqual(['', '', '', ''])
})

// Daylight saving time skips 01:30 on 29 March 2026 in London, and 02:30 on 8 March 2026 in New York.
test.each(['Asia/Shanghai', 'Asia/Tokyo', 'Europe/London', 'America/New_York'])(
  'reads and formats dates in China time on a phone in %s',
  (zone) => {
    vi.stubEnv('TZ', zone)
    vi.stubEnv('VITE_HOURS_AHEAD', '8')
    for (const text of ['2026-03-29 01:30:00', '2026-03-08 02:30:00', '2026-07-01 00:10:00']) {
      const moment = Date.parse(`${text.replace(' ', 'T')}+08:00`)
      expect(toTimestamp(text)).toBe(moment)
      expect([text, moment, new Date(moment), new Date(moment).toISOString(), `${new Date(moment)}`].map(formatDateTime)).toEqual(
        Array(5).fill(text),
      )
    }
    expect(formatDate('2026-07-01')).toBe('2026-07-01')
    expect(toTimestamp('')).toBeNaN()
    expect(labelChinaTime('08:30')).toBe(zone === 'Asia/Shanghai' ? '08:30' : '08:30（北京时间）')
  },
)

test('assumes that the servers use China time if no offset is configured', () => {
  vi.stubEnv('VITE_HOURS_AHEAD', '')
  expect(toTimestamp('2024-03-05 08:00:00')).toBe(Date.UTC(2024, 2, 5))
})
