import { beforeEach, expect, test, vi } from 'vitest'
import { saveToken } from '@/core/tokens'
import { askForHome, firstGoods } from '@/pages/index/parts/firstReplies'

const reply = (name: string) => Response.json({ code: 200, data: { data: [{ id: 1, prodName: name, pic: '/a.png' }], total: 1 } })

/** Answers the requests for goods in turn; what they hold. */
function answerGoods(...answers: (Response | Error)[]) {
  const sent: unknown[] = []
  vi.stubGlobal('fetch', async (url: string, { method, headers, body }: RequestInit) => {
    if (!url.includes('/product/list')) return Response.json({ code: 200, data: [] })
    sent.push([url.replace(location.origin, ''), method, headers, body])
    const answer = answers.shift()
    if (answer instanceof Response) return answer
    throw answer ?? new Error('One request too many')
  })
  return sent
}

/** Loads the web page: first its own script, then the app. */
async function start(address: string) {
  history.replaceState(null, '', address)
  vi.resetModules()
  await import('./early')
  askForHome()
}

beforeEach(() => {
  localStorage.clear()
  delete window.earlyRequest
})

test.each(['', 'token-of-linxia'])('the first goods are asked for once, by the web page, with the token "%s"', async (token) => {
  saveToken(token)
  const sent = answerGoods(reply('茶'))
  await start('/')
  expect((await firstGoods.take()).data.data[0]!.prodName).toBe('茶')
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) }
  expect(sent).toEqual([['/api/product/list/1/10', 'POST', headers, '{"categoryId":""}']])
})

test.each([
  ['finds no server', new TypeError('Failed to fetch')],
  ['meets a faulty proxy', Response.json({ error: 'Bad Gateway' }, { status: 502 })],
  ['is refused', Response.json({ code: 500, msg: '系统繁忙' })],
])('the app asks itself when the early request %s, and nobody hears of it', async (_, failure) => {
  const sent = answerGoods(failure, reply('茶'))
  await start('/pages/index/index')
  expect((await firstGoods.take()).data.data[0]!.prodName).toBe('茶')
  expect(sent).toHaveLength(2)
  expect(document.querySelector('.kit-toast')).toBeNull()
})

test('another login than that of the early request gets its own goods', async () => {
  saveToken('linxia')
  const sent = answerGoods(reply('茶'), reply('酒'))
  history.replaceState(null, '', '/')
  vi.resetModules()
  await import('./early')
  saveToken('chenmo')
  askForHome()
  expect((await firstGoods.take()).data.data[0]!.prodName).toBe('酒')
  expect(sent).toHaveLength(2)
})

test('where another page opens, the web page asks for the way there, and for no goods', async () => {
  const script = { dataset: { pageTable: '/assets/pageTable.js' } } as unknown as HTMLScriptElement
  vi.spyOn(document, 'currentScript', 'get').mockReturnValueOnce(script)
  const ask = vi.fn(() => Promise.reject(new TypeError('Failed to fetch')))
  vi.stubGlobal('fetch', ask)
  await start('/pages/mine/index')
  expect(ask.mock.calls).toEqual([['/assets/pageTable.js', expect.anything()]])
})
