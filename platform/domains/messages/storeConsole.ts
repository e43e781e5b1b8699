/*
 * Gives shops their side of the chats: for each entry of a table of endpoint paths, one routine
 * registers the same handlers. A handler pairs the calling shop with a user as the two chat
 * participants, fetches messages through the chat helpers and shapes the reply for the console.
 * Unread state is the `isRead` flag on the shared message records, so marking a chat as read also
 * lowers the later counts.
 */
import type { StoreConversationRow } from '@/api/storeMessages'
import type { Platform } from '../../platform'
import { ok, rows } from '../../replies'
import { senderTypes, type SenderType } from '../../sockets'
import { listContacts, conversation, toChatMessage } from './chat'
import { toContact } from './participants'
import { messages, type ChatParticipant } from './records'

type Seller = 'store' | 'takeoutSeller' | 'lifeSeller'

interface MessageConsole {
  seller: Seller
  /** Path prefix of its endpoints. */
  base: string
  userInfo: string
  /** The HTTP method that marks a conversation as read; `post` by default. */
  readMethod?: 'get' | 'post'
}

/**
 * `seller` is also the role that each route requires and the key into `senderTypes`, so a new kind
 * of shop needs an entry there too.
 */
const consoles: MessageConsole[] = [
  { seller: 'store', base: '/store/message/im', userInfo: '/store/user/user/getUserInfo' },
  { seller: 'takeoutSeller', base: '/wmstore/takeout/message', userInfo: '/wmstore/takeout/message/getUserInfo' },
  { seller: 'lifeSeller', base: '/city-store/message', userInfo: '/city-store/message/getUserInfo', readMethod: 'get' },
]

const asUser = (id: number): ChatParticipant => ({ type: senderTypes.user, id })

/** The shops' side of the same chats. The three kinds of shops differ only in their endpoints. */
export function serveStoreMessages(platform: Platform) {
  for (const console of consoles) serveConsole(platform, console)
}

function serveConsole(platform: Platform, { seller, base, userInfo, readMethod = 'post' }: MessageConsole) {
  const { storeApi, db } = platform
  const shopType: SenderType = senderTypes[seller]
  const asShop = (id: number): ChatParticipant => ({ type: shopType, id })
  // Matches the receiver's type as well as the id, so a message to another kind of participant
  // with the same number is not counted. Without `sender` it covers all of the shop's chats.
  const unreadOf = (shopId: number, sender?: number) =>
    db(messages).list(
      (message) =>
        message.receiver === shopId &&
        message.receiverType === shopType &&
        !message.isRead &&
        (sender === undefined || message.sender === sender),
    )
  // Succeeds even when nothing was unread, so repeating the call is harmless.
  const markRead = (shopId: number, userId?: number) => {
    for (const message of unreadOf(shopId, userId)) message.isRead = true
    return ok(null)
  }

  // `pageSize` comes after the spread, so 1000 overrides whatever size was requested.
  storeApi.get(`${base}/personList`, seller, ({ shopId, ...page }) => {
    const customers = listContacts(platform, asShop(shopId)).filter(({ type }) => type === senderTypes.user)
    return rows(customers, { ...page, pageSize: 1000 }, (end): StoreConversationRow => {
      const { id, name, avartar } = toContact(platform, end)
      return { id, userId: id, nickName: name, avatar: avartar, type: 1 }
    })
  })

  // The reply is null when the two have no messages; otherwise the first message of the
  // conversation carries the unread count for this user alone.
  storeApi.get(`${base}/firstMessage`, seller, ({ shopId, number }) => {
    const userId = number('userId')
    const [latest] = conversation(platform, asShop(shopId), asUser(userId))
    return ok(latest ? { ...toChatMessage(latest), unreadMessagesSum: unreadOf(shopId, userId).length } : null)
  })

  // The profile fields appear both inside the usual reply and beside its own fields.
  storeApi.get(userInfo, seller, ({ number }) => {
    const { name, avartar } = toContact(platform, asUser(number('userId')))
    const profile = { nickName: name, avatar: avartar }
    return { ...ok(profile), ...profile }
  })

  storeApi.get(`${base}/unreadMessagesSum`, seller, ({ shopId }) => ok(unreadOf(shopId).length))

  storeApi.get(`${base}/messageRecord`, seller, (call) =>
    rows(conversation(platform, asShop(call.shopId), asUser(call.number('userId'))), call, toChatMessage),
  )

  storeApi[readMethod](`${base}/userReadMessage`, seller, ({ shopId, number }) => markRead(shopId, number('userId')))
  // The mall's console has no such endpoint: it marks conversations one by one.
  if (seller !== 'store') storeApi.post(`${base}/allReadMessage`, seller, ({ shopId }) => markRead(shopId))
}
