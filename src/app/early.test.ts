import { beforeEach, expect, test, vi } from 'vitest'
import { saveToken } from '@/core/tokens'
import { prefetchHome, firstGoods } from '@/pages/index/parts/homePrefetch'

const reply = (name: string) => Response.json({ code: 200, data: { data: [{ id: 1, prodName: name, pic: '/a.png' }], total: 1 } })

/** Answers the requests for goods in turn. Returns a list of what they sent. */
function answerGoods(...answers: (Response | Error)[]) {
  const sent: unknown[] = []
  vi.stubGlobal('fetch', async (url: string, { method, headers, body }: RequestInit) => {
    if (!url.includes('/product/list')) return Response.json({ code: 200, data: [] })
    sent.push([url.replace(location.origin, ''), method, headers, body])
    const answer = answers.shift()
    if (answer instanceof Response) return answer
    throw answer ?? new Error('Unexpected request')
  })
  return sent
}

/** Loads the web page: first the early script, then the app. */
async function start(address: string) {
  history.replaceState(null, '', address)
  vi.resetModules()
  await import('./early')
  prefetchHome()
}

beforeEach(() => {
  localStorage.clear()
  delete window.earlyRequest
})

test.each(['', 'token-of-linxia'])('requests the first goods early and only once, with the token "%s"', async (token) => {
  saveToken(token)
  const sent = answerGoods(reply('茶'))
  await start('/')
  expect((await firstGoods.take()).data.data[0]!.prodName).toBe('茶')
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) }
  expect(sent).toEqual([['/api/product/list/1/10', 'POST', headers, '{"categoryId":""}']])
})

test.each([
  ['gets no reply', new TypeError('Failed to fetch')],
  ['gets an error from a proxy', Response.json({ error: 'Bad Gateway' }, { status: 502 })],
  ['the server refuses', Response.json({ code: 500, msg: '系统繁忙' })],
])('the app repeats an early request that %s, without an error message', async (_, failure) => {
  const sent = answerGoods(failure, reply('茶'))
  await start('/pages/index/index')
  expect((await firstGoods.take()).data.data[0]!.prodName).toBe('茶')
  expect(sent).toHaveLength(2)
  expect(document.querySelector('.kit-toast')).toBeNull()
})

test('requests the goods again when the login has changed since the early request', async () => {
  saveToken('linxia')
  const sent = answerGoods(reply('茶'), reply('酒'))
  history.replaceState(null, '', '/')
  vi.resetModules()
  await import('./early')
  saveToken('chenmo')
  prefetchHome()
  expect((await firstGoods.take()).data.data[0]!.prodName).toBe('酒')
  expect(sent).toHaveLength(2)
})

test('fetches the page table early instead of goods when another page opens first', async () => {
  const script = { dataset: { pageTable: '/assets/pageTable.js' } } as unknown as HTMLScriptElement
  vi.spyOn(document, 'currentScript', 'get').mockReturnValueOnce(script)
  const ask = vi.fn(() => Promise.reject(new TypeError('Failed to fetch')))
  vi.stubGlobal('fetch', ask)
  await start('/pages/mine/index')
  expect(ask.mock.calls).toEqual([['/assets/pageTable.js', expect.anything()]])
})
