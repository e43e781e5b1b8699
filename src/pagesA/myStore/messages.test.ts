import { expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import { demoUser } from '~platform/domains/people/records'
import { deliver } from '~platform/domains/messages/chat'
import { messages } from '~platform/domains/messages/records'
import { openPage } from '~test/page'

const store = { type: 2, id: 1 }
const buyer = { type: 1, id: demoUser.buyer }

test('counts unread messages of customers, and replies as the store', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/myStore/messageList', { as: 'seller' })
  const { platform } = screen
  // Waits until the connection has switched to the store.
  await screen.wait(1200)
  // Some servers put the user next to the code, instead of into `data`.
  screen.reply('/store/user/user/getUserInfo', { code: 200, nickName: '山里人', avatar: '' }, { once: true })
  deliver(platform, buyer, store, 2, '/a.png')
  deliver(platform, { type: 1, id: 5 }, store, 1, '有货吗')
  await screen.see(/消息（2）[^]*山里人[^]*有货吗[^]*\[图片\]/)
  expect(globalStore.shop.unReadMsg).toBe(2)

  await screen.tap('有货吗')
  expect(globalStore.shop.unReadMsg).toBe(1)
  const frames: string[] = []
  platform.sockets.onFrame((frame) => frames.push(JSON.stringify(frame)))
  await screen.type('请输入内容', '有的')
  await screen.tap('发送')
  expect(frames).toEqual(['{"senderType":"2","receiverType":"1","receiver":"5","sender":1,"content":"有的","msgType":1,"contentType":1}'])

  // A message read in the chat is not counted in the list below it.
  deliver(platform, { type: 1, id: 5 }, store, 1, '好')
  await screen.see('好')
  await screen.settle()
  expect(platform.db(messages).count({ sender: 5, isRead: false })).toBe(1) // A demo message to the buyer.
  expect(globalStore.shop.unReadMsg).toBe(1)
  await screen.tap('更多')
  expect(screen.text()).toMatch(/照片[^]*拍摄/)
  expect(screen.text()).not.toContain('订单')
})
