import { getMessageSenderInfo, listChatMessages, listMessageContacts, listUnreadMessageCounts } from '@/api/messages'
import { ContentType } from '@/components/chat/chatContent'
import { isEnd, useConversationList } from '@/components/chat/conversationList'
import { isOk } from '@/core/request'

/** The signed-in user's conversations. */
export const useInbox = () =>
  useConversationList({
    listContacts: async () => (await listMessageContacts({ senderType: 1 })).data ?? [],
    readLatest: async ({ id, type }) =>
      (await listChatMessages({ senderType: 1, receiver: id, receiverType: type, msgType: 1 }, 1, 1)).rows?.[0],
    async countUnread(rows) {
      const counts = (await listUnreadMessageCounts()).data ?? []
      for (const row of rows) row.unreadNum = counts.find(({ sender, senderType }) => isEnd(row, sender, senderType))?.num ?? 0
      return rows.reduce((sum, { unreadNum }) => sum + unreadNum, 0)
    },
    async findSender({ sender, senderType }) {
      const reply = await getMessageSenderInfo({ sender, senderType })
      return isOk(reply) ? reply.data : undefined
    },
    isHeard: ({ contentType }) => Number(contentType) === ContentType.text,
  })
