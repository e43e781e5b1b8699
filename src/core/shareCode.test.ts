import { beforeEach, expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { writeClipboard } from '@/kit/device'
import { sendRequest } from '@/kit/http'
import { nav } from '@/kit/nav'
import { checkClipboardShareCode, copyShareCode, openScannedTarget, type ShareCodeRequest } from './shareCode'
import { saveToken } from './tokens'

vi.mock('@/kit/http', async (original) => ({ ...(await original()), sendRequest: vi.fn() }))
vi.mock('@/kit/device', () => ({ writeClipboard: vi.fn() }))
vi.mock('@/kit/feedback', () => ({ toast: vi.fn(), confirmModal: vi.fn() }))
vi.mock('@/kit/nav', () => ({ nav: { push: vi.fn(), redirect: vi.fn(), rememberPage: () => () => true } }))

const CODE = '复制【口令】k8s2打开'
const push = vi.mocked(nav.push)

/** Server replies, by the end of the path. */
let replies: Record<string, unknown>
const decoded = (shared: Partial<ShareCodeRequest> | { appName: string }) => {
  replies['/decrypt'] = { code: 200, msg: JSON.stringify({ appName: 'orvanetess', ...shared }) }
}

beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(writeClipboard).mockResolvedValue(true)
  replies = { '/getInfo': { code: 200, data: { userCode: 'me' } } }
  vi.mocked(sendRequest).mockImplementation(async ({ url }) => ({
    status: 200,
    body: Object.entries(replies).find(([path]) => url.endsWith(path))?.[1] ?? { code: 403 },
  }))
  saveToken('user')
})

test('does not send a text without the marker to the server', async () => {
  await checkClipboardShareCode('abc')
  expect(sendRequest).not.toHaveBeenCalled()
})

test.each<[Partial<ShareCodeRequest>, string, object]>([
  [{ sort: 'product', id: 5 }, '/pages/commodity/index', { ids: 5 }],
  [{ sort: 'video', id: 5 }, '/pagesA/live/shortVideoDetailPage/index', { ids: 5 }],
  [{ sort: 'live', id: 5 }, '/pagesA/live/liveDetailPage/index', { ids: 5 }],
  [{ sort: 'user', id: 5 }, '/pagesA/otherMainPage/index', { userId: 5 }],
  [{ sort: 'takeoutStore', id: 5 }, '/pagesA/takeout/store/index', { shopId: 5 }],
  [{ sort: 'takeoutMedicineDetail', id: 5, prodId: 6 }, '/pagesA/takeout/medicine/index', { shopId: 5, prodId: 6 }],
  [{ sort: 'lifeServicesStore', id: 5 }, '/pagesA/lifeServices/store/index', { shopId: 5 }],
  [{ sort: 'lifeServicesDish', id: 5, prodId: 6 }, '/pagesA/lifeServices/dish/index', { shopId: 5, prodId: 6 }],
  [{ sort: 'takeoutDishDetail', id: 5, prodId: 6 }, '/pagesA/takeout/dish/index', { shopId: 5, prodId: 6 }],
  [{ sort: 'shareShowcaseProd', userId: 5, prodId: 6 }, '/pagesA/otherMainPage/index', { userId: 5, prodId: 6 }],
])('opens the page of another user’s code once: %o', async (shared, path, query) => {
  const paused = vi.fn()
  bus.once('pauseShortVideo', paused)
  decoded(shared)
  await Promise.all([checkClipboardShareCode(CODE), checkClipboardShareCode(CODE)])
  expect(vi.mocked(sendRequest).mock.calls[0]![0].data).toBe(CODE)
  expect(push).toHaveBeenCalledExactlyOnceWith(path, query)
  expect(writeClipboard).toHaveBeenCalledExactlyOnceWith('')
  expect(paused).toHaveBeenCalledTimes(['video', 'live'].includes(shared.sort!) ? 1 : 0)
  bus.off('pauseShortVideo', paused)
})

test('does not open a code again if the clipboard cannot be cleared', async () => {
  vi.mocked(writeClipboard).mockResolvedValue(false)
  decoded({ sort: 'product', id: 5 })
  await checkClipboardShareCode(`${CODE}2`)
  await checkClipboardShareCode(`${CODE}2`)
  expect(push).toHaveBeenCalledTimes(1)
})

test.each([
  ["the user's own code is cleared", { sort: 'product', user: 'me' } as const, true],
  ['the code of another app is kept', { appName: 'other', sort: 'product' } as const, false],
])('%s and opens nothing', async (_, shared, isCleared) => {
  decoded(shared)
  await checkClipboardShareCode(CODE)
  expect(push).not.toHaveBeenCalled()
  expect(writeClipboard).toHaveBeenCalledTimes(isCleared ? 1 : 0)
})

test.each([{ code: 200, msg: '{"app' }, { code: 200 }, { code: 500, msg: '口令无效' }])(
  'opens nothing if the reply holds no page: %j',
  async (reply) => {
    replies['/decrypt'] = reply
    await checkClipboardShareCode(CODE)
    expect([push.mock.calls.length, vi.mocked(writeClipboard).mock.calls.length]).toEqual([0, 0])
  },
)

test('leaves an agent code on the clipboard until the user has signed in', async () => {
  saveToken('')
  decoded({ sort: 'agent', id: 5 })
  await checkClipboardShareCode(CODE)
  expect(push).toHaveBeenCalledExactlyOnceWith('/pages/login/index')
  expect(writeClipboard).not.toHaveBeenCalled()
})

test.each([
  [{ status: 1 }, ['/pages/commodity/index', { ids: 5, isAgent: true, type: 'agent' }]],
  [{ status: 0, name: '王小明', card: '330106199001011234' }, ['/pagesA/agent/agentApplyResult', { applyInfo: '{"status":0}' }]],
  [{ status: 999 }, ['/pagesA/agent/agentIntroduce']],
  [undefined, ['/pagesA/agent/agentIntroduce']],
])('opens the page that matches the agent status %j', async (data, page) => {
  decoded({ sort: 'agent', id: 5 })
  replies['/getDealer'] = data && { code: 200, data }
  await checkClipboardShareCode(CODE)
  await vi.waitFor(() => expect(push.mock.calls).toEqual([page]))
})

test('copies a code only if the server has made one', async () => {
  replies['/encrpt'] = { code: 900, msg: '请稍后' }
  await copyShareCode({ sort: 'product', id: 5 })
  expect(writeClipboard).not.toHaveBeenCalled()
  replies['/encrpt'] = { code: 200, msg: CODE }
  await copyShareCode({ sort: 'product', id: 5 })
  expect(writeClipboard).toHaveBeenCalledExactlyOnceWith(CODE)
})

test.each<[string, boolean, string?, object?]>([
  ['{"sort":"user","id":5}', true, '/pagesA/otherMainPage/index', { userId: 5 }],
  [JSON.stringify('{"sort":"video","id":"6"}'), true, '/pagesA/live/shortVideoDetailPage/index', { ids: '6' }],
  ['{"sort":"shareShowcaseProd","id":5}', false],
  ['{"sort":"product"}', false],
  // The barcode of a product.
  ['6901234567892', false],
  ['https://example.com', false],
  ['null', false],
])('a scanned %s opens a page: %s', (text, isTaken, ...page) => {
  expect(openScannedTarget(text)).toBe(isTaken)
  expect(vi.mocked(nav.redirect).mock.calls).toEqual(page.length ? [page] : [])
})
