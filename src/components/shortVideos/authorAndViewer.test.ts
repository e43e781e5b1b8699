import { expect, test, vi } from 'vitest'
import { videos } from '~platform/domains/live/records/videos'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform, type Platform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const FILM = '/pagesA/live/shortVideoDetailPage/index?ids=8'

/** Makes the seller the author of video 8, with a different value in every field. */
function openPlatform() {
  const platform = createPlatform()
  const film = platform.db(videos).get(8)!
  Object.assign(film, {
    userId: demoUser.seller, description: '清晨六点', videoClassId: 2, videoTopicId: '3', commentPermi: 1, lat: '30.1', lng: '120.2',
    address: '龙井村', isTiming: 1, timing: '2026-01-02 08:30:00', pickUser: '5', prodId: 6,
  }) // prettier-ignore
  return { platform, film }
}
const shown = (screen: Screen) => screen.query('.is-top [data-video]:not([inert])')!
const button = (screen: Screen, name: string) => shown(screen).querySelector(`[aria-label^=${name}]`)!
const open = (platform: Platform, as: 'buyer' | 'seller', url = FILM) => openPage(url, { platform, as })

async function postComment(screen: Screen, field: string, text: string) {
  await screen.type(field, text)
  await screen.tap('发送')
}

test("an author can reply to a viewer's comment, and both are notified", async () => {
  const { platform } = openPlatform()
  const viewer = await open(platform, 'buyer')
  await viewer.tap(button(viewer, '评论'))
  await viewer.tap('善语结善缘，恶言伤人心')
  await postComment(viewer, '善语结善缘，恶言伤人心', '这是哪座山？')
  await viewer.see('这是哪座山？')

  const news = await open(platform, 'seller', '/pagesA/message/index')
  await news.tap('系统通知')
  await news.see(/陈默\s[^]*这是哪座山？/)

  const author = await open(platform, 'seller')
  await author.tap(button(author, '评论'))
  await author.tap('这是哪座山？')
  await postComment(author, '@ 陈默', '狮峰山')

  const answered = await open(platform, 'buyer')
  await answered.tap(button(answered, '评论'))
  await answered.tap('展开1条回复', { near: '这是哪座山？' })
  await answered.see(/林夏\s*回复\s*陈默\s*：\s*狮峰山/)
  const heard = await open(platform, 'buyer', '/pagesA/message/index')
  await heard.tap('系统通知')
  await heard.see(/林夏\s[^]*狮峰山/)
})

test('likes and collections count for everybody, but are marked only for the user who gave them', async () => {
  vi.useFakeTimers()
  const { platform } = openPlatform()
  const marks = (screen: Screen) =>
    ['点赞', '收藏'].map((name) => [button(screen, name).textContent, button(screen, name).getAttribute('aria-pressed')])
  for (const name of ['收藏', '点赞']) {
    const viewer = await open(platform, 'buyer')
    await viewer.tap(button(viewer, name))
    await viewer.wait(500)
    const counts = marks(viewer).map(([count]) => count)
    expect(marks(await open(platform, 'seller'))).toEqual(counts.map((count) => [count, 'false']))
  }
  expect(marks(await open(platform, 'buyer')).map(([, isMarked]) => isMarked)).toEqual(['true', 'true'])
})

test('a private video is hidden from others, and unchanged once it is public again', async () => {
  const { platform, film } = openPlatform()
  const before = { ...film }
  const changeVisibility = async (way: string) => {
    const author = await open(platform, 'seller')
    await author.tap(button(author, '更多'))
    await author.tap(way)
  }
  await changeVisibility('设为私密')
  expect(film).toEqual({ ...before, watchPermi: 1 })
  expect(shown(await open(platform, 'buyer')).dataset.video).not.toBe('8')
  await changeVisibility('设为公开')
  expect(film).toEqual(before)
  expect(shown(await open(platform, 'buyer')).dataset.video).toBe('8')
})
