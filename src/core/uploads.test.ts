import { readFileSync } from 'node:fs'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pickImages } from '@/kit/device'
import { clearFeedback } from '@/kit/feedback'
import { chooseAndUploadImages, findFileError, keepUsable, uploadFile } from './uploads'
import { saveToken } from './tokens'

vi.mock('@/kit/device', async (load) => ({ ...(await load<object>()), pickImages: vi.fn() }))

const MEGABYTE = 1024 * 1024
const picture = (name = 'a.png') => new File(['picture'], name, { type: 'image/png' })
const shown = (selector: string) => document.querySelector(selector)?.textContent
const server = vi.fn<typeof fetch>()

beforeEach(() => {
  vi.stubGlobal('fetch', server)
  vi.stubGlobal('XMLHttpRequest', undefined)
  saveToken('secret')
})
afterEach(() => {
  server.mockReset()
  clearFeedback()
  vi.unstubAllGlobals()
})

test.each([
  ['image/png', 5, 'image', ''],
  ['', 5, 'image', ''],
  ['application/pdf', 5, 'image', '请选择图片文件'],
  ['image/png', 5, 'video', '请选择视频文件'],
  ['image/png', 0, 'image', '图片是空的，请重新选择'],
  ['image/png', 2.5 * MEGABYTE + 1, 'image', '图片不能超过2.5MB'],
] as const)('a file of type "%s" with %d bytes as %s: %s', (type, size, kind, message) => {
  expect(findFileError({ type, size }, kind, 2.5 * MEGABYTE)).toBe(message)
})

test.each([
  ['an address', () => Response.json({ code: 200, data: { url: '/a.png' } }), ['success', 'complete'], '/a.png', undefined],
  ['a refusal', () => Response.json({ code: 500, msg: '空间已满' }), ['success', 'complete'], undefined, '空间已满'],
  ['no address', () => Response.json({ code: 200, msg: '操作成功', data: {} }), ['success', 'complete'], undefined, '上传失败，请重试'],
  ['no JSON', () => new Response('ok'), ['error', 'complete'], undefined, undefined],
  ['an error page', () => new Response('<html>', { status: 413 }), ['error', 'complete'], undefined, undefined],
  ['nothing', () => Promise.reject(new TypeError('offline')), ['error', 'complete'], undefined, undefined],
])('reports the result when the server replies with %s', async (_, answer, calls, url, toast) => {
  server.mockImplementation(async () => answer())
  const heard: string[] = []
  const upload = uploadFile({
    file: picture(),
    success: () => heard.push('success'),
    error: () => heard.push('error'),
    complete: () => heard.push('complete'),
  })
  expect(shown('.kit-loading')).toBe('上传中...')
  expect(await upload).toBe(url)
  expect(heard).toEqual(calls)
  expect(shown('.kit-loading')).toBeUndefined()
  expect(shown('.kit-toast')).toBe(toast)
  expect(server.mock.calls[0]![1]!.headers).toEqual({ Authorization: 'Bearer secret' })
})

test('rejects a file that is not a video, but accepts a video that this device cannot play', async () => {
  const film = readFileSync('public/static/demo/videos/live/tea.mp4')
  const picked = [film, 'no film'].map((part) => ({ file: new File([part], 'a.mp4', { type: 'video/mp4' }), url: 'blob:a', width: 0 }))
  expect(await keepUsable(picked, 'video')).toEqual([picked[0]])
  expect(shown('.kit-toast')).toBe('视频无法打开，请换一个')
})

test('shows the error itself if the page does not handle it', async () => {
  server.mockImplementation(async () => new Response('<html>', { status: 413 }))
  await uploadFile({ file: picture() })
  expect(shown('.kit-toast')).toBe('文件太大，请换一个小一点的')
  await uploadFile({})
  expect(server).toHaveBeenCalledTimes(1)
})

test('reports and skips a file that is not a picture in spite of its name', async () => {
  const files = [picture('broken.png'), picture('good.png')]
  vi.mocked(pickImages).mockResolvedValue(files.map((file) => ({ file, url: `blob:${file.name}`, size: 1, type: file.type })))
  const decode = vi.spyOn(HTMLImageElement.prototype, 'decode').mockImplementation(async function (this: HTMLImageElement) {
    if (this.src.includes('broken')) throw new Error('The source image cannot be decoded')
  })
  server.mockImplementation(async () => Response.json({ code: 200, data: { url: '/good' } }))
  const success = vi.fn()
  expect(await chooseAndUploadImages({ count: 2, success })).toEqual(['/good'])
  decode.mockRestore()
  expect(shown('.kit-toast')).toBe('图片无法打开，请换一张')
  expect(server.mock.calls.map(([, init]) => ((init!.body as FormData).get('file') as File).name)).toEqual(['good.png'])
  expect(success).toHaveBeenCalledExactlyOnceWith(expect.anything(), 1)
})

test('uploads several pictures in parallel, behind a mask that stays until the last has arrived', async () => {
  const files = [picture('1.png'), new File(['x'], 'no.pdf', { type: 'application/pdf' }), picture('2.png'), picture('3.png')]
  vi.mocked(pickImages).mockResolvedValue(files.map((file) => ({ file, url: '', size: 1, type: file.type })))
  const arrivals: ((reply: Response) => void)[] = []
  server.mockImplementation(() => new Promise((resolve) => arrivals.push(resolve)))
  const success = vi.fn()
  const upload = chooseAndUploadImages({ count: 4, success })
  await vi.waitFor(() => expect(arrivals).toHaveLength(3))
  expect(shown('.kit-toast')).toBe('请选择图片文件')

  for (const place of [2, 0, 1]) {
    expect(shown('.kit-loading')).toMatch(/^上传中/)
    arrivals[place]!(Response.json({ code: 200, data: { url: `/${place + 1}` } }))
    await vi.waitFor(() => expect(success).toHaveBeenCalledWith(expect.objectContaining({ data: { url: `/${place + 1}` } }), 3))
  }
  expect(await upload).toEqual(['/1', '/2', '/3'])
  expect(shown('.kit-loading')).toBeUndefined()
})
