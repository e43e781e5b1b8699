import { onScopeDispose, shallowRef } from 'vue'

export interface LiveChatItem {
  id: number
  /** The person the line is about. Empty for the title and for notices to the viewer. */
  nickName: string
  message: string
  type: 'liveTitle' | 'chat' | 'gift' | 'buy' | 'mic'
}

/** All chat lines since the room was entered. Lines that arrive within one animation frame are added together. */
export function useChatLines() {
  const lines = shallowRef<readonly LiveChatItem[]>([])
  let waiting: LiveChatItem[] = []
  let lastId = 0
  let request = 0

  function show() {
    request = 0
    lines.value = lines.value.concat(waiting)
    waiting = []
  }
  function add(type: LiveChatItem['type'], nickName: string, message: string) {
    waiting.push({ id: ++lastId, nickName, message, type })
    request ||= requestAnimationFrame(show)
  }
  function clear() {
    cancelAnimationFrame(request)
    request = 0
    waiting = []
    lines.value = []
  }
  onScopeDispose(() => cancelAnimationFrame(request))

  return { lines, add, clear }
}
