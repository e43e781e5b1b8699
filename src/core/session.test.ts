import { afterEach, expect, test, vi } from 'vitest'
import { sendRequest } from '@/kit/http'
import { storage } from '@/kit/storage'
import { draftKeys } from './drafts'
import { readOrderDraft, saveOrderDraft } from './orderDraft'
import { setSearchQuery, takeSearchQuery } from './searchQuery'
import { readDeviceAccounts, saveDeviceAccount, startSession } from './session'
import { globalStore } from './store'
import { getHouseToken, getTakeoutSellerToken, saveTakeoutSellerToken, saveToken } from './tokens'

vi.mock('@/kit/http', async (original) => ({ ...(await original()), sendRequest: vi.fn() }))
vi.mock('./messageSocket', () => ({ openSocket: vi.fn(), closeSocket: vi.fn(), setSocketRole: vi.fn() }))

afterEach(() => localStorage.clear())

test('removes the previous user’s data and tokens when another user signs in', async () => {
  vi.mocked(sendRequest).mockResolvedValue({ status: 200, body: { code: 200, data: { userId: 2 } } })
  saveToken('linxia')
  saveTakeoutSellerToken('shop of linxia')
  globalStore.house.setHouseToken('linxia')
  globalStore.shop.setStoreInfo({ id: 1 })
  globalStore.appPlatform = { platform: 'ios' }
  globalStore.editorParams = { nickName: '林夏' }
  saveOrderDraft([{ basketCount: 1, prodId: 5, skuId: 7 }])
  storage.set(draftKeys.live, [{ businessId: 3, prodId: 5 }])
  setSearchQuery('product', '茶杯')
  await startSession('chenmo')
  expect(globalStore.user.userInfo).toEqual({ userId: 2 })
  expect([getHouseToken(), globalStore.shop.storeInfo, getTakeoutSellerToken()]).toEqual(['', {}, ''])
  expect([globalStore.editorParams, readOrderDraft(), storage.get(draftKeys.live)]).toEqual([undefined, [], undefined])
  // These belong to the device, not to the user.
  expect([globalStore.appPlatform.platform, takeSearchQuery('product')?.keywords]).toEqual(['ios', '茶杯'])
})

test('updates a saved account in place and adds a new one at the end', () => {
  saveDeviceAccount({ userId: 1, userName: 'linxia', fans: 1 })
  saveDeviceAccount({ userId: 2, userName: 'chenmo' })
  saveDeviceAccount({ userId: '1', userName: 'linxia', fans: 5 })
  expect(readDeviceAccounts()).toEqual([
    { userId: 1, userName: 'linxia', fans: 5 },
    { userId: 2, userName: 'chenmo' },
  ])
})

test.each(['{not json', '{"userId":1}', '[null]', 7])('treats a damaged account list as empty: %s', (stored) => {
  storage.set('setUserInfoSet', stored)
  expect(readDeviceAccounts()).toEqual([])
  saveDeviceAccount({ userId: 1 })
  expect(readDeviceAccounts()).toEqual([{ userId: 1 }])
})
