import type { Id } from '@/core/request'

export interface ChosenReason {
  id: Id
  content: string
  /** The buyer's own text, if the reason needs one. */
  text: string
}

/** As it is shown and sent. */
export const reasonText = ({ content, text }: ChosenReason) => (text ? `${content} ${text}` : content)
