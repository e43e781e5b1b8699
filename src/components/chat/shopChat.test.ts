import { expect, test, vi } from 'vitest'
import { nav } from '@/kit/nav'
import { createPlatform } from '~platform/index'
import { deliver } from '~platform/domains/messages/chat'
import { messages } from '~platform/domains/messages/records'
import { demoUser } from '~platform/domains/people/records'
import { openPage } from '~test/page'

const buyer = { type: 1, id: demoUser.buyer }

test.each([
  ['mall', 2, '/pagesA/myStore/messageList', '/pagesA/myStore/chat'],
  ['takeout', 5, '/pagesA/takeoutSeller/message/index', '/pagesA/takeoutSeller/message/chatPage'],
  ['life services', 6, '/pagesA/lifeServicesSeller/message/index', '/pagesA/lifeServicesSeller/message/chatPage'],
])('a %s shop receives a message, replies, and marks everything as read', async (_, type, list, chat) => {
  vi.useFakeTimers()
  const platform = createPlatform()
  platform.db(messages).removeAll(() => true)
  const shop = { type, id: 1 }
  deliver(platform, { type: 1, id: 7 }, shop, 1, '有人吗？')
  const screen = await openPage(list, { as: 'seller', platform })
  await screen.see('消息（1）')
  // The connection switches to the shop.
  await screen.wait(1200)
  deliver(platform, buyer, shop, 1, '现在营业吗？')
  await screen.see('消息（2）')
  expect(screen.queryAll('.conversation b').map(({ textContent }) => textContent)).toEqual(['陈默', '何以宁'])

  await screen.tap('现在营业吗？')
  expect(screen.route()).toMatchObject({
    path: chat,
    query: { senderType: `${type}`, receiver: `${buyer.id}`, receiverType: '1', name: '陈默' },
  })
  await screen.type('请输入内容', '营业的')
  await screen.tap('发送')
  await vi.waitFor(
    () => expect(platform.db(messages).list().at(-1)).toMatchObject({ sender: 1, senderType: type, receiver: buyer.id, content: '营业的' }),
    5000,
  )
  expect(screen.queryAll('.chat-row').map((row) => [row.textContent!.trim(), row.classList.contains('mine')])).toEqual([
    ['现在营业吗？', false],
    ['营业的', true],
  ])
  // The shop's picture has loaded, although the page was opened directly, as after a reload.
  expect(screen.query('.mine img')!.getAttribute('src')).toContain('/demo/')
  await screen.tap('更多')
  expect(screen.text()).not.toContain('订单')

  await screen.back()
  await screen.back()
  await screen.see('消息（1）')
  await screen.tap('全部已读')
  await screen.see('消息（0）')
  expect(platform.db(messages).count({ receiverType: type, isRead: false })).toBe(0)
})

test("receives customers' messages again when the connection drops after the shop's login has expired", async () => {
  vi.useFakeTimers()
  const platform = createPlatform()
  const screen = await openPage('/pagesA/myStore/messageList', { as: 'seller', platform })
  await screen.wait(1200)
  platform.tokens.endAll(demoUser.seller, 'store')
  platform.sockets.close()
  for (let seconds = 0; seconds < 6; seconds += 1) await screen.wait(1000)
  deliver(platform, buyer, { type: 2, id: 1 }, 1, '现在营业吗？')
  await screen.see('现在营业吗？')
})

test('asks only once for a new login when it expires in the inbox', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/message/index')
  await screen.wait(1200)
  screen.platform.tokens.endAll(demoUser.buyer)
  screen.platform.sockets.close()
  for (let seconds = 0; seconds < 4; seconds += 1) await screen.wait(1000)
  await screen.tap('取消')
  for (let seconds = 0; seconds < 6; seconds += 1) {
    await screen.wait(1000)
    expect(screen.text()).not.toContain('登录状态已过期')
  }
})

test.each([
  ['/pagesA/takeoutSeller/message/index', '/pagesA/takeoutSeller/index'],
  ['/pagesA/lifeServicesSeller/message/index', '/pagesA/lifeServicesSeller/index'],
])('from %s the back key leads to the console', async (list, home) => {
  const screen = await openPage(list, { as: 'seller' })
  await screen.back()
  expect(screen.route().path).toBe(home)
})

test.each([
  ['/pagesA/myStore/index', 2],
  ['/pagesA/lifeServicesSeller/index', 6],
  ['/pagesA/lifeServicesSeller/mine', 6],
])('counts a new message at once on the tab bar of %s', async (home, type) => {
  vi.useFakeTimers()
  const screen = await openPage(home, { as: 'seller' })
  const badge = () =>
    Number(
      screen
        .queryAll('nav button')
        .find(({ textContent }) => /消息/.test(textContent!))!
        .querySelector('i')?.textContent ?? 0,
    )
  const before = badge()
  // The connection switches to the shop.
  await screen.wait(1200)
  deliver(screen.platform, buyer, { type, id: 1 }, 1, '还在营业吗？')
  await screen.settle()
  expect(badge()).toBe(before + 1)
})

test("keeps a customer's personal message to the owner out of the chat with the shop", async () => {
  vi.useFakeTimers()
  const query = `msgType=1&receiver=${buyer.id}&receiverType=1`
  const screen = await openPage(`/pagesA/myStore/chat?${query}`, { as: 'seller' })
  await screen.wait(1200)
  nav.push(`/pagesA/message/chatPage?${query}`)
  await screen.wait(1200)
  deliver(screen.platform, buyer, { type: 1, id: demoUser.seller }, 1, '周末打球吗？')
  await screen.see('周末打球吗？')
  await screen.back()
  await screen.wait(4000)
  expect(screen.text()).not.toContain('周末打球吗？')
})

test('does not open a conversation that cannot be marked as read, and keeps its count', async () => {
  const screen = await openPage('/pagesA/takeoutSeller/message/index', { as: 'seller' })
  await screen.see('消息（2）')
  screen.reply('/wmstore/takeout/message/userReadMessage', { code: 500, msg: '请稍后重试' })
  await screen.tap('现在还能加一份例汤吗？')
  expect([screen.route().path, screen.toasts()]).toEqual(['/pagesA/takeoutSeller/message/index', ['请稍后重试']])
  await screen.see('消息（2）')
})

test('shows no unread count in the title or on the tab bar when counting has failed', async () => {
  const address = '/city-store/message/unreadMessagesSum'
  const screen = await openPage('/pagesA/lifeServicesSeller/message/index', {
    as: 'seller',
    before: ({ reply }) => reply(address, { code: 900, msg: '系统维护中', data: null }),
  })
  await screen.see('擦玻璃要另外加钱吗？')
  expect(screen.text()).not.toMatch(/消息（|消息\s*\d/)
  screen.reply(address, { code: 200, data: 4 })
  await screen.tap('加载失败，点击重试')
  await screen.see('消息（4）')
})
