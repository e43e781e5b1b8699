import { describe, expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { chatTimeLabel, voiceBubbleWidth, voiceDurationLabel } from '@/components/chat/chatTexts'
import { createPlatform, type Platform } from '~platform/index'
import { demoUser } from '~platform/domains/people/records'
import { deliver } from '~platform/domains/messages/chat'
import { messages } from '~platform/domains/messages/records'
import { openPage, type Screen } from '~test/page'

const seller = { type: 2, id: 1 }
const buyer = { type: 1, id: demoUser.buyer }
const CHAT = '/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=2&name=林夏的生活馆'

/** The connection takes frames a moment after it has opened. */
const connected = () => new Promise((resolve) => setTimeout(resolve, 250))

async function openChat(query = '', platform = createPlatform()) {
  const screen = await openPage(CHAT + query, { platform })
  await connected()
  return screen
}

/** What was said, from the top. */
const said = (screen: Screen) => screen.queryAll('.chat-row').map((row) => row.textContent?.trim())
const stored = (platform: Platform) => platform.db(messages).list((row) => row.receiver === 1 || row.sender === 1).map(({ content }) => content)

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
  expect(screen.sent.last('/message/received')?.body).toEqual({ sender: { sender: '1', senderType: '2' }, msgType: 1, all: false })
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

  await new Promise((resolve) => bus.once('wsLinkSuccess', resolve))
  await screen.see('断线时的回复')
  await screen.tap('发送')
  await vi.waitFor(() => expect(said(screen).slice(-3)).toEqual(['第一条', '断线时的回复', '第二条']))
  expect(stored(platform).slice(-3)).toEqual(['第一条', '断线时的回复', '第二条'])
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
  await new Promise((resolve) => setTimeout(resolve, 600))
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

test('the goods stand after the history, also when that comes only at the second try', async () => {
  const screen = await openPage(`${CHAT}&isStore=true&id=7&prodName=篮球`, {
    before: ({ reply }) => reply('/message/list/*', {}, { status: 500, once: true }),
  })
  await screen.tap('加载失败，点击重试')
  await screen.see(/还有什么需要尽管说～[^]*以下为新消息[^]*篮球/)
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

describe('the inbox', () => {
  test('counts, moves a conversation up with its new text, and marks all read', async () => {
    const screen = await openPage('/pagesA/message/index')
    await screen.see('消息（5）')
    await connected()
    deliver(screen.platform, { type: 2, id: 3 }, buyer, 1, '您的手机已发出')
    deliver(screen.platform, { type: 1, id: 7 }, buyer, 1, '认识一下')
    await screen.see('认识一下')
    expect(screen.queryAll('.conversation b').map((name) => name.textContent)).toHaveLength(4)
    await screen.see('消息（7）')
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
    await screen.tap(tab)
    await screen.see(new RegExp(text))
  })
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
