import { afterEach, expect, test, vi } from 'vitest'
import { clearFeedback } from '../feedback'
import {
  getLocation,
  keepScreenOn,
  makePhoneCall,
  onNetworkChange,
  openDocument,
  openLink,
  openCameraStream,
  permissionState,
  pickImages,
  requestPermission,
  saveImageToAlbum,
  scanCode,
  videoPoster,
  writeClipboard,
} from './index'

const input = () => document.querySelector<HTMLInputElement>('input[type=file]')!
const button = (text: string) => [...document.querySelectorAll('button')].find((element) => element.textContent?.trim() === text)

function answerPicker(files: File[]) {
  Object.defineProperty(input(), 'files', { value: files })
  input().dispatchEvent(new Event('change'))
}

afterEach(() => {
  clearFeedback()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test('a cancelled pick returns no pictures and removes its input', async () => {
  const pick = pickImages({ source: ['camera'] })
  await vi.waitUntil(input)
  expect(input().getAttribute('capture')).toBe('environment')
  input().dispatchEvent(new Event('cancel'))
  expect(await pick).toEqual([])
  expect(input()).toBeNull()
})

const android = 'Mozilla/5.0 (Linux; Android 10; K) Chrome/130.0.0.0 Mobile Safari/537.36'

test('opens the camera as soon as an Android has closed the previous one', async () => {
  vi.useFakeTimers()
  const opensAt = performance.now() + 2000
  const getUserMedia = async () => {
    if (performance.now() < opensAt) throw new DOMException('Could not start video source', 'NotReadableError')
    return 'stream'
  }
  vi.stubGlobal('navigator', { userAgent: android, mediaDevices: { getUserMedia } })
  const opening = openCameraStream({ video: true })
  await vi.advanceTimersByTimeAsync(3000)
  expect(await opening).toBe('stream')
  vi.useRealTimers()
})

test('a touch while the phone is still preparing the file does not end the pick', async () => {
  vi.useFakeTimers()
  const pick = pickImages()
  await vi.waitUntil(input)
  await vi.advanceTimersByTimeAsync(1500)
  window.dispatchEvent(new Event('pointerdown'))
  await vi.advanceTimersByTimeAsync(30_000)
  const photo = new File(['a'], 'a.png', { type: 'image/png' })
  answerPicker([photo])
  expect((await pick).map(({ file }) => file)).toEqual([photo])
  vi.useRealTimers()
})

test('on phones that do not report a cancelled pick, the next touch ends it, but a late file still counts', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('CSS', { supports: () => false })
  for (const files of [[], [new File(['a'], 'a.png', { type: 'image/png' })]]) {
    const pick = pickImages()
    await vi.waitUntil(input)
    // Ignored, as it may belong to a double tap.
    window.dispatchEvent(new Event('pointerdown'))
    await vi.advanceTimersByTimeAsync(1500)
    window.dispatchEvent(new Event('pointerdown'))
    await vi.advanceTimersByTimeAsync(900)
    expect(input()).not.toBeNull()
    if (files.length) answerPicker(files)
    await vi.advanceTimersByTimeAsync(200)
    expect((await pick).map(({ file }) => file)).toEqual(files)
    expect(input()).toBeNull()
  }
  vi.useRealTimers()
})

test('returns no more pictures than asked for, in the order picked', async () => {
  const pick = pickImages({ count: 2 })
  await vi.waitUntil(input)
  answerPicker(['a', 'b', 'c'].map((name) => new File([name], `${name}.png`, { type: 'image/png' })))
  expect((await pick).map(({ file }) => file.name)).toEqual(['a.png', 'b.png'])
  expect(document.body.textContent).toContain('最多选择2张图片')
})

test('covers the app while big photos are compressed', async () => {
  let read = () => {}
  vi.stubGlobal('createImageBitmap', () => new Promise((_, fail) => (read = () => fail(new Error('unreadable')))))
  const pick = pickImages()
  await vi.waitUntil(input)
  const photo = new File([new Uint8Array(2_000_000)], 'photo.jpg', { type: 'image/jpeg' })
  answerPicker([photo])
  await vi.waitFor(() => expect(document.querySelector('.kit-loading')).not.toBeNull())
  read()
  expect((await pick)[0]!.file).toBe(photo)
  expect(document.querySelector('.kit-loading')).toBeNull()
})

test('compresses a big photo, and keeps the text of a long screenshot readable', async () => {
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ drawImage() {} } as never)
  const widths: number[] = []
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation(function (this: HTMLCanvasElement, take) {
    widths.push(this.width)
    take(new Blob(['small']))
  })
  const sizes = { 'photo.jpg': [4000, 3000], 'screenshot.jpg': [1080, 12_000] }
  vi.stubGlobal('createImageBitmap', async ({ name }: File) => {
    const [width, height] = sizes[name as keyof typeof sizes]
    return { width, height, close() {} }
  })
  const pick = pickImages({ count: 2 })
  await vi.waitUntil(input)
  answerPicker(Object.keys(sizes).map((name) => new File([new Uint8Array(2_000_000)], name, { type: 'image/jpeg' })))
  expect((await pick).map(({ size }) => size)).toEqual([5, 5])
  const [photo, screenshot] = widths
  expect(photo).toBeLessThan(3000)
  expect(screenshot).toBeGreaterThan(600)
})

