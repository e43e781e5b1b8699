import { expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { sleepAndWake } from '~test/device'
import { touch } from '~test/mountComponent'
import { openPage, type Screen } from '~test/page'
import { isSoundBlocked } from './sound'

const DETAIL = '/pagesA/live/shortVideoDetailPage/index'

const shownVideo = (screen: Screen) => screen.query('.is-top [data-video]:not([inert])')?.dataset.video
const button = (screen: Screen, name: string) => screen.query(`.is-top [data-video]:not([inert]) [aria-label^=${name}]`)!

async function swipe(screen: Screen) {
  const feed = screen.query('.is-top .feed')!
  touch(feed, 'touchstart', [100, 400])
  for (const y of [360, 280, 200]) touch(feed, 'touchmove', [100, y])
  touch(feed, 'touchend', [100, 200])
  await screen.settle()
}

test('sends one request for each liked video, with its final state', async () => {
  vi.useFakeTimers()
  const screen = await openPage(`${DETAIL}?ids=7`)
  const like = async () => screen.tap(button(screen, '点赞'))
  const likes = () => Number(button(screen, '点赞').textContent)
  const before = likes()
  await like()
  expect(likes()).toBe(before + 1)
  await like()
  await screen.wait(200)
  expect(screen.sent.to('/live/video/*ike').map(({ path, body }) => [path, body])).toEqual([['/live/video/isLike', { videoId: 7 }]])

  await like()
  await swipe(screen)
  const other = Number(shownVideo(screen))
  await like()
  await screen.wait(200)
  expect(screen.sent.to('/live/video/like').map(({ body }) => body)).toEqual([{ videoId: 7 }, { videoId: other }])
  expect(other).not.toBe(7)
})

test('a double tap likes a video, and only shows a heart if the video is already liked', async () => {
  vi.useFakeTimers()
  const screen = await openPage(`${DETAIL}?ids=7`)
  const film = screen.query('.is-top [data-video]:not([inert])')!
  for (const hearts of [0, 1, 2]) {
    film.click()
    await screen.settle()
    expect([screen.queryAll('.heart').length, button(screen, '点赞').getAttribute('aria-pressed')]).toEqual([hearts, String(hearts > 0)])
  }
  await screen.wait(300)
  expect(screen.query('.paused')).toBeNull()
})

test('undoes a collection that the server refuses', async () => {
  vi.useFakeTimers()
  const screen = await openPage(`${DETAIL}?ids=8`)
  const star = () => button(screen, '收藏')
  const before = star().textContent
  screen.reply('/live/video/collect', { code: 500, msg: '视频不存在或已删除' })
  await screen.tap(star())
  expect(star().textContent).not.toBe(before)
  await screen.wait(500)
  expect([star().textContent, star().getAttribute('aria-pressed')]).toEqual([before, 'false'])
  expect(screen.toasts()).toContain('视频不存在或已删除')
})

test('shows the shared video first, and only once', async () => {
  const screen = await openPage(`${DETAIL}?ids=30`, {
    before: ({ reply }) =>
      reply('/live/video/list', ({ body }) => ({
        code: 200,
        rows: Array.from({ length: 10 }, (_row, at) => ({
          id: at ? (body.pageNum - 1) * 10 + at : 30,
          userId: 4,
          title: `视频${at}`,
          videoUrl: '/a.mp4',
          likeNum: 0,
        })),
      })),
  })
  const seen: (string | undefined)[] = []
  for (let count = 0; count < 25; count++) {
    seen.push(shownVideo(screen))
    await swipe(screen)
  }
  expect(seen[0]).toBe('30')
  expect(new Set(seen).size).toBe(25)
  expect(screen.sent.to('/live/video/list').map(({ body }) => [body.pageNum, body.id])).toEqual([1, 2, 3, 4].map((page) => [page, '30']))
})

/** A feed of `count` videos that starts over after the last one. */
const repeatingFeed =
  (count: number) =>
  ({ reply }: Pick<Screen, 'reply'>) =>
    reply('/live/video/list', ({ body }) => ({
      code: 200,
      rows: Array.from({ length: 10 }, (_row, at) => ({
        id: (((body.pageNum - 1) * 10 + at) % count) + 1,
        userId: 4,
        videoUrl: '/a.mp4',
        likeNum: 0,
      })),
    }))
async function watchVideos(screen: Screen, count: number) {
  const seen: (string | undefined)[] = []
  for (; count; count--) {
    seen.push(shownVideo(screen))
    await swipe(screen)
  }
  return seen
}

test('a feed starts over after its last video, and keeps the likes', async () => {
  const screen = await openPage('/pages/live/index', { before: repeatingFeed(10) })
  await watchVideos(screen, 2)
  await screen.tap(button(screen, '点赞'))
  expect(await watchVideos(screen, 10)).toEqual(['3', '4', '5', '6', '7', '8', '9', '10', '1', '2'])
  const like = button(screen, '点赞')
  expect([shownVideo(screen), like.textContent, like.getAttribute('aria-pressed')]).toEqual(['3', '1', 'true'])
})

test('a feed continues even if a whole page of it was dismissed', async () => {
  const screen = await openPage('/pages/live/index', { before: repeatingFeed(20) })
  for (let count = 0; count < 10; count++) {
    await screen.tap(button(screen, '更多'))
    await screen.tap('不感兴趣')
  }
  const rest = Array.from({ length: 10 }, (_video, at) => String(at + 11))
  expect(await watchVideos(screen, 20)).toEqual([...rest, ...rest])
})

test('a feed ends once all its videos were dismissed', async () => {
  const rows = Array.from({ length: 10 }, (_row, at) => ({ id: (at % 3) + 1, userId: 4, videoUrl: '/a.mp4', likeNum: 0 }))
  const screen = await openPage(`${DETAIL}?ids=1`, {
    before: ({ reply }) => reply('/live/video/list', ({ body }) => (body.pageNum > 20 ? { code: 500 } : { code: 200, rows })),
  })
  for (let count = 0; count < 3; count++) {
    await screen.tap(button(screen, '更多'))
    await screen.tap('不感兴趣')
  }
  await screen.see('暂无视频')
})

test('another swipe at the end of the feed loads more after a failure', async () => {
  const screen = await openPage('/pages/live/index', {
    before: ({ reply }) =>
      reply('/live/video/list', ({ body }) =>
        body.pageNum === 1
          ? { code: 200, rows: Array.from({ length: 10 }, (_row, at) => ({ id: at + 1, userId: 4, videoUrl: '/a.mp4' })) }
          : { code: 500, msg: '服务器繁忙' },
      ),
  })
  for (let count = 0; count < 10; count++) await swipe(screen)
  expect(shownVideo(screen)).toBe('10')
  screen.reply('/live/video/list', { code: 200, rows: [{ id: 11, userId: 4, videoUrl: '/a.mp4' }] })
  await swipe(screen)
  await swipe(screen)
  expect(shownVideo(screen)).toBe('11')
})

test.each([
  [DETAIL, '.is-top [data-video]:not([inert]) video', '.paused'],
  ['/pagesA/live/liveDetailPage/index', '.is-top [data-room]:not([inert]) video', '.halted'],
  ['/pagesA/message/chatPageVideo?video=/a.mp4', '.is-top video', '.play'],
])('%s: a video that the phone pauses, as when headphones are unplugged, waits for a tap', async (page, film, sign) => {
  const screen = await openPage(page)
  vi.useFakeTimers()
  const video = () => screen.query<HTMLVideoElement>(film)!
  const isPlaying = async () => {
    await vi.advanceTimersByTimeAsync(60_000)
    expect(!!screen.query(sign)).toBe(video().paused)
    return !video().paused
  }
  await vi.advanceTimersByTimeAsync(100)
  expect(video().paused).toBe(false)
  // Some phones pause a video just before the app leaves the screen.
  video().pause()
  await sleepAndWake()
  await vi.advanceTimersByTimeAsync(100)
  expect(video().paused).toBe(false)
  video().pause()
  expect(await isPlaying()).toBe(false)
  await sleepAndWake()
  expect(await isPlaying()).toBe(false)
  nav.push('/pagesA/mine/myCard')
  await vi.advanceTimersByTimeAsync(100)
  nav.back()
  expect(await isPlaying()).toBe(false)
  video().click()
  await vi.advanceTimersByTimeAsync(400)
  expect([video().paused, screen.query(sign)]).toEqual([false, null])
})

test("headphones can't start a video that is not shown", async () => {
  const screen = await openPage(`${DETAIL}?ids=7`)
  const film = screen.query<HTMLVideoElement>('.is-top [data-video]:not([inert]) video')!
  nav.push('/pagesA/mine/myCard')
  await screen.settle()
  await film.play()
  await vi.waitFor(() => expect(film.paused).toBe(true))
})

test('a chat video that has ended does not start again when the user returns to the app', async () => {
  const screen = await openPage('/pagesA/message/chatPageVideo?video=/a.mp4')
  const film = screen.query<HTMLVideoElement>('.is-top video')!
  Object.defineProperty(film, 'ended', { value: true })
  film.pause()
  film.dispatchEvent(new Event('ended'))
  await sleepAndWake()
  expect(film.paused).toBe(true)
})

test('a video paused by the user stays paused when they return, and the next one plays', async () => {
  const screen = await openPage(`${DETAIL}?ids=7`)
  const isPlaying = () => !screen.query<HTMLVideoElement>('.is-top [data-video]:not([inert]) video')!.paused
  await vi.waitFor(() => expect(isPlaying()).toBe(true))
  await screen.tap(screen.query('.is-top [data-video]:not([inert])')!)
  await vi.waitFor(() => expect(isPlaying()).toBe(false))
  await sleepAndWake()
  await screen.tap(screen.query('.is-top [data-video]:not([inert]) [aria-label$=的主页]')!)
  await screen.back()
  expect([shownVideo(screen), isPlaying()]).toEqual(['7', false])
  await swipe(screen)
  expect(isPlaying()).toBe(true)
})

test.each([
  [DETAIL, '.is-top [data-video]:not([inert]) video', '.paused'],
  ['/pagesA/live/liveDetailPage/index', '.is-top [data-room]:not([inert]) video', '.halted'],
])('%s: a video that failed to load plays without a tap once it has loaded', async (page, film, sign) => {
  const screen = await openPage(page)
  vi.useFakeTimers()
  const video = screen.query<HTMLVideoElement>(film)!
  // Browsers also pause a video that fails to load.
  Object.defineProperty(video, 'error', { value: { code: 4 }, configurable: true })
  video.dispatchEvent(new Event('error'))
  video.pause()
  await vi.advanceTimersByTimeAsync(100)
  expect(screen.query(sign)).toBeNull()
  Object.defineProperty(video, 'error', { value: null })
  bus.emit('netWorkStatusChange', true)
  await vi.advanceTimersByTimeAsync(2000)
  expect([video.paused, screen.query(sign)]).toEqual([false, null])
})

test('a video in the description of goods stops when the sheet closes', async () => {
  const screen = await openPage(`${DETAIL}?ids=1`, {
    before: ({ reply }) =>
      reply('/product/*', { code: 200, data: { id: 1, prodName: '真丝衬衫', content: '<p><video src="/b.mp4"></video></p>' } }),
  })
  await screen.tap('真丝衬衫')
  const film = screen.query<HTMLVideoElement>('.sheet video')!
  await film.play()
  await screen.back()
  expect(film.paused).toBe(true)
})

test('the feed is up to date after an author was followed or blocked on their own page', async () => {
  const screen = await openPage(`${DETAIL}?ids=7`)
  const visit = async (found: object) => {
    const author = screen.query('.is-top [data-video]:not([inert]) [aria-label$=的主页]')!
    await screen.tap(author)
    screen.reply('/user/getInfo/*', { code: 200, data: found }, { once: true })
    await screen.back()
  }
  const canFollow = () => !!screen.query('.is-top [data-video]:not([inert]) .follow')
  const before = canFollow()
  await visit({ isFollow: before ? 1 : 0, blocked: 0 })
  expect([shownVideo(screen), canFollow()]).toEqual(['7', !before])
  await visit({ isFollow: 0, blocked: 1 })
  expect(shownVideo(screen)).not.toBe('7')
})

test('a list starts with the requested video, or with its first one', async () => {
  const own = (id: number) => `${DETAIL}?pageNum=1&pageSize=3&type=1&shortVideoId=${id}`
  expect(shownVideo(await openPage(own(47)))).toBe('47')
  const screen = await openPage(own(999))
  expect(shownVideo(screen)).toBe('11')
  expect(screen.sent.to('/live/video/list/user')[0]?.body).toEqual({ pageNum: 1, pageSize: 3 })

  for (const isTapped of [true, false]) {
    let reconnect = () => {}
    const late = await openPage(own(47), { before: ({ cut }) => (reconnect = cut()) })
    reconnect()
    if (isTapped) await late.tap('加载失败，点击重试')
    else bus.emit('netWorkStatusChange', true)
    await late.settle()
    expect(shownVideo(late)).toBe('47')
  }
})

test('the page that opened a list is told which likes were withdrawn', async () => {
  const heard: unknown[] = []
  const hear = (ids: unknown) => heard.push(ids)
  bus.on('unlikeIds', hear)
  const screen = await openPage('/pages/mine/index')
  nav.push(`${DETAIL}?pageSize=10&type=4`)
  await screen.settle()
  const first = Number(shownVideo(screen))
  await screen.tap(button(screen, '点赞'))
  await swipe(screen)
  await screen.tap(button(screen, '点赞'))
  await screen.tap(button(screen, '点赞'))
  await screen.back()
  bus.off('unlikeIds', hear)
  expect(heard).toEqual([[first]])
})

test('only the feed on top resumes its video or closes its popup', async () => {
  const screen = await openPage(`${DETAIL}?ids=7`)
  nav.push(`${DETAIL}?ids=8`)
  await screen.settle()
  bus.emit('pauseShortVideo')
  bus.emit('playShortVideo')
  await screen.settle()
  const isPaused = () => !!screen.query('.is-top .paused')
  expect(isPaused()).toBe(false)
  await screen.tap(button(screen, '更多'))
  await screen.see('不感兴趣')
  bus.emit('hidePopup')
  await screen.gone('不感兴趣')
  bus.emit('hidePopup')
  await screen.settle()
  expect(screen.route().query.ids).toBe('8')
})

test('a comment can be written and replied to, and so can the reply', async () => {
  const screen = await openPage(`${DETAIL}?ids=1`)
  await screen.tap(button(screen, '评论'))
  await screen.see('评论 (39)')
  await screen.tap('善语结善缘，恶言伤人心')
  await screen.type('善语结善缘，恶言伤人心', '今晚就做')
  await screen.tap('发送')
  await screen.see('评论 (40)')
  expect(screen.sent.last('/live/video/comment')?.body).toEqual({ videoId: 1, content: '今晚就做' })

  await screen.tap('今晚就做')
  await screen.type('@ 陈默', '做好了')
  await screen.tap('发送')
  await screen.see('收起')
  await screen.tap('做好了')
  await screen.type('@ 陈默', '真香')
  await screen.tap('发送')
  await screen.see('评论 (42)')
  const [first, answer, second] = screen.sent.to('/live/video/comment').map(({ body }) => body)
  expect(first.parentId).toBeUndefined()
  expect(answer).toMatchObject({ mainParentId: 0, replyUserId: 2 })
  expect(second).toMatchObject({ mainParentId: answer.parentId, parentId: expect.any(Number), replyUserId: 2 })
  expect(second.parentId).not.toBe(answer.parentId)
  expect(screen.toasts()).toEqual(['评论成功', '评论成功'])
})

test('does not claim that there are no comments when the server refuses to show them', async () => {
  const screen = await openPage(`${DETAIL}?ids=1`, {
    before: ({ reply }) => reply('/live/video/getComment', { code: 900, msg: '评论正在审核' }, { once: true }),
  })
  await screen.tap(button(screen, '评论'))
  expect([screen.toasts(), screen.text().includes('还没有评论')]).toEqual([['评论正在审核'], false])
  await screen.tap('加载失败，点击重试')
  await screen.see(/评论 \(\d+\)[^]*回复/)
})

test('keeps what is typed while a comment is being sent, also as a reply to another comment', async () => {
  const screen = await openPage(`${DETAIL}?ids=1`)
  await screen.tap(button(screen, '评论'))
  await screen.tap('善语结善缘，恶言伤人心')
  await screen.type('善语结善缘，恶言伤人心', '今晚就做')
  let arrive = screen.hold('/live/video/comment')
  await screen.tap('发送')
  await screen.type('善语结善缘，恶言伤人心', '今晚就做，明天也做')
  await arrive()
  await screen.see('评论 (40)')
  const field = () => screen.query<HTMLTextAreaElement>('textarea')
  expect(field()?.value).toBe('今晚就做，明天也做')

  arrive = screen.hold('/live/video/comment')
  await screen.tap('发送')
  await screen.back()
  await screen.tap('今晚就做')
  await screen.type('@ 陈默', '做好了')
  await arrive()
  await screen.see('评论 (41)')
  expect([field()?.placeholder, field()?.value]).toEqual(['@ 陈默', '做好了'])
  await screen.tap('发送')
  await screen.see('评论 (42)')
  expect(field()).toBeNull()
})

test('the first touch turns the sound on, unless it only scrolls', async () => {
  const screen = await openPage(`${DETAIL}?ids=1`)
  isSoundBlocked.value = true
  await screen.see('轻触屏幕，打开声音')
  for (const isActive of [false, true]) {
    vi.stubGlobal('navigator', Object.create(navigator, { userActivation: { value: { isActive } } }))
    touch(screen.query('.is-top .feed')!, 'touchend', [100, 100])
    expect(isSoundBlocked.value).toBe(!isActive)
    // iOS requires a touch for each video, so the next one is unmuted as well.
    const films = () => [...document.querySelectorAll<HTMLVideoElement>('.is-top [data-video] video')]
    await vi.waitFor(() => expect(films().map(({ muted }) => muted)).toEqual([!isActive, !isActive]))
  }
})

test('a comment disappears when it turns out to be deleted already', async () => {
  const screen = await openPage(`${DETAIL}?ids=3`)
  await screen.tap(button(screen, '评论'))
  const comment = screen.queryAll('button.said').find(({ textContent }) => textContent!.includes('配乐叫什么名字'))!
  comment.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }))
  screen.loseReply('/live/video/delComment')
  await screen.tap('删除')
  await screen.tap('删除')
  expect(screen.toasts().at(-1)).toBe('该评论已删除')
  await screen.back()
  expect(screen.text()).not.toContain('配乐叫什么名字')
})

