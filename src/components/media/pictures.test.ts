import { afterEach, expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import RemotePicture from '@/components/page/RemotePicture.vue'
import { bus } from '@/kit/bus'
import { openLink, videoPoster } from '@/kit/device'
import { clearFeedback } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { logoImage } from '@/core/pictures'
import ImagePreview from '@/components/media/ImagePreview.vue'
import PictureViewer from '@/components/media/PictureViewer.vue'
import { previewPictures } from '@/components/media/previewPictures'
import ServerHtml from '@/components/media/ServerHtml.vue'
import { mount, touch } from '../../../test/mountComponent'
import VideoPosterCanvas from '@/components/media/VideoPosterCanvas.vue'

vi.mock('@/kit/device')
vi.mock('@/core/serverHtml', () => ({ sanitiseHtml: (html: string) => html.replace('<script></script>', '') }))
afterEach(clearFeedback)

async function openPreview(src = '/a.png') {
  const page = mount(ImagePreview)
  Object.assign(page.exposed(), { src, title: '商品主图' })
  page.exposed().open!()
  await nextTick()
  const drag = async (dx: number, dy: number) => {
    touch(page.find('figure'), 'touchstart', [50, 50])
    touch(page.find('figure'), 'touchmove', [50 + dx, 50 + dy])
    touch(page.find('figure'), 'touchend')
    await nextTick()
  }
  const pinch = async (...distances: number[]) => {
    distances.forEach((distance, step) => touch(page.find('figure'), step ? 'touchmove' : 'touchstart', [0, 0], [0, distance]))
    await nextTick()
  }
  return { ...page, drag, pinch, place: () => page.find('figure img').style.transform }
}

test('a picture in `ImagePreview` can be dragged and zoomed freely', async () => {
  const preview = await openPreview()
  await preview.drag(100, 0)
  await preview.drag(100, -20)
  expect(preview.place()).toBe('translate(200px, -20px) scale(1)')
  await preview.pinch(100, 150, 200)
  expect(preview.place()).toBe('translate(200px, -20px) scale(2)')

  // One finger is lifted, and the other one moves on.
  touch(preview.find('figure'), 'touchmove', [300, 300])
  await nextTick()
  expect(preview.place()).toBe('translate(200px, -20px) scale(2)')

  await preview.pinch(1000, 1)
  expect(preview.place()).toBe('translate(200px, -20px) scale(0.1)')
})

test('closing the preview resets the picture, its position and its zoom', async () => {
  const preview = await openPreview()
  await preview.drag(100, 0)
  expect(preview.pressBack()).toBe(true)
  await nextTick()
  expect(preview.element.textContent).toBe('')
  preview.exposed().src = '/b.png' as never
  preview.exposed().open!()
  await nextTick()
  expect(preview.place()).toBe('translate(0px, 0px) scale(1)')
  expect(preview.find('figure img').getAttribute('src')).toBe('/b.png')
  expect(preview.element.textContent).not.toContain('商品主图')
})

test('several pictures can be swiped, and dragging a zoomed one beyond its edge turns to the next', async () => {
  const scrollTo = vi.fn()
  const onChange = vi.fn()
  const viewer = mount(PictureViewer, { pictures: ['/a.png', '/b.png', '/c.png'], index: 1, onChange })
  const track = viewer.find('.track')
  Object.defineProperty(track, 'clientWidth', { value: 300 })
  track.scrollTo = scrollTo
  expect(viewer.element.textContent).toContain('2 / 3')

  const second = viewer.element.querySelectorAll('figure')[1]!
  const swipe = () => touch(second, 'touchmove', [0, 5])
  touch(second, 'touchstart', [200, 0])
  expect(swipe().defaultPrevented).toBe(false)
  touch(second, 'touchstart', [0, 0], [0, 100])
  touch(second, 'touchmove', [0, 0], [0, 200])
  touch(second, 'touchstart', [200, 0])
  expect(swipe().defaultPrevented).toBe(true)
  second.dispatchEvent(Object.assign(new Event('touchend'), { touches: [] }))
  expect(scrollTo).toHaveBeenCalledWith({ left: 600, behavior: 'smooth' })

  track.scrollLeft = 600
  track.dispatchEvent(new Event('scroll'))
  await nextTick()
  expect(viewer.element.textContent).toContain('3 / 3')
  expect(onChange.mock.calls).toEqual([[2]])
  expect(second.querySelector('img')!.style.transform).toBe('translate(0px, 0px) scale(1)')
})

test('pictures opened with `previewPictures` stay in place and close with a tap', async () => {
  previewPictures([])
  expect(document.querySelector('.viewer')).toBeNull()
  previewPictures(['/a.png'])
  const picture = document.querySelector<HTMLElement>('.viewer img')!
  touch(picture, 'touchstart', [0, 0])
  touch(picture, 'touchmove', [90, 90])
  await nextTick()
  expect(picture.style.transform).toBe('translate(0px, 0px) scale(1)')
  picture.click()
  expect(document.querySelector('.viewer')).toBeNull()
})

test.each([
  [4, 1],
  [30, 0],
])('a long press offers to save a picture, unless the finger moves too far: %i pixels', async (strayed, sheets) => {
  vi.useFakeTimers()
  const track = mount(PictureViewer, { pictures: ['/a.png'] }).find('.track')
  touch(track, 'touchstart', [100, 100])
  touch(track, 'touchmove', [100 + strayed, 100])
  await vi.advanceTimersByTimeAsync(600)
  vi.useRealTimers()
  expect(document.body.textContent!.split('保存图片')).toHaveLength(sheets + 1)
})

test('does not offer to save a picture that was closed during the long press', async () => {
  vi.useFakeTimers()
  const page = mount(({ isOpen }: { isOpen: boolean }) => isOpen && h(PictureViewer, { pictures: ['/a.png'] }), { isOpen: true })
  touch(page.find('.track'), 'touchstart', [100, 100])
  await page.set({ isOpen: false })
  await vi.advanceTimersByTimeAsync(600)
  vi.useRealTimers()
  expect(document.body.textContent).not.toContain('保存图片')
})

test('a long screenshot can be enlarged until it is readable, and stays in view', async () => {
  const viewer = mount(PictureViewer, { pictures: ['/a.png', '/b.png'] })
  const picture = viewer.find('figure img')
  const turn = (viewer.find('.track').scrollTo = vi.fn())
  Object.defineProperty(viewer.find('figure'), 'clientWidth', { value: 390 })
  Object.defineProperty(picture, 'offsetWidth', { value: 39 })
  touch(picture, 'touchstart', [100, 0], [100, 10])
  touch(picture, 'touchmove', [100, 0], [100, 400])
  touch(picture, 'touchend')
  await nextTick()
  expect(picture.style.transform).toContain('scale(20)')
  expect(turn).not.toHaveBeenCalled()
})

test('zooms a picture around the fingers, and reports one that fails to load', async () => {
  const viewer = mount(PictureViewer, { pictures: ['/a.png'] })
  const picture = viewer.find('figure img')
  touch(picture, 'touchstart', [100, 0], [200, 0])
  touch(picture, 'touchmove', [50, 0], [250, 0])
  await nextTick()
  expect(picture.style.transform).toBe('translate(-150px, 0px) scale(2)')
  picture.dispatchEvent(new Event('error'))
  await nextTick()
  expect(viewer.element.textContent).toContain('图片加载失败')
})

test('shows the logo for a missing or broken picture, and tries again with a new address', async () => {
  const onBroken = vi.fn()
  const picture = mount(RemotePicture, { src: '', onBroken })
  const shown = () => picture.find('img').getAttribute('src')
  expect(shown()).toBe(logoImage)
  await picture.set({ src: '/gone.png' })
  picture.find('img').dispatchEvent(new Event('error'))
  await nextTick()
  expect(shown()).toBe(logoImage)
  picture.find('img').dispatchEvent(new Event('error'))
  expect(onBroken).toHaveBeenCalledOnce()
  await picture.set({ src: '/there.png' })
  expect(shown()).toBe('/there.png')
})

test('opens pictures of rich text in the viewer, and links in the app or outside', async () => {
  const push = vi.spyOn(nav, 'push').mockReturnValue(true)
  history.replaceState(null, '', '/pages/commodity/index?ids=1')
  const html = `<img src="/a.png"><a href="/pages/commodity/index?ids=5">own</a><a href="https://example.com/x"><img src="/b.png"></a>
<img src="/c.png"><script></script><a id="file" href="/uploads/size.pdf">size</a>`
  const text = mount(ServerHtml, { html })
  // happy-dom follows a link before the tap has reached the component.
  text.find('.server-html').addEventListener('click', (event) => event.preventDefault(), { capture: true })
  expect(text.element.querySelector('script')).toBeNull()

  await text.tap('[src="/c.png"]')
  const viewer = document.querySelector('.viewer')!
  expect([...viewer.querySelectorAll('figure img')].map((img) => new URL((img as HTMLImageElement).src).pathname)).toEqual([
    '/a.png',
    '/c.png',
  ])
  expect(viewer.textContent).toContain('2 / 2')

  await text.tap('a')
  expect(push.mock.calls).toEqual([['/pages/commodity/index?ids=5']])
  await text.tap('[src="/b.png"]')
  await text.tap('#file')
  expect(vi.mocked(openLink).mock.calls).toEqual([['https://example.com/x'], [`${location.origin}/uploads/size.pdf`]])
  push.mockRestore()
})

test('makes one poster for each video address, and uses the logo for an unreadable video', async () => {
  const posters: unknown[] = []
  let arrive = () => {}
  const note = (poster: unknown) => posters.push(poster)
  bus.on('res', note)
  vi.mocked(videoPoster).mockImplementation(async (url) => {
    if (url === '/broken.mp4') throw new Error('unreadable')
    if (url === '/slow.mp4') await new Promise<void>((resolve) => (arrive = resolve))
    return `poster of ${url}`
  })
  const canvas = mount(VideoPosterCanvas, { tempFilePath: '' })
  for (const tempFilePath of ['/a.mp4', '/a.mp4', '/broken.mp4', '/slow.mp4', '/c.mp4']) {
    await canvas.set({ tempFilePath })
    await new Promise((resolve) => setTimeout(resolve))
  }
  // The poster of the slow video arrives after another video has replaced it.
  arrive()
  await new Promise((resolve) => setTimeout(resolve))
  expect(posters).toEqual(['poster of /a.mp4', logoImage, 'poster of /c.mp4'].map((frame) => ({ frame })))
  bus.off('res', note)
})
