import { afterEach, expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { canReadClipboardSilently, readClipboard } from '@/kit/device'
import { sendRequest } from '@/kit/http'
import { globalStore } from '@/core/store'
import { saveToken, saveWarehouseStoreToken } from '@/core/tokens'
import { closeSocket, openSocket, stopSocket } from '@/core/messageSocket'
import { appSettings } from '@/core/settings'
import { stopApp, launchApp, handleAppMounted } from './launch'

vi.mock('@/kit/http', async (original) => ({ ...(await original()), sendRequest: vi.fn() }))
vi.mock('@/core/messageSocket', () => ({ openSocket: vi.fn(), closeSocket: vi.fn(), stopSocket: vi.fn(), setSocketRole: vi.fn() }))
vi.mock('@/kit/device', () => ({
  canReadClipboardSilently: vi.fn(async () => false),
  readClipboard: vi.fn(async () => ''),
  onNetworkChange: vi.fn(() => () => {}),
  systemInfo: () => ({ platform: 'ios' }),
}))

afterEach(stopApp)

test('on start, loads the user, opens the socket and counts store messages', async () => {
  vi.mocked(sendRequest).mockResolvedValue({ status: 200, body: { code: 200, data: { userId: 7 } } })
  saveToken('user')
  launchApp()
  handleAppMounted()
  expect(openSocket).toHaveBeenCalledExactlyOnceWith(appSettings.wsUrl, 'user')
  expect(globalStore.appPlatform.platform).toBe('ios')
  await vi.waitFor(() => expect(globalStore.user.userInfo.userId).toBe(7))

  bus.emit('receiveStoreMsg', '{}')
  bus.emit('receiveStoreMsg', '{}')
  stopApp()
  bus.emit('receiveStoreMsg', '{}')
  expect(globalStore.shop.unReadMsg).toBe(2)
  expect(stopSocket).toHaveBeenCalled()
})

test('a logout in another tab reloads the app, but other changes of the storage do not', () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  handleAppMounted()
  window.dispatchEvent(new StorageEvent('storage', { key: 'searchQuery' }))
  expect(reload).not.toHaveBeenCalled()
  saveWarehouseStoreToken('warehouse')
  localStorage.clear()
  window.dispatchEvent(new StorageEvent('storage', { key: 'userToken' }))
  expect(reload).toHaveBeenCalledTimes(1)
  expect(JSON.stringify(sessionStorage)).not.toContain('warehouse')
  // The old page stays covered until the new one has loaded.
  expect(document.querySelector('.kit-loading')).not.toBeNull()
})

test('reconnects after an iPhone was locked for a few seconds', () => {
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

test('reads the clipboard on each return to the front, but only where the browser shows no prompt', async () => {
  launchApp()
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.waitFor(() => expect(canReadClipboardSilently).toHaveResolved())
  expect(readClipboard).not.toHaveBeenCalled()
  vi.mocked(canReadClipboardSilently).mockResolvedValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.waitFor(() => expect(readClipboard).toHaveBeenCalledTimes(1))
})