test('preloads only the metadata of a video on an iPhone, so that seeking loads a frame', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ drawImage() {} } as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue('frame')
  const fire = (film: HTMLMediaElement, event: string) => queueMicrotask(() => film.dispatchEvent(new Event(event)))
  vi.spyOn(HTMLMediaElement.prototype, 'src', 'set').mockImplementation(function (this: HTMLMediaElement) {
    fire(this, 'loadedmetadata')
  })
  vi.spyOn(HTMLMediaElement.prototype, 'currentTime', 'set').mockImplementation(function (this: HTMLMediaElement) {
    if (this.preload === 'metadata') fire(this, 'seeked')
  })
  expect(await videoPoster('/a.mp4')).toBe('frame')
})

test('copies through a selected text field when the clipboard refuses, and then asks for another tap', async () => {
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('refused'))
  const selected: string[] = []
  document.execCommand = () => {
    selected.push(document.querySelector('textarea')!.value)
    return selected.length > 1
  }
  const copy = writeClipboard('订单 2024')
  await vi.waitUntil(() => button('继续'))
  button('继续')!.click()
  expect(await copy).toBe(true)
  expect(selected).toEqual(['订单 2024', '订单 2024'])
  expect(document.querySelector('textarea')).toBeNull()
})

test('reports a refused location permission', async () => {
  vi.stubGlobal('isSecureContext', true)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({
    getCurrentPosition: (_: unknown, fail: (error: { code: number }) => void) => fail({ code: 1 }),
  } as unknown as Geolocation)
  await expect(getLocation()).rejects.toMatchObject({ reason: 'denied', message: '没有定位权限' })
})

const inWechat = 'Mozilla/5.0 (Linux; Android 14; K; wv) Version/4.0 Chrome/130.0.6723.103 Mobile Safari/537.36 MicroMessenger/8.0.55'

test.each([
  [inWechat, false, 'blocked', 'denied'],
  ['Mozilla/5.0 (Linux; Android 14; K) Chrome/130.0.0.0 Mobile Safari/537.36', true, 'blocked', 'blocked'],
  [inWechat, true, 'granted', 'granted'],
])(
  'a "denied" permission is final in a browser, but still asked for in a WebView: %s, allowed: %s',
  async (userAgent, isAllowed, answer, state) => {
    vi.stubGlobal('isSecureContext', true)
    const geolocation = {
      getCurrentPosition: (take: () => void, refuse: (reason: object) => void) =>
        isAllowed ? take() : refuse({ code: 1, PERMISSION_DENIED: 1 }),
    }
    vi.stubGlobal('navigator', { userAgent, geolocation, permissions: { query: async () => ({ state: 'denied' }) } })
    expect(await requestPermission('location')).toBe(answer)
    expect(await permissionState('location')).toBe(state)
  },
)

