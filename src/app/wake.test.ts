import { beforeEach, expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { deliver } from '~platform/domains/messages/chat'
import { liveMessages } from '~platform/domains/live/records/roomActivity'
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

/** Simulates a sleeping phone, which runs no timers. */
function sleep(ms: number) {
  setHidden(true)
  vi.setSystemTime(Date.now() + ms)
  setHidden(false)
}

function switchNetwork() {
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
  ['a lost connection', switchNetwork],
])('after %s, replaces a dead connection and shows the messages sent meanwhile', async (_, interrupt) => {
  const { platform, text, settle } = await openChat()
  // Nothing arrives any more, although the connection seems open.
  const deadConnection = vi.spyOn(platform.sockets, 'sendTo').mockReturnValue(true)
  deliver(platform, { type: 2, id: 1 }, { type: 1, id: demoUser.buyer }, 1, '今天发货')
  deadConnection.mockRestore()
  interrupt()
  await vi.advanceTimersByTimeAsync(3000)
  await settle()
  expect(text()).toContain('今天发货')
})

test('sends a message only once when it is written right after waking up', async () => {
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

test('sends a message that was lost before the sleep ahead of one written after it', async () => {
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

test('a message waiting for the connection neither changes what is typed meanwhile nor comes back as a draft', async () => {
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
  async function waitForConnection() {
    await vi.advanceTimersByTimeAsync(5000)
    await screen.settle()
  }
  await openAndSend()
  await screen.type('请输入内容', '收到了，谢谢')
  await waitForConnection()
  expect(field()).toBe('收到了，谢谢')

  await screen.back()
  await openAndSend()
  await screen.type('请输入内容', '东西收到了')
  await waitForConnection()
  expect(field()).toBe('东西收到了')
  await screen.type('请输入内容', '')

  await screen.back()
  await openAndSend()
  await screen.back()
  await waitForConnection()
  nav.push(CHAT)
  await screen.settle()
  expect([field(), screen.platform.db(messages).count({ content: '收到了' })]).toEqual(['', 3])
})

test.each([
  ['a long sleep', () => sleep(61_000)],
  ['a lost connection', switchNetwork],
])('a comment written in a live room right after %s is sent and shown there', async (_, interrupt) => {
  const screen = await openPage('/pagesA/live/liveDetailPage/index')
  await vi.advanceTimersByTimeAsync(3000)
  interrupt()
  await screen.tap('说点什么…')
  await screen.type('请输入内容', '还有货吗')
  await screen.tap('发送')
  await vi.advanceTimersByTimeAsync(5000)
  await screen.settle()
  expect(screen.platform.db(liveMessages).count({ content: '还有货吗' })).toBe(1)
  await screen.see('还有货吗')
})

test('the home tab shows that a message arrived while the phone slept', async () => {
  const { platform, settle, query } = await openPage('/pages/index/index', { as: 'new' })
  await vi.advanceTimersByTimeAsync(3000)
  const hasUnreadMark = () => !!query('[aria-label=有未读消息]')
  expect(hasUnreadMark()).toBe(false)
  const deadConnection = vi.spyOn(platform.sockets, 'sendTo').mockReturnValue(true)
  deliver(platform, { type: 2, id: 1 }, { type: 1, id: demoUser.newcomer }, 1, '今天发货')
  deadConnection.mockRestore()
  setHidden(true)
  await settle()
  setHidden(false)
  await vi.advanceTimersByTimeAsync(3000)
  await settle()
  expect(hasUnreadMark()).toBe(true)
})

test.each([
  ['the app keeps its connection after a short time in the background', 'buyer', 59_000],
  ['the app opens no connection for a guest', null, 61_000],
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
