import { nextTick } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { sleepAndWake } from '../../../test/device'
import { mount } from '../../../test/mountComponent'
import MonthCalendar from './MonthCalendar.vue'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 0, 31, 12), toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

function open(bookedDates: string[] = []) {
  const events: string[] = []
  const record = (text: string) => events.push(text)
  const { element } = mount(MonthCalendar, { bookedDates, day: '2026-01-31', onMonth: record, onChoose: record })
  return {
    events,
    title: () => element.querySelector('h2')!.textContent,
    days: (kind = '') => [...element.querySelectorAll(`.grid button${kind}`)].map(({ textContent }) => textContent),
    async tap(...names: string[]) {
      for (const name of names) {
        element.querySelector<HTMLElement>(`[aria-label="${name}"]`)!.click()
        await nextTick()
      }
    },
  }
}

test('moves by exactly one month, even from the 31st, and never into the past', async () => {
  const calendar = open()
  await calendar.tap('上个月', '下个月', '下个月', '上个月', '上个月', '上个月')
  expect(calendar.events).toEqual(['2026-02', '2026-03', '2026-02', '2026-01'])
  expect(calendar.title()).toBe('2026年1月')
})

test('shows six weeks, in which only days from today on can be chosen', async () => {
  const calendar = open(['2026-01-30', '2026-02-03', '2026-2-4'])
  expect(calendar.days().slice(0, 6)).toEqual(['28', '29', '30', '31', '1', '2'])
  expect(calendar.days(':not([disabled])')).toEqual(['31'])
  await calendar.tap('2026-01-30', '2026-01-31', '2026-01-31')
  expect(calendar.events).toEqual(['2026-01-31', '2026-01-31'])
  await calendar.tap('下个月')
  expect(calendar.days()).toHaveLength(42)
  expect(calendar.days('.booked')).toEqual(['3'])
})

test('selects the new day at midnight and shows its month', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 31, 23, 59, 50), toFake: ['Date', 'setInterval', 'clearInterval'] })
  const calendar = open()
  expect(calendar.events).toEqual([])
  vi.advanceTimersByTime(30_000)
  await nextTick()
  expect(calendar.events).toEqual(['2026-02', '2026-02-01'])
  expect([calendar.title(), calendar.days('.today')]).toEqual(['2026年2月', ['1']])
})

test('shows the new day when a phone wakes up after midnight', async () => {
  const calendar = open()
  vi.setSystemTime(new Date(2026, 1, 1, 7))
  await sleepAndWake()
  expect([calendar.events, calendar.days('.today')]).toEqual([['2026-02', '2026-02-01'], ['1']])
})