test('deleting a reply keeps the comment above it', async () => {
  const screen = await openPage(`${DETAIL}?ids=1`)
  await screen.tap(button(screen, '评论'))
  await screen.tap('善语结善缘，恶言伤人心')
  await screen.type('善语结善缘，恶言伤人心', '今晚就做')
  await screen.tap('发送')
  await screen.tap('今晚就做')
  await screen.type('@ 陈默', '做好了')
  await screen.tap('发送')
  await screen.see('评论 (41)')
  const answer = screen.queryAll('button.said').find(({ textContent }) => textContent!.includes('做好了'))!
  answer.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }))
  // The back key closes the menu before the reply arrives.
  const arrive = screen.hold('/live/video/delComment')
  await screen.tap('删除')
  await screen.back()
  await arrive()
  await screen.see('评论 (40)')
  expect([screen.text().includes('今晚就做'), screen.text().includes('做好了')]).toEqual([true, false])
})

test('a comment that was not sent stays in the field, but not for the next video', async () => {
  const screen = await openPage(`${DETAIL}?ids=1`)
  await screen.tap(button(screen, '评论'))
  await screen.tap('善语结善缘，恶言伤人心')
  await screen.type('善语结善缘，恶言伤人心', '等一下')
  screen.fail('/live/video/comment', { once: true })
  await screen.tap('发送')
  await screen.back()
  expect(screen.text()).toContain('等一下')
  await screen.back()
  await swipe(screen)
  await screen.tap(button(screen, '评论'))
  expect(screen.text()).not.toContain('等一下')
})

