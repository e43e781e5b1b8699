import { formatDate } from '@/core/dates'
import { makeClientId } from '@/core/messageSocket'
import { changeBox, type ChatPlace, type UnsentMessage } from '@/core/unsentMessages'

/** From now on the message goes out as soon as the line allows. */
export const keepMessage = (place: ChatPlace, frame: UnsentMessage['frame']) =>
  changeBox(place, ({ messages }) =>
    messages.push({ key: makeClientId(), frame, createTime: formatDate(new Date(), 1), tries: 0, line: '', leftAt: Date.now() }),
  )
