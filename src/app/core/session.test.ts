/*
 * Checks the list of accounts kept on a device by saving and reading through the session
 * functions, with real storage between them. One test covers order and updates, the other covers
 * recovery from stored values that are not a proper list.
 */
import { storage } from '@/kit/storage'
import { afterEach, expect, test } from 'vitest'
import { readDeviceAccounts, saveDeviceAccount } from './session'

// Both tests use the same storage, so accounts left by one case would show up in the next.
afterEach(() => localStorage.clear())

// The third save passes the id as a string, yet it must update the first entry: `fans` goes from 1
// to 5, the id reads as the number 1, and no third entry appears.
test('an account keeps its place in the list of the device, a new one comes last', () => {
  saveDeviceAccount({ userId: 1, userName: 'linxia', fans: 1 })
  saveDeviceAccount({ userId: 2, userName: 'chenmo' })
  saveDeviceAccount({ userId: '1', userName: 'linxia', fans: 5 })
  expect(readDeviceAccounts()).toEqual([
    { userId: 1, userName: 'linxia', fans: 5 },
    { userId: 2, userName: 'chenmo' },
  ])
})

// The values fail in different ways: broken JSON, an object instead of a list, a list without an
// account in it, and no string at all. Saving afterwards must still work.
test.each(['{not json', '{"userId":1}', '[null]', 7])('a damaged list counts as empty: %s', (stored) => {
  storage.set('setUserInfoSet', stored)
  expect(readDeviceAccounts()).toEqual([])
  saveDeviceAccount({ userId: 1 })
  expect(readDeviceAccounts()).toEqual([{ userId: 1 }])
})
