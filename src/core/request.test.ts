import { beforeEach, expect, test, vi } from 'vitest'
import { confirmModal, toast } from '@/kit/feedback'
import { sendRequest, type HttpRequest } from '@/kit/http'
import { nav } from '@/kit/nav'
import {
  dataOf,
  houseRequest,
  lifeStoreRequest,
  needList,
  needReply,
  request,
  staffRequest,
  storeRequest,
  takeoutSellerRequest,
  toQueryString,
  type ApiResponse,
} from './request'
import { roles } from './roles'
import { appSettings } from './settings'
import { globalStore } from './store'
import * as tokens from './tokens'

vi.mock('@/kit/feedback', () => ({ toast: vi.fn(), confirmModal: vi.fn() }))
vi.mock('@/kit/nav', () => ({ nav: { relaunch: vi.fn(), push: vi.fn(), current: vi.fn(), resetCoveredPages: vi.fn() } }))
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

test('sends no token if the call opts out, or if the stored one is missing or damaged', async () => {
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
])('builds the URL for %o', async (options, address) => {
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
  [503, { code: 14, msg: 'upstream connect error' }, expect.objectContaining({ status: 503 }), '系统接口503异常'],
  [502, { code: 50300, msg: 'no upstream' }, expect.objectContaining({ status: 502 }), '系统接口502异常'],
  [200, { code: 504, msg: 'Gateway Time-out' }, expect.objectContaining({ status: 504 }), '系统接口504异常'],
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

test('shows no error for an aborted request', async () => {
  send.mockRejectedValue(new DOMException('', 'AbortError'))
  await expect(request({ url: '/a', signal: AbortSignal.abort() })).rejects.toThrow()
  expect(toast).not.toHaveBeenCalled()
})

test('asks once about an expired login, rejects the requests at once, and logs out when the user confirms', async () => {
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

  tokens.saveToken('again')
  await request({ url: '/a' }).catch(() => {})
  expect(confirmModal).toHaveBeenCalledTimes(2)
  answer({ confirm: false })
})

test('sends a guest to the login page, whatever the role', async () => {
  send.mockResolvedValue({ status: 200, body: { code: 401 } })
  await expect(request({ url: '/basket' })).rejects.toBeTypeOf('string')
  vi.mocked(nav.current).mockReturnValueOnce({ path: '/pages/login/index' } as never)
  await expect(storeRequest({ url: '/a' })).rejects.toBeTypeOf('string')
  expect(vi.mocked(toast).mock.calls).toEqual([['请先登录'], ['请先登录']])
  expect(nav.push).toHaveBeenCalledExactlyOnceWith('/pages/login/index')
  expect(confirmModal).not.toHaveBeenCalled()
})

test('shows nothing if a request fails after its login has ended', async () => {
  tokens.saveToken('linxia')
  send.mockImplementation(async () => {
    tokens.saveToken('chenmo')
    return { status: 200, body: { code: 401 } }
  })
  await expect(request({ url: '/a' })).rejects.toBeTypeOf('string')
  expect([confirmModal, toast].flatMap((shown) => vi.mocked(shown).mock.calls)).toEqual([])
})

/** Replies with 401 to every request without this token. `renewal` answers the login requests. */
function expectToken(token: string, renewal: (login: HttpRequest) => unknown) {
  send.mockImplementation(async (sent) => {
    if (/login|token/.test(sent.url)) {
      const body = (await renewal(sent)) as { status?: number }
      return { status: body.status ?? 200, body }
    }
    return { status: 200, body: { code: sent.header?.Authorization === `Bearer ${token}` ? 200 : 401 } }
  })
}
const addresses = () => send.mock.calls.map(([{ url }]) => url.replace(location.origin, ''))

test.each([
  ['store', storeRequest, '/a', '/api/business/token', 'next'],
  ['takeoutSeller', takeoutSellerRequest, '/a', '/store-api/wmstore/takeout/login', { access_token: 'next' }],
  ['lifeServicesSeller', lifeStoreRequest, '/a', '/life-admin/city-store/login', { access_token: 'next' }],
  ['house', houseRequest, '/a', '/api/house/user/login', { access_token: 'next' }],
  // The user runs two stores and is working in the second.
  ['warehouseStore', storeRequest, '/warehousestore/a', '/api/warehouse/token', '[{"901":{"token":"other"}},{"902":{"token":"next"}}]'],
] as const)('renews an expired token of the role %s once, without asking the user', async (name, wrapper, url, address, data) => {
  tokens.saveToken(`user-${name}`)
  tokens.saveWarehouseStoreToken('old', 902)
  if (name !== 'warehouseStore') roles[name].saveToken('old')
  expectToken('next', ({ header }) => (header?.Authorization === `Bearer ${tokens.getToken()}` ? { code: 200, data } : { code: 401 }))
  await Promise.all([wrapper({ url }), wrapper({ url })])
  await wrapper({ url })
  expect(addresses().filter((sent) => sent === address)).toHaveLength(1)
  expect(send).toHaveBeenCalledTimes(6)
  expect([roles[name].getToken(), tokens.getWarehouseStoreId()]).toEqual(['next', 902])
  expect([confirmModal, toast].flatMap((shown) => vi.mocked(shown).mock.calls)).toEqual([])
})

test('repeats a refused request with the token of a login that was completed meanwhile', async () => {
  tokens.saveToken('user-in-a-hurry')
  roles.house.saveToken('')
  expectToken('next', async () => {
    roles.house.saveToken('next')
    return { code: 200, data: { access_token: 'another' } }
  })
  expect(await houseRequest({ url: '/a' })).toMatchObject({ code: 200 })
  expect(roles.house.getToken()).toBe('next')
  expect(vi.mocked(confirmModal)).not.toHaveBeenCalled()
})

test.each([
  ['the store is closed', async () => ({ code: 500, msg: '店铺已停业' }), 1, []],
  ['the new token is refused too', async () => ({ code: 200, data: { access_token: 'refused' } }), 1, []],
  ['a gateway replies with status 503', async () => ({ status: 503, error: 'Service Unavailable' }), 0, [['系统接口503异常']]],
  ['a gateway replies with code 503', async () => ({ code: 503, msg: 'Service Unavailable' }), 0, [['系统接口503异常']]],
  ['the connection is lost', () => Promise.reject(new Error('Network Error')), 0, [['后端接口连接异常']]],
])('tells the user when %s', async (_, renewal, questions, toasts) => {
  tokens.saveToken(`user-${Math.random()}`)
  tokens.saveTakeoutSellerToken('old')
  expectToken('next', renewal)
  await expect(takeoutSellerRequest({ url: '/a' })).rejects.toBeDefined()
  expect(vi.mocked(confirmModal)).toHaveBeenCalledTimes(questions)
  expect(vi.mocked(toast).mock.calls).toEqual(toasts)
})

test('`dataOf` resolves with data or rows, and otherwise shows why there are none', async () => {
  const answer = (reply: object) => dataOf(Promise.resolve(reply as ApiResponse))
  expect(await answer({ code: 200 })).toBeNull()
  expect(await answer({ rows: [1], total: 1 })).toEqual([1])
  expect(await answer({ total: 0 })).toEqual([])
  expect(toast).not.toHaveBeenCalled()
  expect(await answer({ code: 900, msg: '库存不足' })).toBeUndefined()
  expect(await dataOf(Promise.reject<ApiResponse>(403))).toBeUndefined()
  expect(await dataOf(Promise.reject<ApiResponse>(403), { quiet: true })).toBeUndefined()
  expect(vi.mocked(toast).mock.calls).toEqual([['库存不足'], ['加载失败，请稍后重试']])
})

test('`needList` reads the list from any kind of reply, and rejects a warning', async () => {
  const list = (reply: object) => needList(Promise.resolve(reply as ApiResponse<number[]>))
  expect(await list({ rows: [1], total: 1 })).toEqual([1])
  expect(await list({ code: 200, data: [2] })).toEqual([2])
  expect(await list({ data: { data: [3], total: 1 } })).toEqual([3])
  expect(await list({ data: null })).toEqual([])
  const warning = { code: 900, msg: '请稍后', data: [4] }
  await expect(list(warning)).rejects.toBe(warning)
  expect(toast).not.toHaveBeenCalled()
  await expect(needReply(Promise.resolve(warning), { showErrors: true })).rejects.toBe(warning)
  expect(toast).toHaveBeenCalledExactlyOnceWith('请稍后')
})

test('keeps false and 0 in a query string', () => {
  expect(toQueryString({ a: 0, b: false, c: undefined })).toBe('a=0&b=false')
})
