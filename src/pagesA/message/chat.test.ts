import { beforeEach, describe, expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { notices } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { encodeAddress } from '@/components/chat/chatQuery'
import { chatTimeLabel, voiceBubbleWidth, voiceDurationLabel } from '@/components/chat/chatTexts'
import { closeSocket } from '@/core/messageSocket'
import { createPlatform, type Platform } from '~platform/index'
import { demoUser, users } from '~platform/domains/people/records'
import { deliver } from '~platform/domains/messages/chat'
import { messages } from '~platform/domains/messages/records'
import { makePicture, sleepAndWake } from '~test/device'
import { openPage, type Screen } from '~test/page'

const seller = { type: 2, id: 1 }
const buyer = { type: 1, id: demoUser.buyer }
const CHAT = '/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=2&name=林夏的生活馆'

beforeEach(() => void vi.useFakeTimers())

async function openChat(query = '', platform = createPlatform()) {
  const screen = await openPage(CHAT + query, { platform })
  // The connection accepts frames a moment after it has opened.
  await screen.wait(200)
  return screen
}

/** The same platform and records for a restarted app. Closing that app leaves the platform open. */
const reopen = (platform: Platform): Platform => Object.assign(Object.create(platform) as Platform, { close: () => {} })

/** The texts of all messages on the page, from the top. */
const shownMessages = (screen: Screen) => screen.queryAll('.chat-row').map((row) => row.textContent?.trim())
const storedMessages = (platform: Platform) =>
  platform
    .db(messages)
    .list((row) => row.receiver === 1 || row.sender === 1)
    .map(({ content }) => content)

test('sends a message, shows the reply below it, and marks that as read', async () => {
  const screen = await openChat()
  const frames: string[] = []
  screen.platform.sockets.onFrame((frame) => frames.push(JSON.stringify(frame)))
  await screen.type('请输入内容', '在吗')
  await screen.tap('发送')
  await screen.settle()
  expect(frames).toEqual(['{"receiverType":"2","receiver":"1","sender":2,"content":"在吗","msgType":1,"contentType":1}'])
  expect(shownMessages(screen).at(-1)).toBe('在吗')
  expect(storedMessages(screen.platform).at(-1)).toBe('在吗')

  deliver(screen.platform, seller, buyer, 1, '在的')
  deliver(screen.platform, { type: 1, id: 1 }, buyer, 1, '我是用户1，不是店铺1')
  await screen.see('在的')
  await screen.settle()
  expect(shownMessages(screen).at(-1)).toBe('在的')
  // Screen readers announce who wrote it.
  expect(notices.textContent).toBe('林夏的生活馆：在的')
  expect(screen.sent.last('/message/received')?.body).toEqual({ sender: { sender: '1', senderType: '2' }, msgType: 1, all: false })
})

test('sends text that is still being composed, and clears the field', async () => {
  const screen = await openChat()
  const field = screen.query<HTMLTextAreaElement>('textarea')!
  field.dispatchEvent(new Event('compositionstart'))
  field.value = '你好ma'
  field.dispatchEvent(new Event('input'))
  await screen.tap('发送')
  await screen.settle()
  expect([shownMessages(screen).at(-1), field.value]).toEqual(['你好ma', ''])
})

test('shows an avatar for each side, and plays and stops a voice message', async () => {
  const platform = createPlatform()
  deliver(platform, buyer, seller, 1, '听一下')
  deliver(platform, seller, buyer, 4, JSON.stringify({ time: 75, content: '/voice.m4a' }))
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause')
  const screen = await openChat(`&avatar=${encodeAddress('/shop.png')}`, platform)
  const rows = screen.queryAll('.chat-row').slice(-2)
  expect(rows.map((row) => [row.querySelector('.avatar img')!.getAttribute('src'), row.textContent!.trim()])).toEqual([
    [platform.db(users).need(demoUser.buyer, '').avatar, '听一下'],
    ['/shop.png', "1'15''"],
  ])
  await screen.tap('播放语音')
  expect((play.mock.contexts[0] as HTMLAudioElement).src).toMatch(/\/voice\.m4a$/)
  await screen.tap('停止播放')
  expect(pause).toHaveBeenCalledTimes(1)
  await screen.see("1'15''")
  // The phone can stop it as well, for example when headphones are unplugged.
  await screen.tap('播放语音')
  ;(play.mock.contexts[1] as HTMLAudioElement).dispatchEvent(new Event('pause'))
  await screen.tap('播放语音')
  expect(play).toHaveBeenCalledTimes(3)
  vi.restoreAllMocks()
})

test('keeps the text in its field while disconnected, and neither loses nor repeats messages afterwards', async () => {
  const platform = createPlatform()
  const screen = await openChat('', platform)
  await screen.type('请输入内容', '第一条')
  await screen.tap('发送')
  await screen.settle()

  platform.sockets.close()
  deliver(platform, seller, buyer, 1, '断线时的回复')
  await screen.type('请输入内容', '第二条')
  await screen.tap('发送')
  expect(screen.toasts()).toEqual(['连接已断开，请稍后重试'])
  expect(screen.query<HTMLTextAreaElement>('textarea')?.value).toBe('第二条')

  // Reconnects after a second.
  await screen.wait(1200)
  await screen.see('断线时的回复')
  await screen.tap('发送')
  await vi.waitFor(() => expect(shownMessages(screen).slice(-3)).toEqual(['第一条', '断线时的回复', '第二条']))
  expect(storedMessages(platform).slice(-3)).toEqual(['第一条', '断线时的回复', '第二条'])
})

test('sends an uploaded picture even if the connection broke during the upload', async () => {
  const screen = await openChat()
  await screen.tap('更多')
  await screen.tap('相册')
  await screen.tap('照片')
  screen.platform.sockets.close()
  await screen.pick(makePicture('篮球'))
  await vi.waitFor(() => expect(screen.platform.db(messages).list({ contentType: 2 })).toHaveLength(1), 5000)
})

test('tells the user when a file is too large, instead of suggesting a retry', async () => {
  const screen = await openChat()
  screen.reply('/file/upload', () => new Response('<html>', { status: 413 }))
  for (const step of ['更多', '相册', '照片']) await screen.tap(step)
  await screen.pick(makePicture('篮球'))
  expect(screen.toasts()).toEqual(['文件太大，请换一个小一点的'])
})

test.each([
  ['Android', ['camera', 'microphone']],
  ['iPhone', ['microphone']],
])('on %s, taking a picture and recording a voice message ask for: %s', async (userAgent, expected) => {
  const asked: string[] = []
  const refuse = async (permission: string) => (asked.push(permission), 'denied' as const)
  window.orvaneShell = { permissionState: async () => 'denied', requestPermission: refuse }
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  const screen = await openChat()
  for (const step of ['更多', '拍摄', '拍照片']) await screen.tap(step)
  if (asked.length) await screen.tap('以后再说')
  else await screen.pick(makePicture('篮球'))
  await screen.tap('语音')
  await screen.see('开启录音权限')
  expect(asked).toEqual(expected)
  expect(screen.platform.db(messages).count({ contentType: 2 })).toBe(2 - asked.length)
  delete window.orvaneShell
})

/** Loses every frame from now on, while the connection seems to be open. Returns a function that ends this. */
function breakConnection() {
  const send = vi.spyOn(WebSocket.prototype, 'send').mockImplementation(() => {})
  return () => send.mockRestore()
}
const UNSENT_KEY = 'unsentMessages'

describe('a message sent over a dying connection', () => {
  test.each(['the page is left', 'the app is restarted'])('arrives once, even if %s', async (how) => {
    const platform = createPlatform()
    const screen = await openChat('', platform)
    const restoreConnection = breakConnection()
    await screen.type('请输入内容', '收到请回')
    await screen.tap('发送')
    expect(shownMessages(screen).at(-1)).toBe('收到请回')
    expect(storedMessages(platform)).not.toContain('收到请回')

    if (how === 'the page is left') {
      await screen.tap('店铺')
      await screen.back()
      await screen.back()
      restoreConnection()
      platform.sockets.close()
    } else {
      const kept = localStorage.getItem(UNSENT_KEY)!
      restoreConnection()
      await openPage('/pages/index/index', { platform: reopen(platform), before: () => localStorage.setItem(UNSENT_KEY, kept) })
    }
    await vi.waitFor(() => expect(storedMessages(platform).filter((text) => text === '收到请回')).toHaveLength(1), 5000)

    platform.sockets.close()
    await screen.wait(1200)
    await vi.waitFor(() => expect(localStorage.getItem(UNSENT_KEY)).toBeNull(), 5000)
    expect(storedMessages(platform).filter((text) => text === '收到请回')).toHaveLength(1)
  })

  test('is only sent for the user who wrote it', async () => {
    const platform = createPlatform()
    const screen = await openChat('', platform)
    const restoreConnection = breakConnection()
    await screen.type('请输入内容', '只由我说')
    await screen.tap('发送')
    const kept = localStorage.getItem(UNSENT_KEY)!
    restoreConnection()
    const other = await openPage(CHAT, { platform: reopen(platform), as: 'new', before: () => localStorage.setItem(UNSENT_KEY, kept) })
    await other.wait(1200)
    expect(platform.db(messages).list({ content: '只由我说' })).toEqual([])
    expect(localStorage.getItem(UNSENT_KEY)).toBe(kept)
  })
})

test('replaces a connection that died without notice, and sends the message', async () => {
  const screen = await openChat()
  const restoreConnection = breakConnection()
  await screen.type('请输入内容', '听得到吗')
  await screen.tap('发送')
  restoreConnection()
  await screen.wait(20_000)
  expect(storedMessages(screen.platform).at(-1)).toBe('听得到吗')
  expect(shownMessages(screen).filter((text) => text === '听得到吗')).toHaveLength(1)
})

test('marks a message that the server does not accept as unsent, and can send it again', async () => {
  const message = {
    key: 'a', line: 'before', tries: 3, leftAt: Date.now(), createTime: '2026-12-20 09:00:00',
    frame: { receiverType: '2', receiver: '1', sender: 2, content: '被拒绝的', msgType: 1, contentType: 1 },
  } // prettier-ignore
  const box = { userId: '2', role: '', other: { id: '1', type: '2' }, after: 6, messages: [message] }
  const address = `${CHAT}&isStore=true&id=7&prodName=篮球`
  const screen = await openPage(address, { before: () => localStorage.setItem(UNSENT_KEY, JSON.stringify([box])) })
  await vi.waitFor(() => expect(screen.query('[aria-label=未发送]')).toBeTruthy(), 5000)
  await screen.tap('未发送')
  await screen.tap('重新发送')
  await vi.waitFor(() => expect(storedMessages(screen.platform).at(-1)).toBe('被拒绝的'))
  expect(screen.query('[aria-label=未发送]')).toBeNull()
  expect(shownMessages(screen).filter((text) => text === '被拒绝的')).toHaveLength(1)
  await screen.see('发送链接')
})

test('recognises a message whose text and time were changed by the server', async () => {
  const screen = await openChat()
  const { sockets, db } = screen.platform
  sockets.onFrame(() =>
    db(messages)
      .list({ content: '便宜点 笨蛋 ' })
      .forEach((row) => Object.assign(row, { content: '便宜点 ***', createdAt: row.createdAt - 600_000 })),
  )
  await screen.type('请输入内容', '便宜点 笨蛋 ')
  await screen.tap('发送')
  for (let seconds = 0; seconds < 12; seconds += 2) await screen.wait(2000)
  expect(storedMessages(screen.platform).filter((text) => text.startsWith('便宜点'))).toEqual(['便宜点 ***'])
  expect(localStorage.getItem(UNSENT_KEY)).toBeNull()
})

test.each([
  ['an error', () => new Response('<html>', { status: 502 }), ['系统接口502异常']],
  ['a warning', { code: 900 }, []],
])('sends each message once while the server returns %s instead of the history', async (_, reply, toasts) => {
  const screen = await openPage('/pages/index/index')
  screen.reply('/message/list/*/50', reply)
  nav.push(CHAT)
  for (const text of ['一', '二']) {
    await screen.wait(4000)
    await screen.type('请输入内容', text)
    await screen.tap('发送')
    await screen.wait(8000)
    await sleepAndWake(70_000)
  }
  await screen.back()
  for (let seconds = 0; seconds < 40; seconds += 2) await screen.wait(2000)
  expect(storedMessages(screen.platform).slice(-2)).toEqual(['一', '二'])
  expect(screen.toasts()).toEqual(toasts)
})

test('does not send a lost message while another tab is taking care of it', async () => {
  const screen = await openChat()
  const { length } = storedMessages(screen.platform)
  const restoreConnection = breakConnection()
  await screen.type('请输入内容', '收到请回')
  await screen.tap('发送')
  restoreConnection()
  screen.platform.sockets.close()
  let isOtherTabActive = true
  screen.reply('/message/list/*/50', (_, askPlatform) => {
    const boxes = JSON.parse(localStorage.getItem(UNSENT_KEY) ?? '[]') as object[]
    if (isOtherTabActive) localStorage.setItem(UNSENT_KEY, JSON.stringify(boxes.map((box) => ({ ...box, look: 'of the other tab' }))))
    return askPlatform()
  })
  for (let seconds = 0; seconds < 8; seconds += 1) await screen.wait(1000)
  expect(storedMessages(screen.platform)).toHaveLength(length)
  isOtherTabActive = false
  for (let seconds = 0; seconds < 4; seconds += 1) await screen.wait(1000)
  expect(storedMessages(screen.platform).slice(length)).toEqual(['收到请回'])
})

test("sends a lost message even if the phone's clock was set back", async () => {
  const screen = await openChat()
  await screen.wait(4000)
  const restoreConnection = breakConnection()
  await screen.type('请输入内容', '几点发货')
  await screen.tap('发送')
  restoreConnection()
  vi.setSystemTime(Date.now() - 600_000)
  screen.platform.sockets.close()
  for (let seconds = 0; seconds < 10; seconds += 1) await screen.wait(1000)
  expect(storedMessages(screen.platform).filter((text) => text === '几点发货')).toHaveLength(1)
})

test('a history request that hangs only delays a lost message briefly', async () => {
  const screen = await openChat()
  const restoreConnection = breakConnection()
  await screen.type('请输入内容', '收到请回')
  await screen.tap('发送')
  await screen.back()
  restoreConnection()
  screen.platform.sockets.close()
  screen.reply('/message/list/*/50', () => new Promise(() => {}), { once: true })
  nav.push(CHAT)
  await vi.advanceTimersByTimeAsync(16_000)
  expect(storedMessages(screen.platform).at(-1)).toBe('收到请回')
})

test('a chat opened without a connection loads by itself later, without further toasts', async () => {
  let restoreConnection = () => {}
  const screen = await openPage(CHAT, { before: ({ cut }) => (restoreConnection = cut()) })
  await screen.see('加载失败，点击重试')
  const toastsBefore = screen.toasts()
  await screen.wait(10_000)
  restoreConnection()
  for (let seconds = 0; seconds < 20; seconds += 1) await screen.wait(1000)
  await screen.see('还有什么需要尽管说～')
  expect(screen.text()).not.toContain('加载失败')
  expect(screen.toasts()).toEqual(toastsBefore)
})

test('a chat that is opened twice shows every message on both pages', async () => {
  const screen = await openChat()
  await screen.wait(4000)
  await screen.tap('店铺')
  await screen.wait(1000)
  nav.push(CHAT)
  await screen.wait(4000)
  for (const text of ['一', '二', '三']) {
    await screen.type('请输入内容', text)
    await screen.tap('发送')
    await screen.wait(4000)
  }
  expect(shownMessages(screen).slice(-3)).toEqual(['一', '二', '三'])
  await screen.back()
  await screen.back()
  await screen.wait(2000)
  expect(shownMessages(screen).slice(-3)).toEqual(['一', '二', '三'])
})

test.each([
  ['在吗', '在吗，这件什么时候发货'],
  ['要11号', '要12号'],
])('does not confuse “%s”, sent from another phone, with the lost message “%s”', async (other, lost) => {
  const screen = await openChat()
  const restoreConnection = breakConnection()
  await screen.type('请输入内容', lost)
  await screen.tap('发送')
  deliver(screen.platform, buyer, seller, 1, other)
  restoreConnection()
  screen.platform.sockets.close()
  for (let seconds = 0; seconds < 10; seconds += 1) await screen.wait(1000)
  expect(storedMessages(screen.platform).slice(-2)).toEqual([other, lost])
  expect(shownMessages(screen).slice(-2)).toEqual([other, lost])
})

test('messages that arrive while another page covers the chat stay unread until the user returns', async () => {
  const screen = await openChat()
  const unread = () => screen.platform.db(messages).count({ receiver: demoUser.buyer, sender: 1, senderType: 2, isRead: false })
  await screen.tap('店铺')
  deliver(screen.platform, seller, buyer, 1, '颜色只剩一件，要留吗？')
  await screen.wait(4000)
  expect(unread()).toBe(1)
  await screen.back()
  await screen.see('颜色只剩一件，要留吗？')
  expect(unread()).toBe(0)

  screen.fail('/message/received', { once: true })
  deliver(screen.platform, seller, buyer, 1, '那我先留着')
  await screen.wait(1000)
  expect(unread()).toBe(1)
  screen.platform.sockets.close()
  await screen.wait(4000)
  expect(unread()).toBe(0)
})

test("a new message marks nothing as read while the history can't be loaded", async () => {
  const platform = createPlatform()
  const unread = () => platform.db(messages).list({ receiver: demoUser.buyer, sender: 1, senderType: 2, isRead: false })
  deliver(platform, seller, buyer, 1, '有货，要留吗？')
  const screen = await openPage(CHAT, { platform, before: ({ reply }) => reply('/message/list/*/50', {}, { status: 500 }) })
  await screen.wait(200)
  deliver(platform, seller, buyer, 1, '还在吗？')
  await screen.see('还在吗？')
  await screen.settle()
  expect(unread().map(({ content }) => content)).toEqual(expect.arrayContaining(['有货，要留吗？', '还在吗？']))
  screen.reply('/message/list/*/50', (_, askPlatform) => askPlatform())
  for (let seconds = 0; seconds < 20; seconds += 2) await screen.wait(2000)
  await screen.see('有货，要留吗？')
  expect(unread()).toEqual([])
})

test('finds a message sent just before the app was closed, even if the history fails to load at first', async () => {
  const platform = createPlatform()
  const frame = { receiverType: '2', receiver: '1', sender: 2, content: '昨天说的', msgType: 1, contentType: 1 }
  const message = { key: 'a', line: 'before', tries: 1, leftAt: Date.now() - 25 * 3600_000, createTime: '2026-12-20 09:00:00', frame }
  const box = { userId: '2', role: '', other: { id: '1', type: '2' }, after: 6, messages: [message] }
  deliver(platform, buyer, seller, 1, '昨天说的')
  const screen = await openPage(CHAT, {
    platform,
    before({ reply }) {
      localStorage.setItem(UNSENT_KEY, JSON.stringify([box]))
      reply('/message/list/*/50', {}, { status: 500 })
    },
  })
  await screen.wait(4000)
  screen.reply('/message/list/*/50', (_, askPlatform) => askPlatform())
  for (let seconds = 0; seconds < 20; seconds += 2) await screen.wait(2000)
  expect(shownMessages(screen).filter((text) => text === '昨天说的')).toHaveLength(1)
  expect(screen.query('[aria-label=未发送]')).toBeNull()
})

test('a message deleted on the server does not come back as the newest one', async () => {
  const screen = await openChat()
  for (const text of ['一', '二']) deliver(screen.platform, seller, buyer, 1, text)
  await screen.wait(4000)
  screen.platform.db(messages).removeAll(({ content }) => content === '一')
  await sleepAndWake()
  await screen.wait(4000)
  expect(shownMessages(screen).at(-1)).toBe('二')
})

test('a chat below another page requests nothing when it reconnects, and is up to date on return', async () => {
  const screen = await openChat()
  await screen.type('请输入内容', '晚上好')
  screen.platform.sockets.close()
  await screen.tap('发送')
  await screen.tap('店铺')
  await screen.wait(5000)
  const countRequests = () => screen.sent.filter(({ path }) => path.endsWith('/50')).length
  const before = countRequests()
  for (let times = 0; times < 3; times += 1) {
    screen.platform.sockets.close()
    await screen.wait(10_000)
  }
  expect(countRequests()).toBe(before)
  nav.push(CHAT)
  await screen.wait(500)
  await screen.tap('发送')
  await screen.wait(4000)
  await screen.back()
  await screen.back()
  await screen.wait(100)
  expect(shownMessages(screen).filter((text) => text === '晚上好')).toHaveLength(1)
  expect(screen.query<HTMLTextAreaElement>('textarea')!.value).toBe('')
})

test('a reminder to ship only counts once it has reached the shop', async () => {
  const screen = await openPage('/pagesA/orderDetail/index?ids=1004')
  await screen.wait(4000)
  const restoreConnection = breakConnection()
  await screen.tap('催发货')
  await screen.wait(8000)
  await screen.see('提醒还未送达')
  restoreConnection()
  screen.platform.sockets.close()
  for (let seconds = 0; seconds < 10; seconds += 1) await screen.wait(1000)
  await screen.tap('催发货')
  await screen.see('提醒发货成功')
  expect(screen.platform.db(messages).list(({ content }) => content.includes('还没有发货'))).toHaveLength(1)
})

test('asks only once to sign in again after the login has expired', async () => {
  const screen = await openPage('/pages/index/index')
  await screen.wait(4000)
  screen.reply('/message/list/*/50', { code: 401 })
  nav.push(CHAT)
  await screen.see('登录状态已过期')
  await screen.tap('取消')
  for (let seconds = 0; seconds < 20; seconds += 2) await screen.wait(2000)
  expect(screen.text()).not.toContain('登录状态已过期')
})

test('refuses a text that is too long, and keeps it in the field', async () => {
  const screen = await openChat()
  const text = '长'.repeat(20_001)
  await screen.type('请输入内容', text)
  await screen.tap('发送')
  expect(screen.toasts()).toEqual(['最多可发送20000字，现在有20001字，请分几次发送'])
  expect(screen.query<HTMLTextAreaElement>('textarea')!.value).toBe(text)
  await screen.type('请输入内容', text.slice(1))
  await screen.tap('发送')
  await vi.waitFor(() => expect(storedMessages(screen.platform).at(-1)).toBe(text.slice(1)))
})

test('keeps the draft of each conversation until it is sent', async () => {
  const screen = await openPage('/pagesA/message/index')
  const field = () => screen.query<HTMLTextAreaElement>('textarea')!.value
  const reopenChat = async (address: string) => {
    await screen.back()
    nav.push(address)
    await screen.wait(200)
  }
  nav.push(CHAT)
  await screen.wait(200)
  await screen.type('请输入内容', '这件还有')
  const other = CHAT.replace('receiver=1', 'receiver=3')
  await reopenChat(other)
  expect(field()).toBe('')
  await screen.type('请输入内容', '几点开门')
  await reopenChat(CHAT)
  expect(field()).toBe('这件还有')
  await screen.tap('发送')
  await reopenChat(CHAT)
  expect(field()).toBe('')
  await reopenChat(other)
  expect(field()).toBe('几点开门')
})

test('the goods that the chat is about can be sent as a card', async () => {
  const screen = await openChat('&isStore=true&isAgent=false&id=7&prodName=50%25 A%26B&price=129&pic=/a.png')
  await screen.see('以下为新消息')
  await screen.tap('发送链接')
  await screen.settle()
  const card = screen.platform.db(messages).list({ contentType: 6 }).at(-1)!
  expect(JSON.parse(card.content)).toEqual({ id: '7', prodName: '50% A&B', price: '129', pic: '/a.png', isAgent: 'false' })
  await screen.tap('去购买')
  await screen.settle()
  expect(screen.route()).toEqual({ path: '/pages/commodity/index', query: { ids: '7' } })
})

test('adds older pages on top without duplicates, and a damaged card does not affect other messages', async () => {
  const platform = createPlatform()
  platform.db(messages).removeAll(() => true)
  for (let number = 1; number <= 60; number += 1) deliver(platform, seller, buyer, 1, `消息${number}`)
  deliver(platform, seller, buyer, 5, '{不是JSON')
  const screen = await openChat('', platform)
  expect(shownMessages(screen)).toHaveLength(50)
  expect(shownMessages(screen).at(-1)).toBe('此消息无法显示')
  deliver(platform, seller, buyer, 1, '新的')
  await screen.see('新的')
  screen.query('.chat-messages')!.dispatchEvent(new Event('scroll'))
  await screen.see('消息1')
  await screen.settle()
  expect(shownMessages(screen)).toHaveLength(62)
  expect(new Set(shownMessages(screen)).size).toBe(62)
})

test('older pages repeat nothing after many sent messages, which have no id yet', async () => {
  const platform = createPlatform()
  platform.db(messages).removeAll(() => true)
  for (let number = 1; number <= 80; number += 1) deliver(platform, seller, buyer, 1, `消息${number}`)
  const screen = await openChat('', platform)
  // Waits for the check for missed messages, which follows every connection.
  await screen.wait(600)
  for (let number = 1; number <= 55; number += 1) {
    await screen.type('请输入内容', `我的${number}`)
    await screen.tap('发送')
    await screen.settle()
  }
  for (const text of ['消息30', '消息1']) {
    screen.query('.chat-messages')!.dispatchEvent(new Event('scroll'))
    await screen.see(text)
    await screen.settle()
  }
  const all = [...Array.from({ length: 80 }, (_, at) => `消息${at + 1}`), ...Array.from({ length: 55 }, (_, at) => `我的${at + 1}`)]
  expect(shownMessages(screen)).toEqual(all)
})

test('loses nothing when many messages arrive while the history is being reloaded', async () => {
  const platform = createPlatform()
  platform.db(messages).removeAll(() => true)
  const all: string[] = []
  function receiveMessages(count: number) {
    for (let number = 0; number < count; number += 1) deliver(platform, seller, buyer, 1, all[all.push(`消息${all.length + 1}`) - 1]!)
  }
  receiveMessages(30)
  const screen = await openChat('', platform)
  await screen.wait(4000)
  platform.sockets.close()
  receiveMessages(70)
  const { fetch } = window
  vi.stubGlobal('fetch', (url: string, options: RequestInit) => {
    if (url.includes('/message/list/2/') && all.length === 100) receiveMessages(60)
    return fetch(url, options)
  })
  await screen.wait(5000)
  expect(shownMessages(screen)).toEqual(all)
})

test('shows the goods below the history, even if that only loads on a retry', async () => {
  const screen = await openPage(`${CHAT}&isStore=true&id=7&prodName=篮球`, {
    before: ({ reply }) => reply('/message/list/*', {}, { status: 500, once: true }),
  })
  await screen.tap('加载失败，点击重试')
  await screen.see(/还有什么需要尽管说～[^]*以下为新消息[^]*篮球/)
})

test.each([
  ['isNormalOrder=true&isAgentOrder=false', '/pagesA/orderDetail/index', { ids: '7' }],
  ['isNormalOrder=true&isTakeoutStore=true', '/pagesA/takeout/order/detail', { orderId: '7' }],
  ['isNormalOrder=true&isLifeServiceStore=true', '/pagesA/lifeServices/order/detail', { orderId: '7' }],
  ['isNormalOrder=false&isAgentOrder=true', '/pagesA/agent/orderDetail', { orderNumber: 'D7' }],
])('opens the order that the chat is about: %s', async (kind, path, query) => {
  const order = { orderId: 7, orderNumber: 'D7', skuName: '一斤茶', skuPrice: 12, skuPic: '', skuNum: 3, createTime: '2026-05-01 08:00:00' }
  const screen = await openChat(`&${kind}&orderList=${JSON.stringify([order])}`)
  await screen.see(/一斤茶[^]*￥12[^]*共3件[^]*D7[^]*2026-05-01 08:00:00/)
  await screen.tap('一斤茶')
  expect(screen.route()).toEqual({ path, query })
})

test('an order is picked and sent as a card', async () => {
  const screen = await openChat()
  await screen.tap('更多')
  await screen.tap('订单')
  await screen.see('选择您要咨询的订单')
  await screen.settle()
  await screen.tap('发送')
  await screen.settle()
  const card = screen.platform.db(messages).list({ contentType: 5 }).at(-1)!
  expect(Object.keys(JSON.parse(card.content))).toEqual(['orderNumber', 'skuName', 'skuPrice', 'skuPic', 'skuNum', 'createTime'])
})

test('the card of a takeout order shows when the order was placed', async () => {
  const goods = { prodName: '番茄牛腩饭', skuName: '大份', skuPrice: 32, skuPic: '/a.png', skuNum: 3 }
  const line = { id: 71, createTime: '2026-12-21 00:00:00', goodsInfo: JSON.stringify(goods) }
  const order = { id: 7, orderNumber: 'W7', createTime: '2026-12-20 12:05:00', orderChildList: [line] }
  const screen = await openPage('/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=5&isTakeoutStore=true', {
    before: ({ reply }) => reply('/takeout/order/list', { code: 200, rows: [order], total: 1 }),
  })
  await screen.wait(200)
  await screen.tap('更多')
  await screen.tap('订单')
  await screen.see('番茄牛腩饭')
  await screen.tap('发送')
  const { prodName: _, ...card } = goods
  await vi.waitFor(() =>
    expect(JSON.parse(screen.platform.db(messages).list({ contentType: 5 }).at(-1)!.content)).toEqual({
      orderNumber: 'W7',
      ...card,
      createTime: '2026-12-20 12:05:00',
    }),
  )
})

describe('the inbox', () => {
  test.each([
    ['/pagesA/message/index', 5],
    // The short-video section only counts chats.
    ['/pagesA/live/message/index', 3],
  ])('%s shows the unread count, moves a conversation with a new message to the top, and marks all as read', async (page, unread) => {
    const screen = await openPage(page)
    await screen.see(`消息（${unread}）`)
    await screen.wait(200)
    deliver(screen.platform, { type: 2, id: 3 }, buyer, 1, '您的手机已发出')
    deliver(screen.platform, { type: 1, id: 7 }, buyer, 1, '认识一下')
    await screen.see('认识一下')
    expect(screen.queryAll('.conversation b').map((name) => name.textContent)).toHaveLength(4)
    expect(screen.query('.conversation')!.textContent).toMatch(/^1\S+\d\d:\d\d认识一下$/)
    await screen.see(`消息（${unread + 2}）`)
    await screen.tap('全部已读')
    await screen.see('消息（0）')
  })

  test('adds one row for a new sender, even if several messages arrive while the name is loading', async () => {
    const screen = await openPage('/pagesA/message/index')
    await screen.see('吴一帆')
    const frame = JSON.stringify({ sender: 9, senderType: 1, msgType: 1, contentType: 1, content: '你好' })
    bus.emit('receiveMsg', frame)
    bus.emit('receiveMsg', frame)
    bus.emit('receiveMsg', 'no JSON')
    // A message from a live room, and a picture.
    bus.emit('receiveMsg', JSON.stringify({ sender: 5, senderType: 1, msgType: 4, contentType: 1, content: '进来了' }))
    bus.emit('receiveMsg', JSON.stringify({ sender: 5, senderType: 1, msgType: 1, contentType: 2, content: '/a.png' }))
    await screen.see('消息（7）')
    await screen.settle()
    expect(screen.text()).toContain('消息（7）')
    expect(screen.queryAll('.conversation')).toHaveLength(4)
  })

  test('a failed request only affects its own row, and one tap loads whatever is missing', async () => {
    const ids = Array.from({ length: 15 }, (_, at) => at + 1)
    const lost = [3, 12]
    let restoreConnection = () => {}
    const screen = await openPage('/pagesA/message/index', {
      before({ reply, fail }) {
        reply('/message/contact/list', { code: 200, data: ids.map((id) => ({ id, type: 1, name: `好友${id}`, avartar: '' })) })
        reply('/message/list/1/1', ({ body }) => {
          if (lost.includes(Number(body.receiver))) throw new TypeError('Failed to fetch')
          return { code: 200, total: 1, rows: [{ contentType: 1, content: `第${body.receiver}句`, createTime: '2024-03-05 09:05:00' }] }
        })
        fail('/message/unreceived')
        restoreConnection = () => {
          lost.length = 0
          reply('/message/unreceived', {
            code: 200,
            data: [
              // A shop with the same id as a friend.
              { sender: 12, senderType: 2, num: 4 },
              { sender: 12, senderType: 1, num: 7 },
            ],
          })
        }
      },
    })
    const words = () => screen.queryAll('.conversation').map((row) => /第\d+句/.exec(row.textContent!)?.[0])
    expect(words()).toEqual(ids.map((id) => ([3, 12].includes(id) ? undefined : `第${id}句`)))
    expect(screen.text()).not.toContain('消息（')

    restoreConnection()
    const before = screen.sent.length
    await screen.tap('加载失败，点击重试')
    expect(words()).toEqual(ids.map((id) => `第${id}句`))
    await screen.see('消息（9）')
    expect(screen.sent.slice(before).map(({ path, body }) => [path, body?.receiver])).toEqual([
      ['/message/unreceived', undefined],
      ['/message/list/1/1', 3],
      ['/message/list/1/1', 12],
    ])
    expect(screen.text()).not.toContain('重试')
  })

  test('shows messages on return that arrived while the phone was asleep or offline', async () => {
    const screen = await openPage('/pagesA/message/index')
    await screen.wait(200)
    const lostFrames = vi.spyOn(screen.platform.sockets, 'sendTo').mockReturnValue(false)
    deliver(screen.platform, seller, buyer, 1, '您睡着了吗？')
    await sleepAndWake()
    await screen.see('您睡着了吗？')
    await screen.see('消息（6）')
    deliver(screen.platform, seller, buyer, 1, '有信号了吗？')
    lostFrames.mockRestore()
    bus.emit('netWorkStatusChange', true)
    await screen.see('有信号了吗？')
    await screen.see('消息（7）')
  })

  test('does not call the inbox empty after it failed to reload', async () => {
    const screen = await openPage('/pagesA/message/index', { as: 'seller' })
    await screen.see('暂无消息')
    screen.fail('/message/contact/list', { once: true })
    vi.spyOn(screen.platform.sockets, 'sendTo').mockReturnValueOnce(false)
    deliver(screen.platform, buyer, { type: 1, id: demoUser.seller }, 1, '醒了吗？')
    await sleepAndWake()
    await screen.see('加载失败，点击重试')
    expect(screen.text()).not.toContain('暂无消息')
    await screen.tap('加载失败，点击重试')
    await screen.see('醒了吗？')
    expect(screen.text()).not.toContain('重试')
  })

  test('shows messages that arrived while disconnected once the connection is back', async () => {
    const screen = await openPage('/pagesA/message/index')
    await screen.wait(200)
    // Only the message connection closes. The phone itself stays online.
    closeSocket()
    deliver(screen.platform, { type: 1, id: 7 }, buyer, 1, '认识一下')
    await screen.wait(1500)
    await screen.see('消息（6）')
    expect(screen.query('.conversation')!.textContent).toMatch(/^1\S+\d\d:\d\d认识一下$/)
  })

  test('counts a message that arrives while the unread messages are being counted', async () => {
    const screen = await openPage('/pagesA/message/index')
    await screen.wait(200)
    let answer = () => {}
    const count = async (_: unknown, askPlatform: () => Promise<Response>) => {
      const counted = await askPlatform()
      await new Promise<void>((resolve) => (answer = resolve))
      return counted
    }
    screen.reply('/message/unreceived', count, { once: true })
    await sleepAndWake()
    await vi.waitFor(() => expect(screen.sent.to('/message/unreceived')).toHaveLength(2))
    deliver(screen.platform, seller, buyer, 1, '您醒了吗？')
    await screen.see('您醒了吗？')
    answer()
    await screen.settle()
    expect(screen.text()).toContain('消息（6）')
    expect(screen.query('.conversation')!.textContent).toMatch(/^3\S+\d\d:\d\d您醒了吗？$/)
  })

  test('loads the latest messages of 100 conversations from the top, and pauses while another page is open', async () => {
    const ids = Array.from({ length: 100 }, (_, at) => at + 1)
    const asked: number[] = []
    const answers: (() => void)[] = []
    const answerAll = () => answers.splice(0).forEach((answer) => answer())
    const words = (id: number) => ({
      code: 200,
      total: 1,
      rows: [{ contentType: 1, content: `第${id}句`, createTime: '2024-03-05 09:05:00' }],
    })

    const screen = await openPage('/pages/mine/index')
    screen.reply('/message/contact/list', { code: 200, data: ids.map((id) => ({ id, type: 1, name: `好友${id}`, avartar: '' })) })
    screen.reply('/message/unreceived', { code: 200, data: [{ sender: 100, senderType: 1, num: 7 }] })
    screen.reply('/message/list/1/1', ({ body }) => {
      asked.push(Number(body.receiver))
      return new Promise((resolve) => answers.push(() => resolve(words(body.receiver))))
    })
    nav.push('/pagesA/live/message/index')
    await screen.see('消息（7）')
    expect(asked).toEqual(ids.slice(0, 10))
    answerAll()
    await screen.see('第10句')
    await vi.waitFor(() => expect(asked).toEqual(ids.slice(0, 20)))

    nav.push('/pagesA/mine/dataDisclosure')
    answerAll()
    await screen.settle()
    expect(asked).toHaveLength(20)

    screen.reply('/message/list/1/1', ({ body }) => words(body.receiver))
    await screen.back()
    const shown = screen.queryAll('.conversation').map((row) => row.querySelector('.one-line:last-child')!.textContent)
    expect(shown).toEqual(ids.map((id) => `第${id}句`))
  })

  test('skips a damaged notice, and shows a case as cancelled if its step is not a string', async () => {
    const notice = (id: number) => {
      const content = JSON.stringify({ orderId: id, refund: `退款${id}`, serveSchedule: id === 1 ? 4 : '4' })
      return { id, msgType: 3, createTime: '2024-03-05 09:05:00', content: id === 2 ? '{坏' : content }
    }
    const ids = Array.from({ length: 11 }, (_, index) => index + 1)
    const screen = await openPage('/pagesA/message/index', {
      before: ({ reply }) => {
        reply('/message/list/1/10', { code: 200, rows: ids.slice(0, 10).map(notice), total: 11 })
        reply('/message/list/2/10', { code: 200, rows: ids.slice(10).map(notice), total: 11 })
      },
    })
    await screen.tap('售后')
    await screen.scrollToEnd()
    await screen.see('退款11')
    const steps = screen.queryAll('.notice').map((card) => /售后进度：(.*)$/.exec(card.textContent!)![1])
    expect(steps).toEqual(['取消', ...Array.from({ length: 9 }, () => '商家处理')])
  })

  test.each([
    ['物流', '圆通速递|中通快递|顺丰速运'],
    ['售后', '售后进度'],
    ['系统通知', '关注了你'],
  ])('lists the notices of %s', async (tab, text) => {
    const screen = await openPage('/pagesA/message/index')
    const marks = () => screen.queryAll('[role=tab] i').map(({ parentElement }) => parentElement!.textContent!.trim())
    expect(marks()).toEqual([expect.stringMatching(/^系统通知\d+$/)])
    await screen.tap(tab)
    await screen.see(new RegExp(text))
    expect(marks()).toHaveLength(tab === '系统通知' ? 0 : 1)
  })
})

test('a chat undoes the scrolling of the iPhone keyboard, but only for its own field', async () => {
  const viewport = Object.assign(new EventTarget(), { height: innerHeight, scale: 1 })
  vi.stubGlobal('visualViewport', viewport)
  const scrollSpy = vi.spyOn(window, 'scrollTo').mockImplementation(() => {})
  const screen = await openChat()
  const padding = () => screen.query('.chat-room')!.style.paddingBottom
  async function type(placeholder: string) {
    screen.query(`[placeholder=${placeholder}]`)!.focus()
    viewport.height = innerHeight - 300
    // Some iPhones scroll the page before the first event, some before the second.
    for (const event of ['resize', 'scroll']) viewport.dispatchEvent(new Event(event))
    await screen.settle()
  }
  await type('请输入内容')
  expect([padding(), scrollSpy.mock.calls]).toEqual(['300px', Array(2).fill([0, 0])])

  // The iPhone reports that the keyboard is closing before it knows the new height.
  screen.query('textarea')!.blur()
  viewport.dispatchEvent(new Event('resize'))
  await screen.settle()
  expect(padding()).toBe('0px')

  nav.push('/pagesA/mine/editorAddress')
  await screen.see('详细地址')
  scrollSpy.mockClear()
  await type('请填写详细地址')
  expect(scrollSpy).not.toHaveBeenCalled()
})

test.each([
  ['2024-03-05 09:05:00', '09:05'],
  ['2024-03-04 09:05:00', '昨天 09:05'],
  ['2024-01-03 09:05:00', '01-03 09:05'],
  ['2023-12-31 09:05:00', '2023-12-31  09:05'],
])('the time %s is labelled %s', (time, label) => expect(chatTimeLabel(time, new Date(2024, 2, 5, 12))).toBe(label))

test.each([
  [0, "0''", 130],
  [59, "59''", 395.5],
  [60, "1'00''", 400],
  [75, "1'15''", 400],
])('a voice message of %s s shows %s and is %s wide', (seconds, label, width) => {
  expect([voiceDurationLabel(seconds), voiceBubbleWidth(seconds)]).toEqual([label, width])
})
