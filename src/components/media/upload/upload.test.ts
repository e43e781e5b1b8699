import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { saveToken } from '@/core/tokens'
import { pickImages } from '@/kit/device'
import { clearFeedback } from '@/kit/feedback'
import { mount } from '../../../../test/mountComponent'
import Upload from './Upload.vue'
import UploadBackground from './UploadBackground.vue'
import type { UploadEntry } from './uploadItem'

vi.mock('@/kit/device', async (load) => ({ ...(await load<object>()), pickImages: vi.fn() }))

interface Sent {
  name: string
  form: FormData
  headers: Record<string, string>
  answer: (reply: Response | Promise<never>) => void
}
let sent: Sent[]

beforeEach(() => {
  sent = []
  saveToken('secret')
  vi.stubGlobal('XMLHttpRequest', undefined)
  vi.stubGlobal(
    'fetch',
    (_: string, { body, headers, signal }: RequestInit & { body: FormData; headers: Record<string, string>; signal: AbortSignal }) =>
      new Promise((answer, reject) => {
        sent.push({ name: (body.get('file') as File).name, form: body, headers, answer })
        signal.addEventListener('abort', () => reject(signal.reason))
      }),
  )
})
afterEach(() => {
  clearFeedback()
  vi.unstubAllGlobals()
})

const requestOf = (place: number) => vi.waitUntil(() => sent[place], { interval: 1 })
const arrive = async (place: number) => {
  const { name, answer } = await requestOf(place)
  answer(Response.json({ code: 200, data: { url: `/uploads/${name}` } }))
  await settle()
}
const settle = () => new Promise((resolve) => setTimeout(resolve, 5))
const toastText = () => document.querySelector('.kit-toast')?.textContent

function openUpload(props = {}) {
  const lists: string[][] = []
  const uploading = vi.fn()
  const upload = mount(Upload, {
    ...props,
    onUploading: uploading,
    onImgList: (entries: UploadEntry[]) => lists.push(entries.map(({ url }) => url)),
  })
  const add = async (...names: string[]) => {
    vi.mocked(pickImages).mockResolvedValueOnce(
      names.map((name) => ({ file: new File(['x'], name, { type: 'image/png' }), url: `blob:${name}`, size: 1, type: '' })),
    )
    await upload.tap('添加文件')
    await settle()
  }
  const removeTile = async (place: number) => {
    upload.element.querySelectorAll<HTMLElement>('[aria-label=删除图片]')[place]!.click()
    await settle()
  }
  return { ...upload, lists, uploading, add, removeTile, text: () => upload.element.textContent ?? '' }
}

test('uploads picked files one after another, and reports each one that has arrived', async () => {
  const upload = openUpload({ maxCount: 3 })
  await upload.add('1.png', '2.png')
  expect(pickImages).toHaveBeenLastCalledWith({ count: 3, source: ['album', 'camera'] })
  expect(upload.uploading).toHaveBeenCalledTimes(1)
  expect(sent).toHaveLength(1)
  expect(sent[0]!.headers).toEqual({ Token: 'secret' })
  expect(sent[0]!.form.get('folder')).toBe('afterService')
  expect(upload.exposed().checkUploads!()).toBe(false)

  await arrive(0)
  await arrive(1)
  expect(upload.lists).toEqual([['/uploads/1.png'], ['/uploads/1.png', '/uploads/2.png']])
  expect(upload.exposed().checkUploads!()).toBe(true)

  await upload.add('3.png')
  expect(upload.element.querySelector('[aria-label=添加文件]')).toBeNull()
})

test('a failed upload does not stop the others, and can be retried', async () => {
  const upload = openUpload()
  await upload.add('1.png', '2.png', '3.png')
  ;(await requestOf(0)).answer(Response.json({ code: 500, msg: '空间已满' }))
  await settle()
  expect(toastText()).toBe('空间已满')
  ;(await requestOf(1)).answer(Promise.reject(new TypeError('offline')))
  await settle()
  await arrive(2)
  expect(upload.lists).toEqual([['/uploads/3.png']])
  expect(upload.exposed().checkUploads!()).toBe(false)

  await upload.tap('点击重试')
  await settle()
  // Without an address, the reply does not count as a success.
  ;(await requestOf(3)).answer(Response.json({ code: 200, msg: '操作成功', data: {} }))
  await settle()
  expect(toastText()).toBe('上传失败，请重试')
  await upload.tap('点击重试')
  await settle()
  await arrive(4)
  expect(upload.lists.at(-1)).toEqual(['/uploads/1.png', '/uploads/3.png'])
  await upload.removeTile(1)
  expect(upload.exposed().checkUploads!()).toBe(true)
})

test('cancels the upload of a removed file, and gives the next address to the right tile', async () => {
  const upload = openUpload({ fileList: [{ url: '/old.png' }] })
  await upload.add('1.png', '2.png')
  await upload.removeTile(1)
  expect(toastText()).toBeUndefined()
  await upload.removeTile(0)
  await arrive(1)
  expect(upload.lists).toEqual([['/old.png'], [], ['/uploads/2.png']])
})

test('files still uploading stay when the form passes the list back, and go when it passes another one', async () => {
  const upload = openUpload()
  await upload.add('1.png', '2.png')
  await arrive(0)
  await upload.set({ fileList: [{ url: '/uploads/1.png' }] })
  await arrive(1)
  await upload.set({ fileList: [{ url: '/uploads/1.png' }] })
  expect(upload.lists.at(-1)).toEqual(['/uploads/1.png', '/uploads/2.png'])
  expect(upload.element.querySelectorAll('.tile')).toHaveLength(2)
  await upload.set({ fileList: [] })
  expect(upload.element.querySelectorAll('.tile')).toHaveLength(0)
})

test('opens the picture that was tapped', async () => {
  const { add } = openUpload({ maxCount: 3 })
  await add('a.png', 'b.png', 'c.png')
  for (const place of [0, 1, 2]) await arrive(place)
  for (const place of [0, 1, 2]) {
    document.querySelectorAll<HTMLElement>('[aria-label=查看图片]')[place]!.click()
    await settle()
    expect(document.querySelector('.count')?.textContent).toBe(`${place + 1} / 3`)
    document.querySelector<HTMLElement>('.viewer')!.click()
    await settle()
  }
})

test('replaces the large picture once the new one has been uploaded', async () => {
  const urls: string[] = []
  const popup = mount(UploadBackground, { heardFlag: true, onUrlEmit: (url: string) => urls.push(url) })
  popup.exposed().uploadShow!('/old.png')
  await nextTick()
  vi.mocked(pickImages).mockResolvedValue([{ file: new File(['x'], 'new.png', { type: 'image/png' }), url: '', size: 1, type: '' }])
  const picture = () => popup.find('[alt=头像]').getAttribute('src')

  await popup.tap('上传新头像')
  expect(document.body.textContent).toContain('权限使用说明:用于用户更改展示头像和背景图片')
  await settle()
  ;(await requestOf(0)).answer(Response.json({ code: 500, msg: '空间已满' }))
  await settle()
  expect([picture(), toastText(), urls]).toEqual(['/old.png', '空间已满', []])

  await popup.tap('上传新头像')
  await settle()
  await arrive(1)
  expect([picture(), urls]).toEqual(['/uploads/new.png', ['/uploads/new.png']])
  expect(document.body.textContent).not.toContain('权限使用说明:')
})
