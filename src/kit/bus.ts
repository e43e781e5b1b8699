/** Events between pages that do not know each other. */
import { onScopeDispose } from 'vue'
import { attempt } from './attempt'

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- each event has its own payload
type Handler = (payload: any) => void

/** Per event its handlers, each with whether it leaves after one call. */
const listeners = new Map<string, Map<Handler, { once: boolean }>>()

function listen(event: string, handler: Handler, once: boolean) {
  const handlers = listeners.get(event) ?? new Map()
  listeners.set(event, handlers.set(handler, { once }))
}

export const bus = {
  /** A handler that listens already is kept once. */
  on: (event: string, handler: Handler) => listen(event, handler, false),
  once: (event: string, handler: Handler) => listen(event, handler, true),
  off(event: string, handler: Handler) {
    listeners.get(event)?.delete(handler)
  },
  emit(event: string, payload?: unknown) {
    for (const [handler, { once }] of [...(listeners.get(event) ?? [])]) {
      if (once) bus.off(event, handler)
      attempt(() => handler(payload))
    }
  },
  /** Removes every listener of an event. */
  clear(event: string) {
    listeners.delete(event)
  },
}

/** Listens for as long as the calling component lives. */
export function useBus(event: string, handler: Handler) {
  // Its own function: two components may hand in the same one.
  const own: Handler = (payload) => handler(payload)
  bus.on(event, own)
  onScopeDispose(() => bus.off(event, own))
}
