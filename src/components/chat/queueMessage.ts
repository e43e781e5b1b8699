import { formatDate } from '@/core/dates'
import { makeClientId } from '@/core/messageSocket'
import { updateBox, type ConversationId, type UnsentMessage } from '@/core/unsentMessages'

/** Stores a message, which is then sent as soon as there is a connection. */
export const queueMessage = (conversation: ConversationId, frame: UnsentMessage['frame']) =>
  updateBox(conversation, ({ messages }) =>
    messages.push({ key: makeClientId(), frame, createTime: formatDate(new Date(), 1), tries: 0, line: '', leftAt: Date.now() }),
  )
