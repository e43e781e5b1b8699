import { afterEach, expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { canReadClipboardSilently, readClipboard } from '@/kit/device'
import { sendRequest } from '@/kit/http'
import { globalStore } from '@/core/store'
import { saveToken, saveWarehouseStoreToken } from '@/core/tokens'
import { closeSocket, openSocket, stopSocket } from '@/core/messageSocket'
import { appSettings } from '@/core/settings'
import { destroyApp, launchApp, mountApp } from './launch'

vi.mock('@/kit/http', async (original) => ({ ...(await original()), sendRequest: vi.fn() }))
vi.mock('@/core/messageSocket', () => ({ openSocket: vi.fn(), closeSocket: vi.fn(), stopSocket: vi.fn(), setSocketRole: vi.fn() }))
vi.mock('@/kit/device', () => ({
  canReadClipboardSilently: vi.fn(async () => false),
  readClipboard: vi.fn(async () => ''),
  onNetworkChange: vi.fn(() => () => {}),
  systemInfo: () => ({ platform: 'ios' }),
}))

afterEach(destroyApp)

test('the app starts with its user, its socket and its counter', async () => {
  vi.mocked(sendRequest).mockResolvedValue({ status: 200, body: { code: 200, data: { userId: 7 } } })
  saveToken('user')
  launchApp()
  mountApp()
  expect(openSocket).toHaveBeenCalledExactlyOnceWith(appSettings.wsUrl, 'user')
  expect(globalStore.appPlatform.platform).toBe('ios')
  await vi.waitFor(() => expect(globalStore.user.userInfo.userId).toBe(7))

  bus.emit('receiveStoreMsg', '{}')
  bus.emit('receiveStoreMsg', '{}')
  destroyApp()
  bus.emit('receiveStoreMsg', '{}')
  expect(globalStore.shop.unReadMsg).toBe(2)
  expect(stopSocket).toHaveBeenCalled()
})

test('a log-out in another tab of the browser starts this one anew, another change does not', () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  mountApp()
  window.dispatchEvent(new StorageEvent('storage', { key: 'searchQuery' }))
  expect(reload).not.toHaveBeenCalled()
  saveWarehouseStoreToken('warehouse')
  localStorage.clear()
  window.dispatchEvent(new StorageEvent('storage', { key: 'userToken' }))
  expect(reload).toHaveBeenCalledTimes(1)
  expect(JSON.stringify(sessionStorage)).not.toContain('warehouse')
  // Until the new page comes, nothing can be tapped on the old one.
  expect(document.querySelector('.kit-loading')).not.toBeNull()
})

test('an iPhone that was locked for some seconds gets a new line', () => {
  vi.useFakeTimers()
  launchApp()
  for (const hidden of [true, false]) {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
    document.dispatchEvent(new Event('visibilitychange'))
    vi.advanceTimersByTime(5000)
  }
  vi.useRealTimers()
  expect(closeSocket).toHaveBeenCalledTimes(1)
})

test('the clipboard is read on each return to the front, only where that asks nobody', async () => {
  launchApp()
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.waitFor(() => expect(canReadClipboardSilently).toHaveResolved())
  expect(readClipboard).not.toHaveBeenCalled()
  vi.mocked(canReadClipboardSilently).mockResolvedValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.waitFor(() => expect(readClipboard).toHaveBeenCalledTimes(1))
})
