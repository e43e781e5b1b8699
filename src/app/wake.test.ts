import { beforeEach, expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { deliver } from '~platform/domains/messages/chat'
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
