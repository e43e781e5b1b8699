import { expect, test, vi } from 'vitest'
import { nav } from '@/kit/nav'
import { storage } from '@/kit/storage'
import { videos } from '~platform/domains/live/records/videos'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { makePicture, setDevicePosition } from '~test/device'
import { openPage } from '~test/page'

const FORM = '/pagesA/live/publish/releaseStatus'
const classes = {
  code: 200,
  rows: [
    { id: 1, className: '美食' },
    { id: 2, className: '旅行' },
  ],
}
const draft = {
  id: 9, title: '雪山', description: '', videoUrl: '/uploads/a.mp4', posterUrl: '/uploads/a.png', videoClassId: 2, watchPermi: 2,
  isTiming: 1, timing: '2030-01-02 08:30:00', lat: null,
} // prettier-ignore
const withDraft = {
  before: ({ reply }: Parameters<NonNullable<NonNullable<Parameters<typeof openPage>[1]>['before']>>[0]) =>
    reply('/live/video/isDraft', { code: 200, data: draft }),
}

test('a draft fills the form but keeps the chosen goods, and late classes do not change it', async () => {
  setDevicePosition()
  let arrive = () => {}
  const screen = await openPage(FORM, {
    before(network) {
      withDraft.before(network)
      arrive = network.hold('/live/video/getClass', classes)
      storage.set('shortVideoProd', { id: 77, prodName: '登山杖' })
    },
  })
  await screen.see('是否载入草稿内容?')
  await screen.tap('确定')
  arrive()
  await screen.see('旅行')
  expect(screen.text()).toContain('关注可见')
  expect(screen.text()).toContain('登山杖')

  screen.reply('POST /live/video', { code: 500, msg: '服务器繁忙' }, { once: true })
  await screen.tap('发布')
  expect(screen.route().path).toBe(FORM)
  expect(screen.sent.last('POST /live/video')?.body.lat).toBe('')
  await screen.tap('所在位置')
  await screen.tap('使用此地址')
  screen.reply('POST /live/video', { code: 200, data: { id: 5, videoUrl: '/uploads/a.mp4' } })
  await screen.tap('发布')
  const { id, lat, ...kept } = draft
  const { lat: latitude, lng, ...sent } = screen.sent.last('POST /live/video')!.body
  expect(sent).toMatchObject({ ...kept, prodId: 77, address: expect.stringMatching(/./) })
  expect([latitude, lng].map(Number)).toEqual([expect.closeTo(30.2741, 1), expect.closeTo(120.1551, 1)])
  expect(screen.toasts()).toContain('发布成功,请耐心等待审核')
  expect([screen.route().path, storage.get('shortVideoProd')]).toEqual(['/pages/live/index', undefined])
  expect(screen.sent.to('/live/video/file/upload/*')).toEqual([])
})

test('ignores the address of a local video whose file is gone', async () => {
  const screen = await openPage(`${FORM}?videoUrl=blob:http://localhost/1`, withDraft)
  await screen.see('是否载入草稿内容?')
  await screen.tap('取消')
  await screen.see('添加视频')
  await screen.tap('发布')
  expect(screen.toasts()).toContain('请上传视频封面')
  expect(screen.sent.to('POST /live/video')).toEqual([])
})

test('does not offer the draft when the form opens with a video', async () => {
  const screen = await openPage(`${FORM}?videoUrl=/uploads/new.mp4`, withDraft)
  expect(screen.text()).toContain('选封面')
  expect(screen.text()).not.toContain('是否载入草稿内容?')
})

test('closing the time picker without a choice switches the timer off', async () => {
  const screen = await openPage(FORM)
  const timer = () => screen.query<HTMLInputElement>('[role=switch]')!
  await screen.tap(timer())
  expect(timer().checked).toBe(true)
  await screen.back()
  expect(timer().checked).toBe(false)
  expect(screen.toasts()).toContain('请选择定时发送时间')
})

test('removing the video also removes its cover, and removed goods do not come back', async () => {
  const screen = await openPage(FORM, {
    before(network) {
      withDraft.before(network)
      storage.set('shortVideoProd', { id: 77, prodName: '登山杖' })
    },
  })
  await screen.tap('确定')
  await screen.tap('移除商品')
  expect([screen.text().includes('登山杖'), storage.get('shortVideoProd')]).toEqual([false, undefined])
  await screen.tap('@ 用户')
  await screen.tap('林夏')
  expect(screen.query<HTMLTextAreaElement>('textarea')!.value).toBe('@林夏 ')
  await screen.tap('移除视频')
  await screen.tap('发布')
  expect(screen.toasts()).toEqual(['请上传视频封面'])
})

