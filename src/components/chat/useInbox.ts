import { getMessageSenderInfo, listChatMessages, listMessageContacts, listUnreadMessageCounts } from '@/api/messages'
import { isOk, needList } from '@/core/request'
import { nav } from '@/kit/nav'
import { ContentType } from './chatContent'
import { encodeAddress } from './chatQuery'
import { isSameContact, useConversationList, type InboxRow } from './conversationList'

/** The signed-in user's conversations. */
export const useInbox = () =>
  useConversationList({
    listContacts: () => needList(listMessageContacts({ senderType: 1 })),
    readLatest: async ({ id, type }) =>
      (await needList(listChatMessages({ senderType: 1, receiver: id, receiverType: type, msgType: 1 }, 1, 1)))[0],
    async countUnread(rows) {
      const counts = await needList(listUnreadMessageCounts())
      for (const row of rows)
        row.unreadNum = Number(counts.find(({ sender, senderType }) => isSameContact(row, sender, senderType))?.num ?? 0)
      return rows.reduce((sum, { unreadNum }) => sum + unreadNum, 0)
    },
    async findSender({ sender, senderType }) {
      const reply = await getMessageSenderInfo({ sender, senderType })
      return isOk(reply) ? reply.data : undefined
    },
    isRelevant: ({ contentType }) => Number(contentType) === ContentType.text,
  })

/** Opens the chat page of a conversation. */
export const openUserChat = ({ id, type, name, avartar }: InboxRow) =>
  nav.push('/pagesA/message/chatPage', {
    msgType: 1,
    senderType: 1,
    receiver: id,
    receiverType: type,
    name,
    avatar: encodeAddress(avartar),
    // These determine which orders the chat offers.
    isTakeoutStore: Number(type) === 5 || undefined,
    isLifeServiceStore: Number(type) === 6 || undefined,
  })
