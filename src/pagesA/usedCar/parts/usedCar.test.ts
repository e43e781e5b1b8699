import { expect, test } from 'vitest'
import type { CarReservationStatus } from '@/api/carReservations'
import type { UsedCarParameters } from '@/api/cars'
import { toParameterGroups } from './carParameters'
import { carSubtitle, carPrice, listingPrice, storeAddress } from './carTexts'
import { isTimeOver, isUpcoming, reservationState } from './reservationStates'
import { badgesOf } from './sellerStates'
import { firstOpenSlot, isPastTimeOfDay, prepareViewingDays, todayLabel } from './viewingDays'

/** Half past ten on the first of May. */
const NOW = new Date(2026, 4, 1, 10, 30)

test('formats the data of a car as one line, and its price', () => {
  const car = { carPic: '', series: '', firstRegist: '2021-05-18', mileage: 3.2, registEare: '杭州市', price: '12.50' }
  expect([carSubtitle(car), carSubtitle({ ...car, firstRegist: '', registEare: '' })]).toEqual(['2021年/3.2万公里/杭州市', '年/3.2万公里'])
  expect([carPrice('12.50'), listingPrice(12.5), listingPrice(0)]).toEqual(['12.5万', '¥12.50万', '¥万'])
})

test.each([
  ['浙江省杭州市', '杭州市', '西湖区文三路1号', '浙江省杭州市西湖区文三路1号'],
  ['浙江省杭州市', '杭州市', '浙江省杭州市西湖区文三路1号', '浙江省杭州市西湖区文三路1号'],
  ['浙江省杭州市', '杭州市', '杭州市西湖区文三路1号', '浙江省杭州市西湖区文三路1号'],
  ['西湖区', '杭州市', '文三路1号', '杭州市西湖区文三路1号'],
  ['北京市', '北京市', '北京市东城区1号', '北京市东城区1号'],
])('a store in %s, %s, at "%s" shows its region only once', (areaName, cityName, street, place) => {
  expect(storeAddress({ areaName, cityName, street })).toBe(place)
})

test('parameters have labels, and groups without values are left out', () => {
  const reply: UsedCarParameters = [
    { 车身: { id: 1, carId: 2, width: 1800, height: 1500, unheard: 'x' }, 发动机: null },
    { 底盘: { id: 3 } },
  ]
  expect(toParameterGroups(reply).map(({ title, rows }) => [title, rows.map(({ label, value }) => label + value)])).toEqual([
    ['车身', ['宽度1800', '高度1500', 'x']],
    ['底盘', []],
  ])
})

test('each state of a reservation offers its own actions', () => {
  const offered = [0, 1, 2, 3, 4, 5, 9].map((status) => {
    const { buyer, store, isOpen } = reservationState({ status: status as CarReservationStatus })
    return [isOpen, buyer.text, buyer.actions.join(' '), store.text]
  })
  expect(offered).toEqual([
    [true, '待确认', 'cancel change', '待接单'],
    [true, '待看车', 'cancel', '待看车'],
    [false, '已完成', 'complain review', '已完成'],
    [false, '已取消', 'rebook', '已取消'],
    [false, '已拒绝', 'rebook', '已拒绝'],
    [false, '已评价', '', '已评价'],
    [false, '', '', ''],
  ])
})

test.each([
  ['2026-05-01', '09:00-10:00', true],
  ['2026-05-01', '09:30-10:30', true],
  ['2026-05-01', '10:00-11:00', false],
  ['2026-04-30', '17:00-18:00', true],
  ['2026-05-02', '09:00-10:00', false],
])('a visit on %s at %s is over: %s', (date, timeRange, isOver) => {
  expect(isTimeOver({ date, timeRange }, NOW)).toBe(isOver)
})

test.each([
  [0, '05-01', '10:00-11:00', NOW, true],
  [1, '05-01', '09:00-10:00', NOW, false],
  [3, '05-02', '09:00-10:00', NOW, false],
  [1, '01-02', '09:00-10:00', new Date(2026, 11, 30), true],
  [0, '12-30', '09:00-10:00', new Date(2027, 0, 2), false],
] as const)('a visit in state %i on %s at %s, seen on %s, is still to come: %s', (status, date, timeRange, now, isComing) => {
  expect(isUpcoming({ status, date, timeRange }, now)).toBe(isComing)
})

test('today offers only future slots, later days all of them', () => {
  const slots = ['09:00', '10:30', '10:31', '11:00'].map((start) => ({ start, end: '' }))
  const days = prepareViewingDays([
    { dateStr: '05-01(周五)', localDate: '05-01', data: slots },
    { dateStr: '05-02(周六)', localDate: '05-02', data: slots },
    { dateStr: '05-03(周日)', localDate: '05-03' },
  ])
  expect(days.map(({ dateText, weekday }) => [todayLabel(dateText, weekday, NOW), dateText])).toEqual([
    ['今天', '05-01'],
    ['周六', '05-02'],
    ['周日', '05-03'],
  ])
  expect([0, 1, 2].map((day) => firstOpenSlot(days, day, NOW))).toEqual([2, 0, -1])
  expect(['9:00', '24:00', '9.00', ''].map((start) => isPastTimeOfDay(start, NOW))).toEqual([true, false, false, false])
  expect(todayLabel('2026-05-01', undefined, NOW)).toBe('2026-05-01')
})

test.each([
  ['0', '0', ['未进行认证']],
  ['1', '2', ['已认证']],
  ['0', '1', ['未进行认证', '已认证']],
  ['1', '1', ['已认证']],
] as const)('with `isReal` "%s" and `businessCertification` "%s" a user has the badges %o', (isReal, businessCertification, texts) => {
  const badges = badgesOf({ id: 1, userName: '', pic: '', isReal, businessCertification })
  expect(badges.map(({ text }) => text)).toEqual(texts)
})
