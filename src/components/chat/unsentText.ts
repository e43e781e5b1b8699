import { computed, ref } from 'vue'
import { draftKeys } from '@/core/drafts'
import { onPageShow } from '@/kit/page'
import { storage } from '@/kit/storage'
import type { ChatSide } from './chatSides'

const readAll = () => storage.get<Record<string, string>>(draftKeys.chats, {})

/** What a page hands to the chat page that it opens. */
export interface BegunText {
  text: string
}

/** What has been typed in a conversation and not sent: it is still there when the person comes back. */
export function useUnsentText({ role, other }: ChatSide, begun = '') {
  const name = `${role}/${other.type}/${other.id}`
  const text = ref(readAll()[name] ?? begun)
  // The same conversation may have been opened once more from here, and the text sent there.
  onPageShow(() => (text.value = readAll()[name] ?? (text.value === begun ? begun : '')))
  return computed({
    get: () => text.value,
    // Also once the page is gone: what it has sent until then is no longer unsent.
    set(typed) {
      text.value = typed
      const { [name]: _, ...others } = readAll()
      storage.set(draftKeys.chats, typed ? { ...others, [name]: typed } : others)
    },
  })
}
