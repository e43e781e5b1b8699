import type { ChatMessage } from '@/api/messages'
import type { Platform } from '../../platform'
import { refuse } from '../../replies'
import type { SenderType } from '../../sockets'
import { formatTime } from '../../times'
import { findProfile } from './participants'
import { messages, type ChatParticipant, type Message } from './records'

const MAX_CONTENT_LENGTH = 20_000

export const toChatMessage = ({ isRead: _, createdAt, ...message }: Message): ChatMessage =>
  ({
    ...message,
    msgType: 1,
    createTime: formatTime(createdAt),
    isDel: '0',
    isReceive: '1',
    senderInfo: null,
    receiverInfo: null,
  }) as unknown as ChatMessage

const isBetween = (a: ChatParticipant, b: ChatParticipant) => (message: Message) =>
  [
    [a, b],
    [b, a],
  ].some(
    ([from, to]) =>
      message.sender === from!.id && message.senderType === from!.type && message.receiver === to!.id && message.receiverType === to!.type,
  )

/** Newest first. */
export const conversation = ({ db }: Platform, one: ChatParticipant, other: ChatParticipant) =>
  db(messages).list(isBetween(one, other)).reverse()

/** Everyone a participant has chatted with, latest first. */
export function listContacts({ db }: Platform, { type, id }: ChatParticipant): ChatParticipant[] {
  const participants = new Map<string, ChatParticipant>()
  for (const { sender, senderType, receiver, receiverType } of db(messages).list().reverse()) {
    const isSender = sender === id && senderType === type
    if (!isSender && !(receiver === id && receiverType === type)) continue
    const other = isSender ? { type: receiverType, id: receiver } : { type: senderType, id: sender }
    const key = `${other.type}:${other.id}`
    if (!participants.has(key)) participants.set(key, other)
  }
  return [...participants.values()]
}

/** Saves a message and sends it to every connected device of its receiver. */
export function deliver(platform: Platform, from: ChatParticipant, to: ChatParticipant, contentType: number, content: string): Message {
  const message = platform.db(messages).add({
    sender: from.id,
    senderType: from.type,
    receiver: to.id,
    receiverType: to.type,
    contentType,
    content,
    isRead: false,
    createdAt: platform.schedule.now(),
  })
  platform.sockets.sendTo(to.type as SenderType, to.id, JSON.stringify(toChatMessage(message)))
  return message
}

const answers: [pattern: RegExp, answer: string][] = [
  [/发货|什么时候到|快递|物流/, '亲，付款后当天就会安排发货，发出后可以在订单里查看物流哦。'],
  [/退|换|售后/, '支持七天无理由退换，在订单里申请售后就可以，我们会尽快处理。'],
  [/优惠|便宜|券|打折/, '现在下单可以用“我的-优惠券”里的券，已经是活动价啦。'],
  [/有货|现货|库存/, '页面上能下单的都有现货，放心拍。'],
  [/在吗|你好|您好|hi|hello/i, '在的，请问有什么可以帮您？'],
  [/谢/, '不客气，祝您生活愉快！'],
]
const answersByType: Record<number, string> = {
  2: '图片收到了，我看一下，请稍等。',
  3: '视频收到了，我看一下，请稍等。',
  4: '语音收到，您稍等，我查一下。',
  5: '订单看到了，请问遇到什么问题？',
  6: '这款卖得很好，质量也有保证，需要了解哪方面呢？',
}

const answerTo = ({ contentType, content }: Message) =>
  answersByType[contentType] ?? answers.find(([pattern]) => pattern.test(content))?.[1] ?? '收到，客服正在为您查询，请稍等片刻。'

const ANSWER_AFTER = 1500

/** Handles the chat frames of signed-in clients. The sender is taken from the connection, never from the frame. */
export function listenToChats(platform: Platform) {
  platform.sockets.onFrame((frame, client) => {
    if (Number(frame.msgType) !== 1) return
    const from: ChatParticipant = { type: client.senderType, id: client.id }
    const to: ChatParticipant = { type: Number(frame.receiverType), id: Number(frame.receiver) }
    const contentType = Number(frame.contentType)
    const content = String(frame.content ?? '')
    const profile = findProfile(platform, to)
    if (!profile || !content || content.length > MAX_CONTENT_LENGTH || !(contentType >= 1 && contentType <= 6)) return
    const message = deliver(platform, from, to, contentType, content)
    if (!profile.isSimulated) return
    platform.schedule.after(ANSWER_AFTER, () => {
      message.isRead = true
      // Several messages in a row get one answer.
      if (conversation(platform, from, to)[0] === message) deliver(platform, to, from, 1, answerTo(message))
    })
  })
}

export function needParticipant(platform: Platform, type: number, id: number): ChatParticipant {
  if (!findProfile(platform, { type, id })) throw refuse('对方不存在')
  return { type, id }
}
