/** Likes and collections: they show at once, and the server hears of them when the finger rests. */
import type { Flag } from '@/api/values'
import { isTaken, type ApiResponse, type Id } from '@/core/request'

interface Toggle<Row, FlagName extends keyof Row, CountName extends keyof Row> {
  flag: FlagName
  count: CountName
  /** How long the finger has to rest, in milliseconds. */
  rest: number
  send: (row: Row, isOn: boolean, signal: AbortSignal) => Promise<ApiResponse>
  changed?: (row: Row) => void
}

/** What is under way for one record. */
interface Slot {
  /** As the server knows it. */
  wasOn: boolean
  timer?: ReturnType<typeof setTimeout>
  request?: AbortController
}

/** Makes the function that turns a record's flag. Each record has a request of its own: a newer tap gives the older one up. */
export function createToggle<
  FlagName extends string,
  CountName extends string,
  Row extends { id: Id } & Record<FlagName, Flag> & Record<CountName, number>,
>({ flag, count, rest, send, changed }: Toggle<Row, FlagName, CountName>) {
  const slots = new Map<Id, Slot>()
  const isOn = (row: Row) => Number(row[flag]) === 1

  function show(row: Row, on: boolean) {
    if (isOn(row) !== on) {
      const shown: Record<string, number> = { [flag]: on ? 1 : 0, [count]: Math.max(0, Number(row[count] ?? 0) + (on ? 1 : -1)) }
      Object.assign(row, shown)
    }
    changed?.(row)
  }

  return (row: Row) => {
    const slot = slots.get(row.id) ?? { wasOn: isOn(row) }
    slots.set(row.id, slot)
    clearTimeout(slot.timer)
    slot.request?.abort()
    const on = !isOn(row)
    show(row, on)
    slot.timer = setTimeout(async () => {
      const request = (slot.request = new AbortController())
      const hasWorked = await isTaken(send(row, on, request.signal))
      if (request.signal.aborted) return
      slots.delete(row.id)
      if (!hasWorked) show(row, slot.wasOn)
    }, rest)
  }
}
