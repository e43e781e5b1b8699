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
  // The connection takes frames a moment after it has opened.
  await screen.wait(200)
  return screen
}

/** The same records for an app that starts anew: what ends with the app before leaves them alone. */
const reopen = (platform: Platform): Platform => Object.assign(Object.create(platform) as Platform, { close: () => {} })

/** What was said, from the top. */
const said = (screen: Screen) => screen.queryAll('.chat-row').map((row) => row.textContent?.trim())
const stored = (platform: Platform) =>
  platform
    .db(messages)
    .list((row) => row.receiver === 1 || row.sender === 1)
    .map(({ content }) => content)

test('a typed message goes out and is kept; the answer comes in, is marked read, and stands last', async () => {
  const screen = await openChat()
  const frames: string[] = []
  screen.platform.sockets.onFrame((frame) => frames.push(JSON.stringify(frame)))
  await screen.type('请输入内容', '在吗')
  await screen.tap('发送')
  await screen.settle()
  expect(frames).toEqual(['{"receiverType":"2","receiver":"1","sender":2,"content":"在吗","msgType":1,"contentType":1}'])
  expect(said(screen).at(-1)).toBe('在吗')
  expect(stored(screen.platform).at(-1)).toBe('在吗')

  deliver(screen.platform, seller, buyer, 1, '在的')
  deliver(screen.platform, { type: 1, id: 1 }, buyer, 1, '我是用户1，不是店铺1')
  await screen.see('在的')
  await screen.settle()
  expect(said(screen).at(-1)).toBe('在的')
  // Who hears the screen is told who has said it.
  expect(notices.textContent).toBe('林夏的生活馆：在的')
  expect(screen.sent.last('/message/received')?.body).toEqual({ sender: { sender: '1', senderType: '2' }, msgType: 1, all: false })
})

test('a word that is still being composed goes out with the others, and leaves the field', async () => {
  const screen = await openChat()
  const field = screen.query<HTMLTextAreaElement>('textarea')!
  field.dispatchEvent(new Event('compositionstart'))
  field.value = '你好ma'
  field.dispatchEvent(new Event('input'))
  await screen.tap('发送')
  await screen.settle()
  expect([said(screen).at(-1), field.value]).toEqual(['你好ma', ''])
})

test('each side has its own face, and a voice message plays and stops', async () => {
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
  // The phone stops it, too, as when headphones are pulled out.
  await screen.tap('播放语音')
  ;(play.mock.contexts[1] as HTMLAudioElement).dispatchEvent(new Event('pause'))
  await screen.tap('播放语音')
  expect(play).toHaveBeenCalledTimes(3)
  vi.restoreAllMocks()
})

test('while the line is down a text stays in its field; afterwards nothing is missing and nothing twice', async () => {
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

  // The next connection comes after a second.
  await screen.wait(1200)
  await screen.see('断线时的回复')
  await screen.tap('发送')
  await vi.waitFor(() => expect(said(screen).slice(-3)).toEqual(['第一条', '断线时的回复', '第二条']))
  expect(stored(platform).slice(-3)).toEqual(['第一条', '断线时的回复', '第二条'])
})

test('a picture that was uploaded goes out, though the line has broken meanwhile', async () => {
  const screen = await openChat()
  await screen.tap('更多')
  await screen.tap('相册')
  await screen.tap('照片')
  screen.platform.sockets.close()
  await screen.pick(makePicture('篮球'))
  await vi.waitFor(() => expect(screen.platform.db(messages).list({ contentType: 2 })).toHaveLength(1), 5000)
})

test('who sends a file that a gateway finds too large hears that, and not to try again', async () => {
  const screen = await openChat()
  screen.reply('/file/upload', () => new Response('<html>', { status: 413 }))
  for (const step of ['更多', '相册', '照片']) await screen.tap(step)
  await screen.pick(makePicture('篮球'))
  expect(screen.toasts()).toEqual(['文件太大，请换一个小一点的'])
})