test('publishes a video once after a lost reply, with its file and the latest text', async () => {
  const screen = await openPage('/pagesA/live/publish/publish')
  const ownVideos = () => screen.platform.db(videos).list({ userId: demoUser.buyer })
  const before = structuredClone(ownVideos())
  const fillForm = async (title: string) => {
    nav.push(FORM, { videoUrl: 'blob:http://localhost/1' }, { payload: new File([title], 'film.mp4', { type: 'video/mp4' }) })
    await screen.settle()
    await screen.tap('选封面')
    await screen.pick(makePicture('cover'))
    await screen.type('标题', title)
    screen.loseReply('POST /live/video')
    await screen.tap('发布')
    expect(screen.route().path).toBe(FORM)
  }
  await fillForm('雪山')
  await screen.tap('发布')
  await fillForm('湖边')
  await screen.type('标题', '湖边的早晨')
  // The reply to the change is lost as well.
  screen.loseReply('PUT /live/video')
  await screen.tap('发布')
  await screen.tap('发布')
  expect(screen.toasts().at(-1)).toBe('发布成功,请耐心等待审核')
  // Giving up the form and writing the same again publishes another video.
  await fillForm('森林')
  await screen.back()
  await screen.tap('离开')
  await fillForm('森林')
  await screen.tap('发布')
  const videoUrl = expect.stringMatching(/^\/uploads\/.+mp4$/)
  expect(ownVideos()).toEqual([
    ...before,
    ...[['雪山', 0], ['湖边的早晨', 0], ['森林', 3], ['森林', 0]].map(([title, status]) => expect.objectContaining({ title, status, videoUrl })),
  ]) // prettier-ignore
  expect(screen.sent.to('/live/video/file/upload/*').map(({ body }) => body.url)).toHaveLength(3)
})

test('a refused video stays unchanged when the reply to the next attempt is lost', async () => {
  const platform = createPlatform()
  const { id, ...like } = platform.db(videos).list({ userId: demoUser.buyer })[0]!
  const timing = '2099-01-02 08:30:00'
  const refused = platform.db(videos).add({ ...like, title: '雪山', posterUrl: '/uploads/a.png', status: 2, isTiming: 1, timing })
  const before = { ...refused }
  const screen = await openPage(FORM, { platform })
  await screen.tap('确定')
  await screen.type('标题', '雪山的早晨')
  screen.fail('POST /live/video', { once: true })
  await screen.tap('发布')
  screen.loseReply('POST /live/video')
  await screen.tap('发布')
  await screen.tap('发布')
  expect(platform.db(videos).list({ posterUrl: '/uploads/a.png' })).toEqual([
    before,
    expect.objectContaining({ title: '雪山的早晨', status: 0 }),
  ])
})

test('a refused file can be uploaded again, and a lost reply does not count as a failure', async () => {
  const screen = await openPage('/pagesA/live/publish/publish')
  nav.push(FORM, { videoUrl: 'blob:http://localhost/1' }, { payload: new File(['film'], 'film.mp4', { type: 'video/mp4' }) })
  await screen.settle()
  await screen.tap('选封面')
  await screen.pick(makePicture('cover'))
  await screen.type('标题', '雪山')
  const FILE = '/live/video/file/upload/*'
  screen.reply(FILE, { code: 500, msg: '空间已满' }, { once: true })
  await screen.tap('发布')
  await screen.see(/视频没有上传成功\s*空间已满/)
  expect(screen.route().path).toBe('/pages/live/index')
  screen.loseReply(FILE)
  await screen.tap('重新上传')
  await screen.gone('视频没有上传成功')
  await vi.waitFor(() => expect(screen.toasts().at(-1)).toBe('视频已上传，请耐心等待审核'))
  const ownVideos = screen.platform.db(videos).list({ userId: demoUser.buyer, title: '雪山' })
  expect(ownVideos).toMatchObject([{ status: 0, videoUrl: expect.stringMatching(/^\/uploads\/.+mp4$/) }])
  expect(screen.sent.to(FILE)).toHaveLength(2)
})
