import { afterEach, expect, test, vi } from 'vitest'
import { openAppSettings, permissionState, requestPermission, type PermissionAnswer } from '@/kit/device'
import { clearFeedback } from '@/kit/feedback'
import { askPermission, requestAndroidPermission } from './permissionChecker'

vi.mock('@/kit/device')
afterEach(() => {
  clearFeedback()
  vi.resetAllMocks()
})

const settle = () => new Promise((resolve) => setTimeout(resolve))
const screenText = () => document.body.textContent ?? ''
const tap = async (text: string) => {
  ;[...document.querySelectorAll('button')].find((button) => button.textContent === text)!.click()
  await settle()
}
const reason = { title: '拨打电话', message: '用于联系商家' }

test('shows nothing if the permission was granted earlier', async () => {
  vi.mocked(permissionState).mockResolvedValue('granted')
  expect(await askPermission('phone', reason)).toBe(true)
  expect(screenText()).toBe('')
  expect(requestPermission).not.toHaveBeenCalled()
})

test('asks the user first, and shows the reason while the phone asks for the permission', async () => {
  vi.mocked(permissionState).mockResolvedValue('denied')
  const refused = askPermission('phone', reason)
  await settle()
  expect(screenText()).toContain('开启拨打电话权限后,你可在本应用中直接使用拨打电话功能')
  await tap('取消')
  expect(await refused).toBe(false)
  expect(requestPermission).not.toHaveBeenCalled()

  let answer = (_: PermissionAnswer) => {}
  vi.mocked(requestPermission).mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const agreed = askPermission('phone', reason)
  await settle()
  await tap('开启')
  expect(screenText()).toBe('权限使用说明:用于联系商家')
  answer('granted')
  expect(await agreed).toBe(true)
  await settle()
  expect(screenText()).toBe('')
})

test('offers the settings if the permission is blocked', async () => {
  vi.mocked(permissionState).mockResolvedValue('blocked')
  const asked = askPermission('camera', { message: '用于拍照' })
  await settle()
  expect(screenText()).toContain('拍照权限已关闭')
  await tap('去设置')
  expect(await asked).toBe(false)
  expect(openAppSettings).toHaveBeenCalled()
})

test.each([
  ['granted', 1],
  ['denied', 0],
  ['blocked', -1],
] as const)('the answer "%s" to an Android permission request returns %d', async (answer, code) => {
  vi.mocked(requestPermission).mockResolvedValue(answer)
  expect(await requestAndroidPermission('android.permission.CALL_PHONE')).toBe(code)
  expect(requestPermission).toHaveBeenCalledWith('phone')
})
