import { getMessageSenderInfo, listChatMessages, listMessageContacts, listUnreadMessageCounts } from '@/api/messages'
import { useConversationList } from '@/app/components/chat/conversationList'
import { isOk } from '@/app/core/request'

/** The signed-in user's conversations. */
export const useInbox = () =>
  useConversationList({
    listContacts: async () => (await listMessageContacts({ senderType: 1 })).data ?? [],
    readLatest: async ({ id, type }) =>
      (await listChatMessages({ senderType: 1, receiver: id, receiverType: type, msgType: 1 }, 1, 1)).rows?.[0],
    countUnread: async () => (await listUnreadMessageCounts()).data ?? [],
    async findSender({ sender, senderType }) {
      const reply = await getMessageSenderInfo({ sender, senderType })
      return isOk(reply) ? reply.data : undefined
    },
  })
