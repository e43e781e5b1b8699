import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import { moments } from '~platform/domains/people/moments/records'
import { makePicture, setDevicePosition } from '~test/device'
import { openPage } from '~test/page'

const FORM = '/pagesA/mine/releaseStatus'

test('publishes a moment with a picture, a topic and a mention once, and opens a fresh profile', async () => {
  const screen = await openPage('/pagesA/mine/myInformation')
  nav.push(FORM, { urlList: '/a.png', typeFlag: 'picture' })
  await screen.settle()
  await screen.type('添加正文', '周末去爬山 #')
  await screen.tap('#旅行')
  await screen.tap('@用户')
  await screen.tap('林夏')
  const button = screen.queryAll('button').find(({ textContent }) => textContent?.trim() === '发布动态')!
  button.click()
  button.click()
  await screen.settle()
  expect(screen.sent.to('/user/moment/addMoments')).toHaveLength(1)
  expect(screen.sent.last('/user/moment/addMoments')?.body).toMatchObject({
    infoDto: { text: '周末去爬山 #旅行@林夏', pic: ['/a.png'], video: '' }, pickUser: 1, status: 1, isCache: 0, isTiming: 0,
  }) // prettier-ignore
  expect(nav.pages().map(({ path }) => path)).toEqual(['/pagesA/mine/myInformation'])
  await screen.see('周末去爬山')
})

test('does not publish a moment again after a lost reply, unless the same text is from another day', async () => {
  const screen = await openPage(FORM)
  const texts = () =>
    screen.platform
      .db(moments)
      .list()
      .map(({ text }) => text)
      .filter((text) => text.includes('桂花'))
  const write = async () => {
    await nav.push(FORM)
    await screen.type('填写标题会有更多赞哦～', '桂花')
    await screen.type('添加正文', '开了 ')
  }
  await write()
  screen.loseReply('/user/moment/addMoments')
  await screen.tap('发布动态')
  expect([screen.route().path, texts()]).toEqual([FORM, ['桂花\n开了']])
  await screen.tap('发布动态')
  expect([screen.toasts().at(-1), texts()]).toEqual(['发布动态成功', ['桂花\n开了']])

  // The same text from another day does not prove that this one was published.
  for (const moment of screen.platform.db(moments).list()) moment.releasedAt -= 86_400_000
  await write()
  screen.fail('/user/moment/addMoments', { once: true })
  await screen.tap('发布动态')
  await screen.tap('发布动态')
  expect(texts()).toEqual(['桂花\n开了', '桂花\n开了'])

  // After giving up the form, the same text can be published again.
  await write()
  screen.loseReply('/user/moment/addMoments')
  await screen.tap('发布动态')
  await screen.back()
  await screen.tap('离开')
  await write()
  await screen.tap('发布动态')
  expect(texts()).toHaveLength(4)
})

test('reports what is missing, and keeps the text of a refused moment', async () => {
  const screen = await openPage(FORM)
  await screen.tap('发布动态')
  expect(screen.toasts()).toEqual(['请填写内容'])
  await screen.type('填写标题会有更多赞哦～', '只有标题')
  screen.reply('/user/moment/addMoments', { code: 900, msg: '请稍后' }, { once: true })
  await screen.tap('发布动态')
  expect([screen.toasts().at(-1), screen.route().path]).toEqual(['请稍后', FORM])

  const video = await openPage(`${FORM}?video=/a.mp4&typeFlag=video`)
  await video.type('添加正文', '有字')
  await video.tap('发布动态')
  expect(video.toasts()).toEqual(['请上传视频封面'])

  // Another video needs a cover of its own.
  await video.tap('选封面')
  await video.pick(makePicture('cover'))
  await video.tap('移除视频')
  await video.tap('添加视频')
  await video.pick(new File(['film'], 'film.mp4', { type: 'video/mp4' }))
  await video.tap('发布动态')
  expect(video.toasts()).toEqual(['请上传视频封面', '请上传视频封面'])
})

test('keeps the form while the map is open, adds the place, and starts empty after a reload', async () => {
  setDevicePosition()
  const screen = await openPage(`${FORM}?urlList=/a.png&typeFlag=picture&formPage=follow`)
  await screen.type('添加正文', '在路上')
  await screen.tap('所在位置')
  expect(screen.route()).toEqual({ path: '/pagesA/map/app', query: { url: FORM } })
  await screen.tap('使用此地址')
  expect(screen.route().path).toBe(FORM)
  const { addressParams = '' } = screen.route().query
  expect(addressParams).not.toBe('')
  expect(screen.text()).toContain(addressParams)
  const { url } = nav.pages().at(-1)!
  // It is also published only once after a lost reply and another visit to the map.
  screen.loseReply('/user/moment/addMoments')
  await screen.tap('发布动态')
  await screen.tap(addressParams)
  await screen.tap('使用此地址')
  await screen.tap('发布动态')
  expect(screen.sent.to('/user/moment/addMoments')).toHaveLength(1)
  expect(screen.sent.last('/user/moment/addMoments')?.body).toMatchObject({
    address: addressParams,
    infoDto: { text: '在路上', pic: ['/a.png'] },
  })
  expect(screen.route().path).toBe('/pagesA/dynamics/follow')

  const reloaded = await openPage(url)
  expect(reloaded.text()).toContain('所在位置')
  await reloaded.tap('发布动态')
  expect(reloaded.toasts()).toEqual(['请填写内容'])
})

test('loads a draft with its time, and switches the timer off if no time is chosen', async () => {
  const screen = await openPage(FORM)
  await screen.type('添加正文', '明天见')
  await screen.tap('定时发送')
  await screen.tap('关闭')
  expect(screen.toasts()).toEqual(['请选择定时时间'])
  await screen.tap('定时发送')
  await screen.tap('确定')
  await screen.tap('存草稿')
  const { timing } = screen.sent.last('/user/moment/addCache')!.body
  expect(timing).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:00$/)

  nav.redirect(FORM, { urlList: '/b.png' })
  await screen.settle()
  await screen.see('是否载入草稿内容?')
  await screen.tap('确定')
  expect(screen.text()).toContain(timing.slice(0, 16))
  await screen.tap('发布动态')
  expect(screen.sent.last('/user/moment/addMoments')?.body).toMatchObject({ isTiming: 1, timing, infoDto: { text: '明天见', pic: [] } })
})
