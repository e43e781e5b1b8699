import { computed, ref } from 'vue'
import { draftKeys } from '@/core/drafts'
import { onPageShow } from '@/kit/page'
import { storage } from '@/kit/storage'
import type { ChatSide } from './chatSides'

const readAll = () => storage.get<Record<string, string>>(draftKeys.chats, {})

/** Passed by the page that opens a chat: the text to begin with. */
export interface InitialText {
  text: string
}

/** The text typed in a conversation but not sent yet. It is still there when the user comes back. */
export function useUnsentText({ role, other }: ChatSide, initialText = '') {
  const name = `${role}/${other.type}/${other.id}`
  const text = ref(readAll()[name] ?? initialText)
  // The same conversation may have been opened again from this page, and the text sent there.
  onPageShow(() => (text.value = readAll()[name] ?? (text.value === initialText ? initialText : '')))
  return computed({
    get: () => text.value,
    // Also runs after the page has closed, to remove a text that was sent in the meantime.
    set(typed) {
      text.value = typed
      const { [name]: _, ...others } = readAll()
      storage.set(draftKeys.chats, typed ? { ...others, [name]: typed } : others)
    },
  })
}
