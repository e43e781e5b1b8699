/** An event bus for pages that don't know each other. */
import { onScopeDispose } from 'vue'
import { attempt } from './attempt'

/** The events and their payloads. The app declares its own: `declare module '@/kit/bus' { interface BusEvents { … } }`. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- filled by the app
export interface BusEvents {}

export type BusEvent = keyof BusEvents
type Handler<Name extends BusEvent> = (payload: BusEvents[Name]) => void
/** An event whose payload may be undefined can be emitted without one. */
type Payload<Name extends BusEvent> = undefined extends BusEvents[Name] ? [payload?: BusEvents[Name]] : [payload: BusEvents[Name]]

/** The handlers of each event, and whether each is removed after its first call. */
const listeners = new Map<BusEvent, Map<(payload: never) => void, { once: boolean }>>()

function listen<Name extends BusEvent>(event: Name, handler: Handler<Name>, once: boolean) {
  const handlers = listeners.get(event) ?? new Map()
  listeners.set(event, handlers.set(handler, { once }))
}

export const bus = {
  /** A handler that is added twice is still called once. */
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

/** Listens until the calling component is unmounted. */
export function useBus<Name extends BusEvent>(event: Name, handler: Handler<Name>) {
  // A function of its own: two components may pass the same handler.
  const ownHandler: Handler<Name> = (payload) => handler(payload)
  bus.on(event, ownHandler)
  onScopeDispose(() => bus.off(event, ownHandler))
}
