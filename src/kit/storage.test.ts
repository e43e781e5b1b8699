import { afterEach, expect, test, vi } from 'vitest'
import { storage } from './storage'

afterEach(() => {
  vi.restoreAllMocks()
  localStorage.clear()
})

test.each(['5', '', 5, false, { a: [1] }, []])('keeps %j as it is', (value) => {
  storage.set('key', value)
  expect(storage.get('key', 'fallback')).toEqual(value)
})

test.each(['{"a":', 'undefined', 'null', '{"a":1}'])('returns the fallback for a damaged list: %s', (text) => {
  localStorage.setItem('list', text)
  localStorage.setItem('other', '1')
  expect(storage.get('list', [7])).toEqual([7])
  expect(storage.get('other')).toBe(1)
})

test('drops the damaged entries of a list and keeps the others', () => {
  localStorage.setItem('list', '[null,{"a":1}]')
  expect(storage.get('list', [])).toEqual([{ a: 1 }])
})

test('keeps a new value until the app closes if the device is full', () => {
  storage.set('token', 'old')
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  storage.set('token', 'new')
  expect(storage.get('token')).toBe('new')
  storage.remove('token')
  expect(storage.get('token', 'none')).toBe('none')
})
