import { expect, test } from 'vitest'
import { nextDays } from './appointmentDays'

test('lists two weeks of days across the turn of the year', () => {
  const days = nextDays('2026-12-30')
  expect(days).toHaveLength(14)
  expect(days.slice(0, 4)).toEqual([
    { date: '2026-12-30', name: '今天', text: '12月30日' },
    { date: '2026-12-31', name: '明天', text: '12月31日' },
    { date: '2027-01-01', name: '后天', text: '1月1日' },
    { date: '2027-01-02', name: '星期六', text: '1月2日' },
  ])
})
