import { beforeEach, expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { deliver } from '~platform/domains/messages/chat'
import { liveMessages } from '~platform/domains/live/records/roomTalk'
import { messages } from '~platform/domains/messages/records'
import { demoUser } from '~platform/domains/people/records'
import { openPage } from '~test/page'

const CHAT = '/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=2&name=林夏的生活馆'

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
})

function setHidden(isHidden: boolean) {
  Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true })
  document.dispatchEvent(new Event('visibilitychange'))
}

/** A sleeping phone runs no timers. */
function sleep(ms: number) {
  setHidden(true)
  vi.setSystemTime(Date.now() + ms)
  setHidden(false)
}

function changeLine() {
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  window.dispatchEvent(new Event('offline'))
  online.mockRestore()
  window.dispatchEvent(new Event('online'))
}

async function openChat() {
  const screen = await openPage(CHAT)
  await vi.advanceTimersByTimeAsync(3000)
  return screen
}

test.each([
  ['a long sleep', () => sleep(61_000)],
  ['a lost line', changeLine],
])('after %s a dead connection is replaced, and what was said meanwhile is there', async (_, happen) => {
  const { platform, text, settle } = await openChat()
  // Nothing comes any more, though the line seems to stand.
  const deaf = vi.spyOn(platform.sockets, 'sendTo').mockReturnValue(true)
  deliver(platform, { type: 2, id: 1 }, { type: 1, id: demoUser.buyer }, 1, '今天发货')
  deaf.mockRestore()
  happen()
  await vi.advanceTimersByTimeAsync(3000)
  await settle()
  expect(text()).toContain('今天发货')
})

test('what is written right after the return goes out once', async () => {
  const screen = await openChat()
  sleep(61_000)
  await screen.type('请输入内容', '好的')
  await screen.tap('发送')
  await vi.advanceTimersByTimeAsync(5000)
  await screen.settle()
  expect([screen.toasts(), screen.query<HTMLTextAreaElement>('textarea')!.value]).toEqual([[], ''])
  expect(screen.platform.db(messages).count({ content: '好的' })).toBe(1)
  expect(screen.queryAll('.chat-row').filter((row) => row.textContent!.trim() === '好的')).toHaveLength(1)
})

test('what was lost before the sleep goes out before what is written after it', async () => {
  const screen = await openChat()
  const isTyped = (content: string) => ['在吗？', '好的'].includes(content)
  const say = async (text: string) => {
    await screen.type('请输入内容', text)
    await screen.tap('发送')
  }
  const lost = vi.spyOn(WebSocket.prototype, 'send').mockImplementation(() => {})
  await say('在吗？')
  lost.mockRestore()
  sleep(61_000)
  await say('好的')
  await vi.advanceTimersByTimeAsync(5000)
  await screen.settle()
  const sent = screen.platform.db(messages).list(({ content }) => isTyped(content))
  expect(sent.map(({ content }) => content)).toEqual(['在吗？', '好的'])
  const said = screen.queryAll('.chat-row').map((row) => row.textContent!.trim())
  expect(said.filter(isTyped)).toEqual(['在吗？', '好的'])
})

test('a message that waits for the line leaves alone what is typed meanwhile, and is not kept as unsent', async () => {
  const screen = await openPage('/pagesA/message/index')
  const field = () => screen.query<HTMLTextAreaElement>('textarea')!.value
  async function openAndSend() {
    nav.push(CHAT)
    await screen.settle()
    await vi.advanceTimersByTimeAsync(3000)
    sleep(61_000)
    await screen.type('请输入内容', '收到了')
    await screen.tap('发送')
  }
  async function waitForLine() {
    await vi.advanceTimersByTimeAsync(5000)
    await screen.settle()
  }
  await openAndSend()
  await screen.type('请输入内容', '收到了，谢谢')
  await waitForLine()
  expect(field()).toBe('收到了，谢谢')

  await screen.back()
  await openAndSend()
  await screen.type('请输入内容', '东西收到了')
  await waitForLine()
  expect(field()).toBe('东西收到了')
  await screen.type('请输入内容', '')

  await screen.back()
  await openAndSend()
  await screen.back()
  await waitForLine()
  nav.push(CHAT)
  await screen.settle()
  expect([field(), screen.platform.db(messages).count({ content: '收到了' })]).toEqual(['', 3])
})

test.each([
  ['a long sleep', () => sleep(61_000)],
  ['a lost line', changeLine],
])('what is said in a live room right after %s is heard there', async (_, happen) => {
  const screen = await openPage('/pagesA/live/liveDetailPage/index')
  await vi.advanceTimersByTimeAsync(3000)
  happen()
  await screen.tap('说点什么…')
  await screen.type('请输入内容', '还有货吗')
  await screen.tap('发送')
  await vi.advanceTimersByTimeAsync(5000)
  await screen.settle()
  expect(screen.platform.db(liveMessages).count({ content: '还有货吗' })).toBe(1)
  await screen.see('还有货吗')
})

test('the home tells of a message that has come while the phone slept', async () => {
  const { platform, settle, query } = await openPage('/pages/index/index', { as: 'new' })
  await vi.advanceTimersByTimeAsync(3000)
  const hasNews = () => !!query('[aria-label=有未读消息]')
  expect(hasNews()).toBe(false)
  const deaf = vi.spyOn(platform.sockets, 'sendTo').mockReturnValue(true)
  deliver(platform, { type: 2, id: 1 }, { type: 1, id: demoUser.newcomer }, 1, '今天发货')
  deaf.mockRestore()
  setHidden(true)
  await settle()
  setHidden(false)
  await vi.advanceTimersByTimeAsync(3000)
  await settle()
  expect(hasNews()).toBe(true)
})

test.each([
  ['who looks away for a moment keeps the connection', 'buyer', 59_000],
  ['a guest gets none', null, 61_000],
] as const)('%s', async (_, as, ms) => {
  await openPage('/pages/index/index', { as })
  await vi.advanceTimersByTimeAsync(3000)
  const connected = vi.fn()
  bus.on('wsLinkSuccess', connected)
  sleep(ms)
  await vi.advanceTimersByTimeAsync(3000)
  bus.off('wsLinkSuccess', connected)
  expect(connected).not.toHaveBeenCalled()
})
