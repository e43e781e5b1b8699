import type { StoreConversationRow } from '@/api/storeMessages'
import type { Platform } from '../../platform'
import { ok, rows } from '../../replies'
import { senderTypes } from '../../sockets'
import { contactsOf, conversation, toChatMessage } from './chat'
import { toContact } from './ends'
import { messages, type End } from './records'

const asStore = (id: number): End => ({ type: senderTypes.store, id })
const asUser = (id: number): End => ({ type: senderTypes.user, id })

/** The same chats from the store's side. */
export function storeMessages(platform: Platform) {
  const { storeApi, db } = platform
  const unreadOf = (shopId: number, userId?: number) =>
    db(messages).list(
      (message) =>
        message.receiver === shopId &&
        message.receiverType === senderTypes.store &&
        !message.isRead &&
        (userId === undefined || message.sender === userId),
    )

  storeApi.get('/store/message/im/personList', 'store', ({ shopId, ...page }) => {
    const customers = contactsOf(platform, asStore(shopId)).filter(({ type }) => type === senderTypes.user)
    return rows(customers, { ...page, pageSize: 1000 }, (end): StoreConversationRow => {
      const { id, name, avartar } = toContact(platform, end)
      return { id, userId: id, nickName: name, avatar: avartar, type: 1 }
    })
  })

  storeApi.get('/store/message/im/firstMessage', 'store', ({ shopId, number }) => {
    const userId = number('userId')
    const [latest] = conversation(platform, asStore(shopId), asUser(userId))
    return ok(latest ? { ...toChatMessage(latest), unreadMessagesSum: unreadOf(shopId, userId).length } : null)
  })

  storeApi.get('/store/user/user/getUserInfo', 'store', ({ number }) => {
    const { name, avartar } = toContact(platform, asUser(number('userId')))
    return ok({ nickName: name, avatar: avartar })
  })

  storeApi.get('/store/message/im/unreadMessagesSum', 'store', ({ shopId }) => ok(unreadOf(shopId).length))

  storeApi.get('/store/message/im/messageRecord', 'store', (call) =>
    rows(conversation(platform, asStore(call.shopId), asUser(call.number('userId'))), call, toChatMessage),
  )

  storeApi.post('/store/message/im/userReadMessage', 'store', ({ shopId, number }) => {
    for (const message of unreadOf(shopId, number('userId'))) message.isRead = true
    return ok(null)
  })
}