test('a second finger does not leave the feed halfway between two videos', async () => {
  const screen = await openPage(`${DETAIL}?ids=1`)
  const feed = screen.query('.is-top .feed')!
  touch(feed, 'touchstart', [100, 400])
  touch(feed, 'touchmove', [100, 300])
  expect(screen.query('.track')!.style.transform).not.toBe('')
  touch(feed, 'touchstart', [100, 300], [200, 500])
  expect(screen.query('.track')!.style.transform).toBe('')
})

test('a slightly diagonal swipe over the pictures does not close the sheet with the goods', async () => {
  const screen = await openPage(`${DETAIL}?ids=1`)
  await screen.tap(screen.query('.is-top [data-video]:not([inert]) .goods')!)
  const pictures = screen.query('.sheet .pictures')!
  const swipe = async (...end: [number, number]) => {
    touch(pictures, 'touchstart', [320, 420])
    touch(pictures, 'touchend', end)
    await screen.settle()
  }
  await swipe(80, 490)
  expect(pictures.closest('[inert]')).toBeNull()
  await swipe(280, 520)
  expect(pictures.closest('[inert]')).not.toBeNull()
})

test('pulling down closes the comments, unless the pull is short', async () => {
  vi.useFakeTimers()
  const screen = await openPage(`${DETAIL}?ids=1`)
  await screen.tap(button(screen, '评论'))
  await screen.see('评论 (39)')
  const pull = async (way: number) => {
    const title = screen.query('.sheet h2')!
    touch(title, 'touchstart', [100, 300])
    touch(title, 'touchmove', [100, 300 + way])
    await screen.wait(250)
    touch(title, 'touchend', [100, 300 + way])
    await screen.settle()
  }
  await pull(90)
  expect(screen.text()).toContain('评论 (39)')
  await pull(150)
  await screen.gone('评论 (39)')
})

test('a link to a comment on a deleted video does not open the comments of another video', async () => {
  const screen = await openPage(`${DETAIL}?ids=99999&commentId=3`)
  await screen.see('视频不存在或已删除')
  expect(screen.sent.to('/live/video/getComment')).toEqual([])
  await screen.tap(button(screen, '评论'))
  expect(screen.sent.last('/live/video/getComment')!.body.commentId).toBeUndefined()
  expect(screen.toasts()).toEqual(['视频不存在或已删除'])
})

test('reports a missing linked comment once, and does not look for it on the next video', async () => {
  const screen = await openPage(`${DETAIL}?ids=1&commentId=99999`)
  await screen.see('评论 (39)')
  expect(screen.toasts()).toEqual(['该评论已删除'])
  await screen.back()
  await swipe(screen)
  await screen.tap(button(screen, '评论'))
  const asked = screen.sent.to('/live/video/getComment').map(({ body }) => body.commentId)
  expect(asked).toEqual(['99999', undefined])
  expect(screen.toasts()).toHaveLength(1)
})
