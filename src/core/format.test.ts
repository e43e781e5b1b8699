import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { toast } from '@/kit/feedback'
import { arrayBufferToImage, checkPhoneNumber, deepClone, formatCount, formatPrice, formatPriceMarkup, toChineseNumber } from './format'

vi.mock('@/kit/feedback', () => ({ toast: vi.fn() }))

test('formats prices with two decimals and lets no markup through', () => {
  expect([12.5, '1999.999', '', null, 0].map(formatPrice)).toEqual(['12.50', '2000.00', '0.00', '0.00', '0.00'])
  const box = document.createElement('div')
  box.innerHTML = formatPriceMarkup('12.5', 12, 18)
  expect([...box.children].map((part) => [part.textContent, (part as HTMLElement).style.fontSize])).toEqual([
    ['￥', '12px'],
    ['12', '18px'],
    ['.50', '12px'],
  ])
  box.innerHTML = formatPriceMarkup('<img src=x>')
  expect(box.textContent).toBe('￥0.00')
})

test.each([
  [0, '0'],
  [9_999, '9999'],
  [10_000, '1.0万'],
  [12_500, '1.3万'],
  [14_500, '1.4万'],
  [9_999_999, '1000.0万'],
  [10_000_000, '1000万'],
  [99_999_999, '10000万'],
  [123_456_789, '1.2亿'],
])('formats the count %d as %s', (count, text) => expect(formatCount(count)).toBe(text))

test.each([
  [0, '零'],
  [10, '十'],
  [15, '十五'],
  [20, '二十'],
  [101, '一百零一'],
  [110, '一百一十'],
  [1_010, '一千零一十'],
  [10_001, '一万零一'],
  [10_100, '一万零一百'],
  [11_000, '一万一千'],
  [100_000, '一十万'],
  [100_000_001, '一亿零一'],
  [100_010_000, '一亿零一万'],
  [1_000_000_005, '一十亿零五'],
  [123_456_789, '一亿二千三百四十五万六千七百八十九'],
])('writes %d as %s in Chinese', (number, text) => expect(toChineseNumber(number)).toBe(text))

test('rejects anything but whole numbers from 0 up', () => {
  for (const value of [-1, 1.5, NaN, Infinity, '5' as never]) expect(() => toChineseNumber(value)).toThrow('请输入非负整数')
})

test('turns the bytes of a picture into a data URL', () => {
  expect(arrayBufferToImage(new Uint8Array([137, 80, 78, 71]).buffer)).toBe('data:image/png;base64,iVBORw==')
})

test('a clone shares nothing with its source', () => {
  const source = reactive({ rows: [{ id: 1, tags: ['a'] }], note: null })
  const copy = deepClone(source)
  expect(copy).toEqual(source)
  copy.rows[0]!.tags.push('b')
  expect(source.rows[0]!.tags).toEqual(['a'])
})

test('shows a message for an invalid phone number', () => {
  expect(['13800000001', '19912345678'].every(checkPhoneNumber)).toBe(true)
  expect(toast).not.toHaveBeenCalled()
  const wrong = ['12800000001', '1380000000', '138000000011', '1380000 001', '+8613800000001']
  expect(wrong.some(checkPhoneNumber)).toBe(false)
  expect(toast).toHaveBeenCalledTimes(wrong.length)
  expect(toast).toHaveBeenLastCalledWith('请输入正确的手机号')
})
