import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/kit/storage'
import { clearSearchQuery, setSearchQuery, takeSearchQuery } from './searchQuery'

beforeEach(() => localStorage.clear())

test('marks keywords as used once they are taken, and keeps them readable', () => {
  setSearchQuery('product', 'A&B')
  setSearchQuery('shopProduct', '茶')
  setSearchQuery('product', '')
  expect(takeSearchQuery('product')).toEqual({ target: 'product', isUse: false, keywords: '' })
  expect(takeSearchQuery('product')).toEqual({ target: 'product', isUse: true, keywords: '' })
  expect(takeSearchQuery('shopProduct')).toMatchObject({ isUse: false, keywords: '茶' })
  expect(takeSearchQuery('follow')).toBeUndefined()
  expect(storage.get('searchQuery')).toHaveLength(2)
})

test('gives a page with several targets the latest search', () => {
  const targets = ['orderList', 'agentOrderList']
  setSearchQuery('agentOrderList', '旧')
  takeSearchQuery(targets)
  setSearchQuery('orderList', '新')
  expect(takeSearchQuery(targets)).toMatchObject({ target: 'orderList', keywords: '新' })
  setSearchQuery('agentOrderList', '更新')
  expect(takeSearchQuery(targets)).toMatchObject({ target: 'agentOrderList', isUse: false })
  expect(takeSearchQuery(targets)).toMatchObject({ target: 'agentOrderList', isUse: true })
})

test('keeps the searches of each console separate', () => {
  setSearchQuery('orderList', '甲', 'searchQueryLifeServicesSeller')
  setSearchQuery('orderList', '乙', 'searchQueryLifeServicesStaff')
  clearSearchQuery('searchQueryLifeServicesStaff')
  expect(takeSearchQuery('orderList', 'searchQueryLifeServicesStaff')).toBeUndefined()
  expect(takeSearchQuery('orderList', 'searchQueryLifeServicesSeller')?.keywords).toBe('甲')
})
