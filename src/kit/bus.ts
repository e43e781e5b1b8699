/** Events between pages that do not know each other. */
import { onScopeDispose } from 'vue'
import { attempt } from './attempt'

/** Each event with what it carries. The app names its own: `declare module '@/kit/bus' { interface BusEvents { … } }`. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- filled by the app
export interface BusEvents {}

export type BusEvent = keyof BusEvents
type Handler<Name extends BusEvent> = (payload: BusEvents[Name]) => void
/** An event that may carry nothing is emitted by its name alone. */
type Payload<Name extends BusEvent> = undefined extends BusEvents[Name] ? [payload?: BusEvents[Name]] : [payload: BusEvents[Name]]

/** Per event its handlers, each with whether it leaves after one call. */
const listeners = new Map<BusEvent, Map<(payload: never) => void, { once: boolean }>>()

function listen<Name extends BusEvent>(event: Name, handler: Handler<Name>, once: boolean) {
  const handlers = listeners.get(event) ?? new Map()
  listeners.set(event, handlers.set(handler, { once }))
}

export const bus = {
  /** A handler that listens already is kept once. */
  on: <Name extends BusEvent>(event: Name, handler: Handler<Name>) => listen(event, handler, false),
  once: <Name extends BusEvent>(event: Name, handler: Handler<Name>) => listen(event, handler, true),
  off<Name extends BusEvent>(event: Name, handler: Handler<Name>) {
    listeners.get(event)?.delete(handler)
  },
  emit<Name extends BusEvent>(event: Name, ...[payload]: Payload<Name>) {
    for (const [handler, { once }] of [...(listeners.get(event) ?? [])]) {
      if (once) listeners.get(event)?.delete(handler)
      attempt(() => handler(payload as never))
    }
  },
  /** Removes every listener of an event. */
  clear(event: BusEvent) {
    listeners.delete(event)
  },
}

/** Listens for as long as the calling component lives. */
export function useBus<Name extends BusEvent>(event: Name, handler: Handler<Name>) {
  // Its own function: two components may hand in the same one.
  const own: Handler<Name> = (payload) => handler(payload)
  bus.on(event, own)
  onScopeDispose(() => bus.off(event, own))
}
