import type { SystemNotice } from '@/api/messages'
import type { Platform } from '../../platform'
import { ok, rows } from '../../replies'
import { senderTypes } from '../../sockets'
import { formatTime } from '../../times'
import { findProfile, toContact } from './participants'
import { listContacts, conversation, listenToChats, needParticipant, toChatMessage } from './chat'
import { parcelNotices, serveNotices, toNoticeMessage } from './notices'
import { messages, systemNotices, type ChatParticipant, type StoredNotice } from './records'
import { serveStoreMessages } from './storeConsole'

const asUser = (id: number): ChatParticipant => ({ type: senderTypes.user, id })

/** Chats and notices for users. The chats of shops are in `storeConsole`. */
export function messageCentre(platform: Platform) {
  const { api, db } = platform
  listenToChats(platform)
  serveStoreMessages(platform)

  const unreadOf = (userId: number) => db(messages).list({ receiver: userId, receiverType: senderTypes.user, isRead: false })

  api.post('/message/list/:pageNum/:pageSize', 'user', (call) => {
    const userId = call.user.id
    const msgType = call.number('msgType')
    if (msgType === 2 || msgType === 3) {
      const notices = (msgType === 2 ? parcelNotices : serveNotices)(platform, userId)
      return rows(
        notices.sort((a, b) => b.createdAt - a.createdAt),
        call,
        toNoticeMessage(userId, msgType),
      )
    }
    const other: ChatParticipant = { type: call.number('receiverType'), id: call.number('receiver') }
    return rows(conversation(platform, asUser(userId), other), call, toChatMessage)
  })

  api.post('/message/contact/list', 'user', ({ user }) =>
    ok(listContacts(platform, asUser(user.id)).map((end) => toContact(platform, end))),
  )

  api.post('/message/received', 'user', ({ user, body }) => {
    const { sender } = Object(body) as { sender?: { sender?: unknown; senderType?: unknown } }
    for (const message of unreadOf(user.id)) {
      const matches = !sender || (message.sender === Number(sender.sender) && message.senderType === Number(sender.senderType))
      if (matches) message.isRead = true
    }
    return ok(null)
  })

  api.post('/message/unreceived', 'user', ({ user }) => {
    const counts = new Map<string, { sender: number; senderType: number; num: number }>()
    for (const { sender, senderType } of unreadOf(user.id)) {
      const row = counts.get(`${senderType}:${sender}`) ?? { sender, senderType, num: 0 }
      row.num += 1
      counts.set(`${senderType}:${sender}`, row)
    }
    return ok([...counts.values()])
  })

  api.post('/message/sender/info', 'user', ({ number }) => {
    const { name, avartar } = toContact(platform, needParticipant(platform, number('senderType'), number('sender')))
    return ok({ name, avartar })
  })

  const toSystemNotice = ({ userId: _, isRead: __, actorId, createdAt, ...notice }: StoredNotice): SystemNotice => {
    const actor = findProfile(platform, asUser(actorId))
    return { ...notice, userId: actorId, userName: actor?.name ?? '', userUrl: actor?.picture, createTime: formatTime(createdAt) }
  }

  api.post('/live/video/get/msg', 'user', (call) => {
    const own = db(systemNotices).list({ userId: call.user.id })
    return rows(
      own.sort((a, b) => b.createdAt - a.createdAt),
      call,
      toSystemNotice,
    )
  })

  api.post('/live/video/message/unreceived', 'user', ({ user }) => ok(db(systemNotices).count({ userId: user.id, isRead: false })))

  for (const address of ['/live/video/message/received', '/message/notice/read/all'])
    api.post(address, 'user', ({ user }) => {
      for (const notice of db(systemNotices).list({ userId: user.id })) notice.isRead = true
      return ok(null)
    })
}