test('in WeChat, shows a picture to save by a long press, and says where documents can be downloaded', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(inWechat)
  await openDocument(new Blob(), 'contract.pdf')
  expect(document.body.textContent).toContain('在浏览器中打开后下载')
  const saving = saveImageToAlbum('data:image/png;base64,AA==')
  await vi.waitUntil(() => button('关闭'))
  expect(document.querySelector<HTMLImageElement>('[role=dialog] img')!.src).toBe('data:image/png;base64,AA==')
  button('关闭')!.click()
  expect(await saving).toBe(false)
})

test('WeChat on a computer saves files', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(
    'Mozilla/5.0 (Windows NT 10.0) Chrome/132.0.0.0 Safari/537.36 MicroMessenger/7.0.20',
  )
  const saved: string[] = []
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download)
  })
  await openDocument(new Blob(), 'contract.pdf')
  expect(saved).toEqual(['contract.pdf'])
})

test('a code can be typed where no camera can read it', async () => {
  const scan = scanCode()
  await vi.waitUntil(() => button('输入内容'))
  button('输入内容')!.click()
  await vi.waitUntil(() => document.querySelector('textarea'))
  const field = document.querySelector('textarea')!
  field.value = '{"sort":"product","id":5}'
  field.dispatchEvent(new Event('input'))
  await vi.waitUntil(() => !(button('确定') as HTMLButtonElement).disabled)
  button('确定')!.click()
  expect(await scan).toBe('{"sort":"product","id":5}')
})

test('says so when the scanner fails to load', async () => {
  vi.resetModules()
  vi.doMock('./scan/ScanView.vue', () => Promise.reject(new Error('Network Error')))
  const { scanCode: scan } = await import('./scan')
  expect(await scan()).toBe('')
  expect(document.body.textContent).toContain('扫码加载失败，请重试')
  vi.doUnmock('./scan/ScanView.vue')
})

test('a computer shows the phone number instead of dialling it', async () => {
  const call = makePhoneCall('0571-8888 6666')
  await vi.waitUntil(() => document.body.textContent?.includes('057188886666'))
  button('取消')!.click()
  await call
})

test('dials on a Huawei phone, which is neither an iPhone nor an Android', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (Phone; OpenHarmony 5.0) Chrome/114.0.0.0 ArkWeb/4.1.6.1 Mobile')
  const dialled: string[] = []
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    dialled.push(this.href)
  })
  await makePhoneCall('0571-8888 6666')
  expect(dialled).toEqual(['tel:057188886666'])
})

test.each(['javascript:alert(1)', ' JavaScript:alert(1)', 'data:text/html,hi', 'no address'])(
  'does not open an unsafe or invalid link: %s',
  (address) => expect(openLink(address)).toBe(false),
)

test('keeps the screen on until nothing needs it any more', async () => {
  const locks = new Set<object>()
  const request = async () => {
    const lock = { release: async () => locks.delete(lock) }
    locks.add(lock)
    return lock
  }
  vi.stubGlobal('navigator', { wakeLock: { request } })
  const uploads = [1, 2, 3]
  await Promise.all(uploads.map((upload) => keepScreenOn(true, upload)))
  for (const upload of uploads) {
    expect(locks.size).toBe(1)
    await keepScreenOn(false, upload)
  }
  expect(locks.size).toBe(0)
})

test('reports network changes until stopped', () => {
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true)
  const handler = vi.fn()
  const stop = onNetworkChange(handler)
  window.dispatchEvent(new Event('online'))
  expect(handler).not.toHaveBeenCalled()
  online.mockReturnValue(false)
  window.dispatchEvent(new Event('offline'))
  expect(handler).toHaveBeenCalledExactlyOnceWith({ isConnected: false, networkType: 'none' })
  stop()
  online.mockReturnValue(true)
  window.dispatchEvent(new Event('online'))
  expect(handler).toHaveBeenCalledTimes(1)
})
