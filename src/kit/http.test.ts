import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { downloadFile, sendRequest, uploadFile } from './http'

const fetchMock = vi.fn<typeof fetch>()
const sent = () => {
  const [url, init] = fetchMock.mock.lastCall!
  return { url, method: init?.method, headers: init?.headers, body: init?.body }
}
const json = (body: unknown, status = 200) => Response.json(body, { status })

beforeEach(() => {
  vi.stubGlobal('fetch', fetchMock)
  fetchMock.mockReset().mockImplementation(async () => json({ code: 200 }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.each([
  ['/list', { a: 1, b: '', c: null, word: '茶 &' }, '/list?a=1&b=&word=%E8%8C%B6%20%26'],
  ['/list?a=1', { b: 2 }, '/list?a=1&b=2'],
  ['/list', { ids: [5, 7], filter: { a: 1 } }, '/list?ids=5%2C7&filter=%7B%22a%22%3A1%7D'],
  ['/list', {}, '/list'],
])('a GET sends its data as the query: %s %o', async (url, data, expected) => {
  await sendRequest({ url, data })
  expect(sent()).toMatchObject({ url: expected, method: 'GET', body: undefined })
})

test.each([
  [{ a: 1 }, '{"a":1}'],
  ['【口令】x', '【口令】x'],
])('a POST sends a record as JSON and a text unchanged', async (data, body) => {
  await sendRequest({ url: '/x', method: 'post', data })
  expect(sent()).toMatchObject({ method: 'POST', body, headers: { 'Content-Type': 'application/json' } })
})

test.each<[string, () => Promise<Response>, unknown]>([
  ['no reply', () => Promise.reject(new TypeError('Failed to fetch')), 'Network Error'],
  ['the error page of a proxy', async () => new Response('<h1>Bad Gateway</h1>', { status: 502 }), 'Request failed with status code 502'],
  ['a web page with status 200', async () => new Response('<!doctype html><p>Wi-Fi'), 'Network Error'],
  ['an empty reply with status 503', async () => new Response(null, { status: 503 }), 'Request failed with status code 503'],
])('treats %s as a failure', async (_, reply, message) => {
  fetchMock.mockImplementation(reply)
  await expect(sendRequest({ url: '/x' })).rejects.toThrow(message as string)
})

test('resolves with JSON whatever the status, even when bytes were requested', async () => {
  fetchMock.mockImplementation(async () => json({ code: 401 }, 401))
  expect(await sendRequest({ url: '/x' })).toEqual({ status: 401, body: { code: 401 } })
  expect(await sendRequest({ url: '/x', responseType: 'arraybuffer' })).toEqual({ status: 401, body: { code: 401 } })
  fetchMock.mockImplementation(async () => new Response(new Uint8Array([1, 2])))
  const { body } = await sendRequest<ArrayBuffer>({ url: '/x', responseType: 'arraybuffer' })
  expect([...new Uint8Array(body)]).toEqual([1, 2])
})

test('drops fields that are null, but keeps the null entries of a list', async () => {
  fetchMock.mockImplementation(async () => json({ code: 200, msg: null, data: { counts: [null, 5], rows: [{ id: 5, name: null }] } }))
  const { body } = await sendRequest({ url: '/x' })
  expect(body).toStrictEqual({ code: 200, data: { counts: [null, 5], rows: [{ id: 5 }] } })
})

test('a request ends when it times out or its caller aborts it', async () => {
  vi.useFakeTimers()
  fetchMock.mockImplementation(
    (_, init) => new Promise((_, reject) => init!.signal!.addEventListener('abort', () => reject(init!.signal!.reason))),
  )
  const late = expect(sendRequest({ url: '/x', timeout: 300 })).rejects.toThrow('timeout of 300 ms exceeded')
  await vi.advanceTimersByTimeAsync(300)
  await late

  const leaving = new AbortController()
  const left = expect(sendRequest({ url: '/x', signal: leaving.signal })).rejects.toMatchObject({ name: 'AbortError' })
  leaving.abort()
  await left
  expect(vi.getTimerCount()).toBe(0)
})

test('sends an upload as a form with the file and further fields', async () => {
  const file = new File(['pixels'], 'a.png', { type: 'image/png' })
  await uploadFile({ url: '/file/upload', file, formData: { user: 'test' }, header: { Token: 't' } })
  const { body, headers } = sent()
  expect(headers).toEqual({ Token: 't' })
  expect((body as FormData).get('user')).toBe('test')
  expect(((body as FormData).get('file') as File).name).toBe('a.png')
})

test('an upload does not time out while it progresses, but ends after a minute without progress', async () => {
  vi.useFakeTimers()
  const upload = {} as XMLHttpRequestUpload
  class Call {
    upload = upload
    onabort = () => {}
    open() {}
    send() {}
    abort() {
      this.onabort()
    }
  }
  vi.stubGlobal('XMLHttpRequest', Call)
  const hasEnded = vi.fn()
  uploadFile({ url: '/x', file: new Blob(['film']), timeout: 90_000, onProgress() {} }).catch(hasEnded)
  for (let loaded = 1; loaded < 5; loaded += 1) {
    await vi.advanceTimersByTimeAsync(50_000)
    upload.onprogress!.call(upload as never, new ProgressEvent('progress', { loaded, total: 9 }))
  }
  expect(hasEnded).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(hasEnded).toHaveBeenCalledWith(expect.objectContaining({ message: expect.stringMatching(/^timeout/) }))
})

test('a download also resolves for a missing file, with its status', async () => {
  fetchMock.mockImplementation(async () => new Response('gone', { status: 404 }))
  expect((await downloadFile({ url: '/a.pdf' })).status).toBe(404)
})

test('a download reports its progress', async () => {
  const parts = ['pack', 'age'].map((text) => new TextEncoder().encode(text))
  const body = new ReadableStream<Uint8Array>({
    pull: (stream) => (parts.length ? stream.enqueue(parts.shift()!) : stream.close()),
  })
  fetchMock.mockImplementation(async () => new Response(body, { headers: { 'Content-Length': '7', 'Content-Type': 'text/plain' } }))
  const heard: number[] = []
  const { file } = await downloadFile({ url: '/app.apk', onProgress: (part) => heard.push(Math.round(part * 100)) })
  expect([await file.text(), file.type, heard]).toEqual(['package', 'text/plain', [57, 100]])
})
