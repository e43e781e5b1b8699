import { afterEach, expect, test, vi } from 'vitest'
import { sendRequest } from '@/kit/http'
import { storage } from '@/kit/storage'
import { readDeviceAccounts, saveDeviceAccount, startSession } from './session'
import { globalStore } from './store'
import { getTakeoutSellerToken, saveTakeoutSellerToken, saveToken } from './tokens'

vi.mock('@/kit/http', async (original) => ({ ...(await original()), sendRequest: vi.fn() }))
vi.mock('./messageSocket', () => ({ openSocket: vi.fn(), closeSocket: vi.fn(), setSocketRole: vi.fn() }))

afterEach(() => localStorage.clear())

test('the next user neither sees nor acts with what the one before has left', async () => {
  vi.mocked(sendRequest).mockResolvedValue({ status: 200, body: { code: 200, data: { userId: 2 } } })
  saveToken('linxia')
  saveTakeoutSellerToken('shop of linxia')
  globalStore.house.setHouseToken('linxia')
  globalStore.shop.setStoreInfo({ id: 1 })
  await startSession('chenmo')
  expect(globalStore.user.userInfo).toEqual({ userId: 2 })
  expect([globalStore.house.token, globalStore.shop.storeInfo, getTakeoutSellerToken()]).toEqual([undefined, {}, ''])
})

test('an account keeps its place in the list of the device, a new one comes last', () => {
  saveDeviceAccount({ userId: 1, userName: 'linxia', fans: 1 })
  saveDeviceAccount({ userId: 2, userName: 'chenmo' })
  saveDeviceAccount({ userId: '1', userName: 'linxia', fans: 5 })
  expect(readDeviceAccounts()).toEqual([
    { userId: 1, userName: 'linxia', fans: 5 },
    { userId: 2, userName: 'chenmo' },
  ])
})

test.each(['{not json', '{"userId":1}', '[null]', 7])('a damaged list counts as empty: %s', (stored) => {
  storage.set('setUserInfoSet', stored)
  expect(readDeviceAccounts()).toEqual([])
  saveDeviceAccount({ userId: 1 })
  expect(readDeviceAccounts()).toEqual([{ userId: 1 }])
})
