import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import { openPage } from '~test/page'

test('returning from an article shows both pages again, without duplicates', async () => {
  const screen = await openPage('/pagesA/dynamics/information')
  await screen.scrollToEnd()
  const titles = () => screen.queryAll('.article b').map((title) => title.textContent)
  expect(titles()).toHaveLength(20)
  await screen.tap('春茶上市，怎样看懂产地和等级')
  await screen.see('看包装上的产品标准号')
  await screen.back()
  expect(new Set(titles()).size).toBe(20)
  expect(titles()).toHaveLength(20)
})

test('an article can link to a page of the app', async () => {
  const screen = await openPage('/pagesA/dynamics/information')
  await screen.tap('Heskar投资海外上市说明会开始报名')
  await screen.tap('在线报名')
  expect(screen.route().path).toBe('/pagesA/signUp/index')
})

test('returning from an article shows all search results again', async () => {
  const screen = await openPage('/pagesA/dynamics/information')
  await screen.tap('搜索')
  await screen.type('输入关键字', '怎么')
  await screen.tap('搜索')
  await screen.see('水果怎么挑最甜')
  await screen.tap('热度高')
  expect(screen.sent.last('/article/information/list/1/10')?.body).toEqual({ view: 1, cover: '怎么' })
  await screen.tap('水果怎么挑最甜')
  await screen.back()
  expect(screen.sent.last('/article/information/list/1/10')?.body).toEqual({ view: '', cover: '怎么' })
  expect(screen.text()).toContain('水果怎么挑最甜')
  expect(screen.text()).not.toContain('春茶上市')
})

test('videos in an article pause under another page, and only a muted one resumes', async () => {
  const content = '<p><video src="/a.mp4"></video></p><p><video src="/b.mp4"></video></p>'
  const screen = await openPage('/pagesA/dynamics/informationDetail?id=1', {
    before: ({ reply }) => reply('/article/information/1', { code: 200, data: { id: 1, content } }),
  })
  const videos = screen.queryAll<HTMLVideoElement>('video')
  const playing = () => videos.map(({ paused }) => !paused)
  const [loud, silent] = videos
  silent!.muted = true
  await Promise.all([loud!.play(), silent!.play()])
  expect(playing()).toEqual([true, true])
  nav.push('/pages/searchPage/index')
  await screen.settle()
  expect(playing()).toEqual([false, false])
  await screen.back()
  expect(playing()).toEqual([false, true])
})