test.each([
  ['Android', ['camera', 'microphone']],
  ['iPhone', ['microphone']],
])('%s is asked for %s, and a refusal keeps nobody else from the picker', async (userAgent, expected) => {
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

/** From now on frames get lost, though the line seems to stand. The returned function ends that. */
function breakLine() {
  const send = vi.spyOn(WebSocket.prototype, 'send').mockImplementation(() => {})
  return () => send.mockRestore()
}
const KEPT = 'unsentMessages'

describe('a message sent into a dying line', () => {
  test.each(['the page is left', 'the app is restarted'])('arrives once, though %s', async (how) => {
    const platform = createPlatform()
    const screen = await openChat('', platform)
    const mend = breakLine()
    await screen.type('请输入内容', '收到请回')
    await screen.tap('发送')
    expect(said(screen).at(-1)).toBe('收到请回')
    expect(stored(platform)).not.toContain('收到请回')

    if (how === 'the page is left') {
      await screen.tap('店铺')
      await screen.back()
      await screen.back()
      mend()
      platform.sockets.close()
    } else {
      const kept = localStorage.getItem(KEPT)!
      mend()
      await openPage('/pages/index/index', { platform: reopen(platform), before: () => localStorage.setItem(KEPT, kept) })
    }
    await vi.waitFor(() => expect(stored(platform).filter((text) => text === '收到请回')).toHaveLength(1), 5000)

    platform.sockets.close()
    await screen.wait(1200)
    await vi.waitFor(() => expect(localStorage.getItem(KEPT)).toBeNull(), 5000)
    expect(stored(platform).filter((text) => text === '收到请回')).toHaveLength(1)
  })

  test('waits for its own user', async () => {
    const platform = createPlatform()
    const screen = await openChat('', platform)
    const mend = breakLine()
    await screen.type('请输入内容', '只由我说')
    await screen.tap('发送')
    const kept = localStorage.getItem(KEPT)!
    mend()
    const other = await openPage(CHAT, { platform: reopen(platform), as: 'new', before: () => localStorage.setItem(KEPT, kept) })
    await other.wait(1200)
    expect(platform.db(messages).list({ content: '只由我说' })).toEqual([])
    expect(localStorage.getItem(KEPT)).toBe(kept)
  })
})

test('a line that is dead without a sign is replaced, and the message goes out', async () => {
  const screen = await openChat()
  const mend = breakLine()
  await screen.type('请输入内容', '听得到吗')
  await screen.tap('发送')
  mend()
  await screen.wait(20_000)
  expect(stored(screen.platform).at(-1)).toBe('听得到吗')
  expect(said(screen).filter((text) => text === '听得到吗')).toHaveLength(1)
})

test('what the server does not take is shown as not sent, and can be sent again', async () => {
  const message = {
    key: 'a', line: 'before', tries: 3, leftAt: Date.now(), createTime: '2026-12-20 09:00:00',
    frame: { receiverType: '2', receiver: '1', sender: 2, content: '被拒绝的', msgType: 1, contentType: 1 },
  } // prettier-ignore
  const box = { userId: '2', role: '', other: { id: '1', type: '2' }, after: 6, messages: [message] }
  const address = `${CHAT}&isStore=true&id=7&prodName=篮球`
  const screen = await openPage(address, { before: () => localStorage.setItem(KEPT, JSON.stringify([box])) })
  await vi.waitFor(() => expect(screen.query('[aria-label=未发送]')).toBeTruthy(), 5000)
  await screen.tap('未发送')
  await screen.tap('重新发送')
  await vi.waitFor(() => expect(stored(screen.platform).at(-1)).toBe('被拒绝的'))
  expect(screen.query('[aria-label=未发送]')).toBeNull()
  expect(said(screen).filter((text) => text === '被拒绝的')).toHaveLength(1)
  await screen.see('发送链接')
})

test('a message whose words the server changes has arrived, whatever its clock says', async () => {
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
  expect(stored(screen.platform).filter((text) => text.startsWith('便宜点'))).toEqual(['便宜点 ***'])
  expect(localStorage.getItem(KEPT)).toBeNull()
})

test.each([
  ['an error', () => new Response('<html>', { status: 502 }), ['系统接口502异常']],
  ['a warning', { code: 900 }, []],
])('while the server has %s in place of the history, messages go out once', async (_, reply, toasts) => {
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
  expect(stored(screen.platform).slice(-2)).toEqual(['一', '二'])
  expect(screen.toasts()).toEqual(toasts)
})

test('while another tab looks after a lost message, this one does not send it, too', async () => {
  const screen = await openChat()
  const { length } = stored(screen.platform)
  const mend = breakLine()
  await screen.type('请输入内容', '收到请回')
  await screen.tap('发送')
  mend()
  screen.platform.sockets.close()
  let isOtherOpen = true
  screen.reply('/message/list/*/50', (_, askPlatform) => {
    const boxes = JSON.parse(localStorage.getItem(KEPT) ?? '[]') as object[]
    if (isOtherOpen) localStorage.setItem(KEPT, JSON.stringify(boxes.map((box) => ({ ...box, look: 'of the other tab' }))))
    return askPlatform()
  })
  for (let seconds = 0; seconds < 8; seconds += 1) await screen.wait(1000)
  expect(stored(screen.platform)).toHaveLength(length)
  isOtherOpen = false
  for (let seconds = 0; seconds < 4; seconds += 1) await screen.wait(1000)
  expect(stored(screen.platform).slice(length)).toEqual(['收到请回'])
})

test('a phone whose clock is set back sends what got lost before', async () => {
  const screen = await openChat()
  await screen.wait(4000)
  const mend = breakLine()
  await screen.type('请输入内容', '几点发货')
  await screen.tap('发送')
  mend()
  vi.setSystemTime(Date.now() - 600_000)
  screen.platform.sockets.close()
  for (let seconds = 0; seconds < 10; seconds += 1) await screen.wait(1000)
  expect(stored(screen.platform).filter((text) => text === '几点发货')).toHaveLength(1)
})

test('a question to the history that hangs does not hold up a message for long', async () => {
  const screen = await openChat()
  const mend = breakLine()
  await screen.type('请输入内容', '收到请回')
  await screen.tap('发送')
  await screen.back()
  mend()
  screen.platform.sockets.close()
  screen.reply('/message/list/*/50', () => new Promise(() => {}), { once: true })
  nav.push(CHAT)
  await vi.advanceTimersByTimeAsync(16_000)
  expect(stored(screen.platform).at(-1)).toBe('收到请回')
})

test('a chat opened while nothing gets through heals by itself, without a word', async () => {
  let mend = () => {}
  const screen = await openPage(CHAT, { before: ({ cut }) => (mend = cut()) })
  await screen.see('加载失败，点击重试')
  const told = screen.toasts()
  await screen.wait(10_000)
  mend()
  for (let seconds = 0; seconds < 20; seconds += 1) await screen.wait(1000)
  await screen.see('还有什么需要尽管说～')
  expect(screen.text()).not.toContain('加载失败')
  expect(screen.toasts()).toEqual(told)
})

test('a chat opened once more from the shop keeps all that is said in it, and so does the one below', async () => {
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
  expect(said(screen).slice(-3)).toEqual(['一', '二', '三'])
  await screen.back()
  await screen.back()
  await screen.wait(2000)
  expect(said(screen).slice(-3)).toEqual(['一', '二', '三'])
})

test.each([
  ['在吗', '在吗，这件什么时候发货'],
  ['要11号', '要12号'],
])('“%s”, said on the person’s other phone, is not taken for “%s” that got lost here', async (other, lost) => {
  const screen = await openChat()
  const mend = breakLine()
  await screen.type('请输入内容', lost)
  await screen.tap('发送')
  deliver(screen.platform, buyer, seller, 1, other)
  mend()
  screen.platform.sockets.close()
  for (let seconds = 0; seconds < 10; seconds += 1) await screen.wait(1000)
  expect(stored(screen.platform).slice(-2)).toEqual([other, lost])
  expect(said(screen).slice(-2)).toEqual([other, lost])
})

test('what comes while another page covers the chat is unread until the person is back', async () => {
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

test('an answer that comes while the history cannot be had marks nothing as read that nobody saw', async () => {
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

test('what was sent just before the app closed has arrived, though the history cannot be had at first the day after', async () => {
  const platform = createPlatform()
  const frame = { receiverType: '2', receiver: '1', sender: 2, content: '昨天说的', msgType: 1, contentType: 1 }
  const message = { key: 'a', line: 'before', tries: 1, leftAt: Date.now() - 25 * 3600_000, createTime: '2026-12-20 09:00:00', frame }
  const box = { userId: '2', role: '', other: { id: '1', type: '2' }, after: 6, messages: [message] }
  deliver(platform, buyer, seller, 1, '昨天说的')
  const screen = await openPage(CHAT, {
    platform,
    before({ reply }) {
      localStorage.setItem(KEPT, JSON.stringify([box]))
      reply('/message/list/*/50', {}, { status: 500 })
    },
  })
  await screen.wait(4000)
  screen.reply('/message/list/*/50', (_, askPlatform) => askPlatform())
  for (let seconds = 0; seconds < 20; seconds += 2) await screen.wait(2000)
  expect(said(screen).filter((text) => text === '昨天说的')).toHaveLength(1)
  expect(screen.query('[aria-label=未发送]')).toBeNull()
})

test('what the server deletes does not come back as the newest message', async () => {
  const screen = await openChat()
  for (const text of ['一', '二']) deliver(screen.platform, seller, buyer, 1, text)
  await screen.wait(4000)
  screen.platform.db(messages).removeAll(({ content }) => content === '一')
  await sleepAndWake()
  await screen.wait(4000)
  expect(said(screen).at(-1)).toBe('二')
})

test('chats below other pages ask nothing after each new connection; on return they show at once what was said', async () => {
  const screen = await openChat()
  await screen.type('请输入内容', '晚上好')
  screen.platform.sockets.close()
  await screen.tap('发送')
  await screen.tap('店铺')
  await screen.wait(5000)
  const asked = () => screen.sent.filter(({ path }) => path.endsWith('/50')).length
  const before = asked()
  for (let times = 0; times < 3; times += 1) {
    screen.platform.sockets.close()
    await screen.wait(10_000)
  }
  expect(asked()).toBe(before)
  nav.push(CHAT)
  await screen.wait(500)
  await screen.tap('发送')
  await screen.wait(4000)
  await screen.back()
  await screen.back()
  await screen.wait(100)
  expect(said(screen).filter((text) => text === '晚上好')).toHaveLength(1)
  expect(screen.query<HTMLTextAreaElement>('textarea')!.value).toBe('')
})

test('a reminder to ship that a dying line has lost reaches the shop, and only then counts', async () => {
  const screen = await openPage('/pagesA/orderDetail/index?ids=1004')
  await screen.wait(4000)
  const mend = breakLine()
  await screen.tap('催发货')
  await screen.wait(8000)
  await screen.see('提醒还未送达')
  mend()
  screen.platform.sockets.close()
  for (let seconds = 0; seconds < 10; seconds += 1) await screen.wait(1000)
  await screen.tap('催发货')
  await screen.see('提醒发货成功')
  expect(screen.platform.db(messages).list(({ content }) => content.includes('还没有发货'))).toHaveLength(1)
})

test('who stays though the login has ended is asked once, not every few seconds', async () => {
  const screen = await openPage('/pages/index/index')
  await screen.wait(4000)
  screen.reply('/message/list/*/50', { code: 401 })
  nav.push(CHAT)
  await screen.see('登录状态已过期')
  await screen.tap('取消')
  for (let seconds = 0; seconds < 20; seconds += 2) await screen.wait(2000)
  expect(screen.text()).not.toContain('登录状态已过期')
})

test('a text that is too long stays in the field, and the person is told', async () => {
  const screen = await openChat()
  const text = '长'.repeat(20_001)
  await screen.type('请输入内容', text)
  await screen.tap('发送')
  expect(screen.toasts()).toEqual(['最多可发送20000字，现在有20001字，请分几次发送'])
  expect(screen.query<HTMLTextAreaElement>('textarea')!.value).toBe(text)
  await screen.type('请输入内容', text.slice(1))
  await screen.tap('发送')
  await vi.waitFor(() => expect(stored(screen.platform).at(-1)).toBe(text.slice(1)))
})

test('what was typed waits in its own conversation until it is sent', async () => {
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

test('older pages come in front without doubles; a damaged card spoils only itself', async () => {
  const platform = createPlatform()
  platform.db(messages).removeAll(() => true)
  for (let number = 1; number <= 60; number += 1) deliver(platform, seller, buyer, 1, `消息${number}`)
  deliver(platform, seller, buyer, 5, '{不是JSON')
  const screen = await openChat('', platform)
  expect(said(screen)).toHaveLength(50)
  expect(said(screen).at(-1)).toBe('此消息无法显示')
  deliver(platform, seller, buyer, 1, '新的')
  await screen.see('新的')
  screen.query('.chat-messages')!.dispatchEvent(new Event('scroll'))
  await screen.see('消息1')
  await screen.settle()
  expect(said(screen)).toHaveLength(62)
  expect(new Set(said(screen)).size).toBe(62)
})

test('older pages repeat nothing after a long talk, whose own messages have no id yet', async () => {
  const platform = createPlatform()
  platform.db(messages).removeAll(() => true)
  for (let number = 1; number <= 80; number += 1) deliver(platform, seller, buyer, 1, `消息${number}`)
  const screen = await openChat('', platform)
  // The look at what was missed, which follows every connection, is over.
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
  expect(said(screen)).toEqual(all)
})

test('a lively talk that goes on while its pages are read again loses nothing', async () => {
  const platform = createPlatform()
  platform.db(messages).removeAll(() => true)
  const all: string[] = []
  function hear(count: number) {
    for (let number = 0; number < count; number += 1) deliver(platform, seller, buyer, 1, all[all.push(`消息${all.length + 1}`) - 1]!)
  }
  hear(30)
  const screen = await openChat('', platform)
  await screen.wait(4000)
  platform.sockets.close()
  hear(70)
  const { fetch } = window
  vi.stubGlobal('fetch', (url: string, options: RequestInit) => {
    if (url.includes('/message/list/2/') && all.length === 100) hear(60)
    return fetch(url, options)
  })
  await screen.wait(5000)
  expect(said(screen)).toEqual(all)
})

test('the goods stand after the history, also when that comes only at the second try', async () => {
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
])('the order that a chat is about opens: %s', async (kind, path, query) => {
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

test('the card of a takeout order has the time of the order', async () => {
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
    // Beside the short videos it counts the chats alone.
    ['/pagesA/live/message/index', 3],
  ])('%s counts, moves a conversation up with its new text, and marks all read', async (page, unread) => {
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

  test('a frame from a new sender makes one row, however many arrive while he is looked up', async () => {
    const screen = await openPage('/pagesA/message/index')
    await screen.see('吴一帆')
    const frame = JSON.stringify({ sender: 9, senderType: 1, msgType: 1, contentType: 1, content: '你好' })
    bus.emit('receiveMsg', frame)
    bus.emit('receiveMsg', frame)
    bus.emit('receiveMsg', 'no JSON')
    // Of a live room, and a picture.
    bus.emit('receiveMsg', JSON.stringify({ sender: 5, senderType: 1, msgType: 4, contentType: 1, content: '进来了' }))
    bus.emit('receiveMsg', JSON.stringify({ sender: 5, senderType: 1, msgType: 1, contentType: 2, content: '/a.png' }))
    await screen.see('消息（7）')
    await screen.settle()
    expect(screen.text()).toContain('消息（7）')
    expect(screen.queryAll('.conversation')).toHaveLength(4)
  })

  test('one lost answer costs its own row alone, and no figure is made up; one tap brings what is missing', async () => {
    const ids = Array.from({ length: 15 }, (_, at) => at + 1)
    const lost = [3, 12]
    let mend = () => {}
    const screen = await openPage('/pagesA/message/index', {
      before({ reply, fail }) {
        reply('/message/contact/list', { code: 200, data: ids.map((id) => ({ id, type: 1, name: `好友${id}`, avartar: '' })) })
        reply('/message/list/1/1', ({ body }) => {
          if (lost.includes(Number(body.receiver))) throw new TypeError('Failed to fetch')
          return { code: 200, total: 1, rows: [{ contentType: 1, content: `第${body.receiver}句`, createTime: '2024-03-05 09:05:00' }] }
        })
        fail('/message/unreceived')
        mend = () => {
          lost.length = 0
          reply('/message/unreceived', {
            code: 200,
            data: [
              // A shop with the number of a friend.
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

    mend()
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

  test('what has come while the phone slept, or without a line, is there on return', async () => {
    const screen = await openPage('/pagesA/message/index')
    await screen.wait(200)
    const deaf = vi.spyOn(screen.platform.sockets, 'sendTo').mockReturnValue(false)
    deliver(screen.platform, seller, buyer, 1, '您睡着了吗？')
    await sleepAndWake()
    await screen.see('您睡着了吗？')
    await screen.see('消息（6）')
    deliver(screen.platform, seller, buyer, 1, '有信号了吗？')
    deaf.mockRestore()
    bus.emit('netWorkStatusChange', true)
    await screen.see('有信号了吗？')
    await screen.see('消息（7）')
  })

  test('an empty inbox is none any more once a later look at it has failed', async () => {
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

  test('what has come without a connection is there once the next one stands', async () => {
    const screen = await openPage('/pagesA/message/index')
    await screen.wait(200)
    // The line has never been gone for the phone.
    closeSocket()
    deliver(screen.platform, { type: 1, id: 7 }, buyer, 1, '认识一下')
    await screen.wait(1500)
    await screen.see('消息（6）')
    expect(screen.query('.conversation')!.textContent).toMatch(/^1\S+\d\d:\d\d认识一下$/)
  })

  test('a message that comes while the others are being counted is counted, too', async () => {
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

  test('100 conversations: the top ones get their words first, and whoever moves on waits for none of them', async () => {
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

  test('a damaged notice is left out and does not end the list; a step that is no text is a closed case', async () => {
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

test('an iPhone pushes the page up for its keyboard: a chat takes that back for its own field, and for none on a page above it', async () => {
  const viewport = Object.assign(new EventTarget(), { height: innerHeight, scale: 1 })
  vi.stubGlobal('visualViewport', viewport)
  const takeBack = vi.spyOn(window, 'scrollTo').mockImplementation(() => {})
  const screen = await openChat()
  const padding = () => screen.query('.chat-room')!.style.paddingBottom
  async function type(placeholder: string) {
    screen.query(`[placeholder=${placeholder}]`)!.focus()
    viewport.height = innerHeight - 300
    // Some move the page before the one, some before the other.
    for (const event of ['resize', 'scroll']) viewport.dispatchEvent(new Event(event))
    await screen.settle()
  }
  await type('请输入内容')
  expect([padding(), takeBack.mock.calls]).toEqual(['300px', Array(2).fill([0, 0])])

  // It tells that the keyboard goes before it knows the new height.
  screen.query('textarea')!.blur()
  viewport.dispatchEvent(new Event('resize'))
  await screen.settle()
  expect(padding()).toBe('0px')

  nav.push('/pagesA/mine/editorAddress')
  await screen.see('详细地址')
  takeBack.mockClear()
  await type('请填写详细地址')
  expect(takeBack).not.toHaveBeenCalled()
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
])('a voice of %s s reads %s and is %s wide', (seconds, label, width) => {
  expect([voiceDurationLabel(seconds), voiceBubbleWidth(seconds)]).toEqual([label, width])
})
