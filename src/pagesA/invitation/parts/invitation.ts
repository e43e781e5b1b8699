import type { MeetingInvitation } from '@/api/events'
import { readJsonText } from '@/core/jsonText'

/** Reads a list from JSON. If it is damaged, its part of the invitation is left out. */
function readList<Entry>(text: string, isEntry: (entry: unknown) => boolean): Entry[] {
  const list = readJsonText<unknown>(text)
  return Array.isArray(list) ? (list.filter(isEntry) as Entry[]) : []
}
const isText = (entry: unknown) => typeof entry === 'string'
const isRecord = (entry: unknown) => typeof entry === 'object' && entry !== null

export const readInvitation = ({ advantage, agenda, sponsor, theme, ...meeting }: MeetingInvitation) => ({
  ...meeting,
  advantages: readList<{ title: string; content: string }>(advantage, isRecord),
  agenda: readList<{ time: string; content: string }>(agenda, isRecord),
  sponsors: readList<string>(sponsor, isText),
  themes: readList<string>(theme, isText),
})

export type Invitation = ReturnType<typeof readInvitation>
