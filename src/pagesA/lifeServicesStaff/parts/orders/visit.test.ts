import { expect, test } from 'vitest'
import type { EmployeeAppointment } from '@/api/lifeStoreStaff'
import type { DeskPage } from '@/components/localConsole/bookings/desk'
import { timeLeft } from './timeLeft'
import { readCard, readVisit } from './visit'

const makeRow = (status: number | string, times: Partial<Record<'start' | 'end' | 'abnormal', true>> = {}) =>
  ({
    id: 1,
    date: '2026-05-01 00:00:00',
    startHour: '09:00:00',
    endHour: '23:59:59',
    ...(times.start && { startServiceTime: '2026-05-01 09:02:00', startServiceEvidence: '到了' }),
    ...(times.end && { endServiceTime: '2026-05-01 10:20:00' }),
    ...(times.abnormal && { abnormalTime: '2026-05-01 09:20:00' }),
    orderOsa: { status, osaUser: '{"userName":"林' },
    childOrder: { goodsInfo: null, qmProd: { prodName: '擦玻璃' } },
  }) as unknown as EmployeeAppointment

const nothing = { state: '', buttons: [], isAtWork: false, isAbnormal: false, due: undefined }

test.each<[name: string, row: EmployeeAppointment, place: DeskPage, card: object]>([
  ['upcoming', makeRow('6'), 'desk', { state: '待核销', buttons: ['上报异常'], due: '09:00' }],
  ['with a reported problem', makeRow(6, { abnormal: true }), 'day', { isAbnormal: true }],
  ['redeemed', makeRow(5), 'desk', { buttons: ['确定服务'], due: '09:00' }],
  ['in progress', makeRow(5, { start: true }), 'search', { buttons: ['结束服务'], isAtWork: true }],
  ['in progress, with a reported problem', makeRow(5, { start: true, abnormal: true }), 'day', { buttons: ['结束服务'], isAtWork: true }],
  ['finished by the staff', makeRow(5, { start: true, end: true }), 'desk', { state: '服务完成' }],
  ['finished without having been started', makeRow(5, { end: true }), 'desk', {}],
  ['completed', makeRow(4, { start: true, end: true }), 'desk', { state: '已完成' }],
  ['completed after a reported problem', makeRow(4, { abnormal: true }), 'desk', { isAbnormal: true }],
  ['completed after a reported problem, on the page of its day', makeRow(4, { abnormal: true }), 'day', { state: '已完成' }],
])('shows the state and the next step of an appointment: %s', (_, row, place, card) => {
  expect(readCard(readVisit(row), place)).toMatchObject({ ...nothing, ...card })
})

test.each([
  [0, '超出服务时间', '00:00:00'],
  [-59_999, '剩余服务时间', '00:00:59'],
  [-25 * 3600_000, '剩余服务时间', '25:00:00'],
  [65_000, '超出服务时间', '00:01:05'],
  [500, '超出服务时间', '00:00:00'],
])('shows the time left or overrun %i ms after the end of a service', (ms, label, text) => {
  const { day, exactEnd } = readVisit(makeRow(5))
  expect(timeLeft(day, exactEnd, new Date(2026, 4, 1, 23, 59, 59).getTime() + ms)).toEqual({ label, text })
})

test('shows no countdown without a readable end', () => expect(timeLeft('2026-05-01', '', 0)).toBeUndefined())
