import { beforeEach, expect, test, vi } from 'vitest'
import { confirmModal, toast } from '@/kit/feedback'
import { sendRequest } from '@/kit/http'
import { nav } from '@/kit/nav'
import {
  houseRequest,
  lifeStoreRequest,
  request,
  staffRequest,
  storeRequest,
  takeoutSellerRequest,
  toQueryString,
} from './request'
import { appSettings } from './settings'
import { globalStore } from './store'
import * as tokens from './tokens'

vi.mock('@/kit/feedback', () => ({ toast: vi.fn(), confirmModal: vi.fn() }))
vi.mock('@/kit/nav', () => ({ nav: { relaunch: vi.fn() } }))
vi.mock('@/kit/http', async (original) => ({ ...(await original()), sendRequest: vi.fn() }))

const send = vi.mocked(sendRequest)
const { baseUrl, storeBaseUrl } = appSettings

beforeEach(() => {
  vi.clearAllMocks()
  localStorage.clear()
  send.mockResolvedValue({ status: 200, body: { code: 200 } })
  vi.mocked(confirmModal).mockResolvedValue({ confirm: false })
})

test('each wrapper sends its own token to its own host', async () => {
  tokens.saveToken('user')
  tokens.saveStoreToken('store')
  tokens.saveWarehouseStoreToken('warehouse')
  tokens.saveTakeoutSellerToken('takeout')
  tokens.saveLifeServicesSellerToken('life')
  tokens.saveLifeServicesStaffToken('staff')
  globalStore.house.setHouseToken('house')
  const rows = [
    [request, '/a', baseUrl, 'user', 100_000],
    [takeoutSellerRequest, '/a', storeBaseUrl, 'takeout', 100_000],
    [lifeStoreRequest, '/a', storeBaseUrl, 'life', 100_000],
    [staffRequest, '/a', storeBaseUrl, 'staff', 100_000],
    [storeRequest, '/a', storeBaseUrl, 'store', 10_000],
    [storeRequest, '/warehousestore/a', storeBaseUrl, 'warehouse', 10_000],
    [houseRequest, '/a', baseUrl, 'house', 100_000],
  ] as const
  for (const [wrapper, url, host, token, timeout] of rows) {
    await wrapper({ url })
    expect(send).toHaveBeenLastCalledWith(
      expect.objectContaining({ url: host + url, timeout, header: { Authorization: `Bearer ${token}` } }),
    )
  }
})

test('no token goes out when the call keeps it back, none is stored or it is damaged', async () => {
  await request({ url: '/a' })
  tokens.saveToken('中')
  await request({ url: '/a' })
  tokens.saveToken('user')
  await request({ url: '/a', headers: { isToken: false }, header: { own: '1' } })
  expect(send.mock.calls.map(([options]) => options.header)).toEqual([{}, {}, { own: '1' }])
})

test.each([
  [{ url: '/a', params: { a: 1, b: '', c: { x: 2, y: null } } }, `${baseUrl}/a?a=1&c%5Bx%5D=2`],
  [{ url: '/a', params: { a: '', ids: [5, 7] } }, `${baseUrl}/a?ids%5B0%5D=5&ids%5B1%5D=7`],
  [{ url: '/a', params: { a: '' } }, `${baseUrl}/a`],
  [{ url: '/a?b=1', params: { a: 0 } }, `${baseUrl}/a?b=1&a=0`],
  [{ url: '/a', baseUrl: 'https://life.test/login', params: { a: 1 } }, 'https://life.test/login'],
])('the address of %o', async (options, address) => {
  await request(options)
  expect(send.mock.lastCall![0].url).toBe(address)
})

test.each([
  [200, { code: 200, data: 1 }],
  [200, { code: 0 }],
  [200, { code: 900, msg: '库存不足' }],
  [200, [{ regionId: 1 }]],
  [500, { code: 900 }],
])('HTTP %i with %j resolves', async (status, body) => {
  send.mockResolvedValue({ status, body })
  expect(await request({ url: '/a' })).toBe(body)
  expect(toast).not.toHaveBeenCalled()
})

test.each<[number, unknown, unknown, string | null]>([
  [200, { code: 500, msg: '余额不足' }, { code: 500, msg: '余额不足' }, '余额不足'],
  [200, { code: 500 }, { code: 500 }, '系统未知错误，请反馈给管理员'],
  [200, { code: 403 }, 403, null],
  [502, { error: 'Bad Gateway' }, expect.any(Error), '系统接口502异常'],
  [200, '', expect.any(Error), '后端接口连接异常'],
  [200, null, expect.any(Error), '后端接口连接异常'],
])('HTTP %i with %j rejects', async (status, body, reason, text) => {
  send.mockResolvedValue({ status, body })
  await expect(request({ url: '/a' })).rejects.toEqual(reason)
  expect(vi.mocked(toast).mock.calls).toEqual(text ? [[text]] : [])
})

test.each([
  ['Network Error', '后端接口连接异常'],
  ['timeout of 10000 ms exceeded', '系统接口请求超时'],
  ['Request failed with status code 502', '系统接口502异常'],
  ['', '后端接口连接异常'],
  ['其他', '其他'],
])('the failure "%s" is shown as "%s"', async (message, text) => {
  const failure = new Error(message)
  send.mockRejectedValue(failure)
  await expect(request({ url: '/a' })).rejects.toBe(failure)
  expect(toast).toHaveBeenCalledExactlyOnceWith(text)
})

test('a request that its page gave up shows nothing', async () => {
  send.mockRejectedValue(new DOMException('', 'AbortError'))
  await expect(request({ url: '/a', signal: AbortSignal.abort() })).rejects.toThrow()
  expect(toast).not.toHaveBeenCalled()
})

test('an expired login is asked about once, rejects at once, and ends when the person confirms', async () => {
  tokens.saveToken('user')
  tokens.saveStoreToken('store')
  send.mockResolvedValue({ status: 200, body: { code: 401 } })
  let answer = (_: { confirm: boolean }) => {}
  vi.mocked(confirmModal).mockImplementation(() => new Promise((resolve) => (answer = resolve)))
  const expired = '无效的会话，或者会话已过期，请重新登录。'

  await expect(storeRequest({ url: '/a' })).rejects.toBe(expired)
  expect(confirmModal).not.toHaveBeenCalled()
  expect(toast).toHaveBeenCalledExactlyOnceWith(expired)
  const calls = await Promise.allSettled([request({ url: '/a' }), request({ url: '/b' })])
  expect(calls.map((call) => call.status === 'rejected' && call.reason)).toEqual([expired, expired])
  expect(confirmModal).toHaveBeenCalledTimes(1)
  expect(tokens.getToken()).toBe('user')

  answer({ confirm: true })
  await vi.waitFor(() => expect(nav.relaunch).toHaveBeenCalledExactlyOnceWith('/pages/login/index'))
  expect([tokens.getToken(), tokens.getStoreToken(), globalStore.user.userInfo]).toEqual(['', '', ''])

  await request({ url: '/a' }).catch(() => {})
  expect(confirmModal).toHaveBeenCalledTimes(2)
})

test('a query keeps false and 0', () => {
  expect(toQueryString({ a: 0, b: false, c: undefined })).toBe('a=0&b=false')
})
