import type { Platform } from '../platform'
import { table } from '../records'
import { ok } from '../replies'
import { senderTypes } from '../sockets'

export interface Message {
  id: number
  sender: number
  senderType: number
  receiver: number
  receiverType: number
  /** 1 chat, 2 parcel notice, 3 after-sales notice. */
  msgType: number
  /** 1 text, 2 picture, 3 video, 4 voice, 5 order card, 6 goods card. */
  contentType: number
  content: string
  isRead: boolean
  createdAt: number
}

export const messages = table<Message>('messages')

/** Chats and notices. */
export function messageCentre({ api, db }: Platform) {
  api.post('/message/unreceived', 'user', ({ user }) => {
    const unread = db(messages).list({ receiver: user.id, receiverType: senderTypes.user, msgType: 1, isRead: false })
    const counts = new Map<string, { sender: number; senderType: number; num: number }>()
    for (const { sender, senderType } of unread) {
      const row = counts.get(`${senderType}:${sender}`) ?? { sender, senderType, num: 0 }
      row.num += 1
      counts.set(`${senderType}:${sender}`, row)
    }
    return ok([...counts.values()])
  })
}
