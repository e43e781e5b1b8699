import { expect, test, vi } from 'vitest'
import { pickVideo } from '@/kit/device'
import { nav } from '@/kit/nav'
import { videos, type VideoRecord } from '~platform/domains/live/records/videos'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { openPage } from '~test/page'

vi.mock('@/kit/device', async (load) => ({ ...(await load<object>()), pickVideo: vi.fn() }))

const FILE = '/live/video/file/upload/*'
const film = new File(['film'], 'film.mp4', { type: 'video/mp4' })

/** Two of the buyer's videos without their files, as if the app had been closed during the upload. */
function createInterruptedUploads() {
  const platform = createPlatform()
  const { id, ...like } = platform.db(videos).list({ userId: demoUser.buyer })[0]!
  const add = (title: string, change: Partial<VideoRecord> = {}) =>
    platform
      .db(videos)
      .add({ ...like, title, videoUrl: `/uploads/${title}.mp4`, status: 3, releasedAt: platform.schedule.now(), ...change })
  return { platform, snow: add('雪山'), lake: add('湖边') }
}

test('an author can choose the file of a video again if it was not uploaded', async () => {
  const { platform, snow, lake } = createInterruptedUploads()
  const before = { ...snow }
  const screen = await openPage('/pagesA/mine/myInformation', { platform })
  const uploading = () => screen.text().split('上传中...').length - 1
  expect(uploading()).toBe(2)
  const pick = (file: File) =>
    vi.mocked(pickVideo).mockResolvedValueOnce({ file, url: 'blob:film', size: 4, type: file.type, duration: 3, width: 720, height: 1280 })
  screen.fail('/live/video/list/user', { once: true })
  await screen.tap('雪山')
  expect(screen.text()).not.toContain('视频还没有上传完')
  await screen.tap('雪山')
  await screen.see('视频还没有上传完')
  pick(new File([], 'empty.mp4', { type: 'video/mp4' }))
  await screen.tap('选择视频')
  expect([screen.toasts().at(-1), screen.sent.to(FILE)]).toEqual(['视频是空的，请重新选择', []])
  await screen.tap('雪山')
  pick(film)
  const release = screen.hold(FILE)
  await screen.tap('选择视频')
  await screen.tap('雪山')
  expect([screen.toasts().at(-1), screen.text()]).toEqual(['视频正在上传，请耐心等待', expect.not.stringContaining('视频还没有上传完')])
  await release()
  expect([screen.toasts().at(-1), uploading()]).toEqual(['视频已上传，请耐心等待审核', 1])
  expect(snow).toEqual({ ...before, status: 0, videoUrl: expect.stringMatching(/^\/uploads\/[\w-]+\.mp4$/) })
  expect(lake).toMatchObject({ status: 3, videoUrl: '/uploads/湖边.mp4' })
  expect(screen.sent.to(FILE)).toHaveLength(1)

  // Another device has uploaded the other file in the meantime.
  lake.status = 0
  await screen.tap('湖边')
  expect(screen.route()).toMatchObject({ path: '/pagesA/live/shortVideoDetailPage/index', query: { shortVideoId: String(lake.id) } })
})

test('a video without its file can be deleted, after a confirmation', async () => {
  const { platform, snow, lake } = createInterruptedUploads()
  const screen = await openPage('/pagesA/mine/myInformation', { platform })
  const waiting = () => platform.db(videos).list({ userId: demoUser.buyer, status: 3 })
  for (const answer of ['取消', '确定']) {
    expect(waiting()).toEqual([snow, lake])
    await screen.tap('雪山')
    await screen.tap('删除')
    await screen.tap(answer)
  }
  expect([waiting(), screen.text().split('上传中...')]).toEqual([[lake], expect.objectContaining({ length: 2 })])
})

test('a video that is deleted while its file is being uploaded does not count as a failed upload', async () => {
  const { platform, lake } = createInterruptedUploads()
  const screen = await openPage('/pages/live/index', { platform })
  await screen.tap('关于我')
  vi.mocked(pickVideo).mockResolvedValueOnce({
    file: film,
    url: 'blob:film',
    size: 4,
    type: film.type,
    duration: 3,
    width: 720,
    height: 1280,
  })
  await screen.tap('湖边')
  const arrive = screen.hold(FILE)
  await screen.tap('选择视频')
  screen.query('[aria-label="湖边"]')!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }))
  await screen.settle()
  await screen.tap('删除')
  await arrive()
  expect([platform.db(videos).get(lake.id), screen.text()]).toEqual([undefined, expect.not.stringContaining('视频没有上传成功')])
})

test.each(['before', 'after'])('recognises a complete upload whose reply was lost, %s sending the file again', async (when) => {
  const screen = await openPage('/pagesA/live/publish/publish')
  nav.push('/pagesA/live/publish/releaseStatus', { videoUrl: 'blob:http://localhost/1' }, { payload: film })
  await screen.settle()
  await screen.tap('选封面')
  await screen.pick(new File(['cover'], 'cover.png', { type: 'image/png' }))
  await screen.type('标题', '雪山')
  screen.loseReply(FILE)
  // The check for the file fails, too.
  screen.fail('/live/video/list/user', { once: true })
  await screen.tap('发布')
  await screen.see('视频没有上传成功')
  if (when === 'after') screen.fail('/live/video/list/user', { once: true })
  await screen.tap('重新上传')
  await screen.gone('视频没有上传成功')
  expect(screen.toasts()).toContain('视频已上传，请耐心等待审核')
  expect(screen.platform.db(videos).list({ userId: demoUser.buyer, title: '雪山' })).toMatchObject([{ status: 0 }])
  expect(screen.sent.to(FILE)).toHaveLength(when === 'before' ? 1 : 2)
})
