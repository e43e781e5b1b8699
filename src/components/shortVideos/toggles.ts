/** Likes and collections. They change on the screen at once, and are sent after a pause between taps. */
import type { Flag } from '@/api/values'
import { succeeds, type ApiResponse, type Id } from '@/core/request'

interface Toggle<Row, FlagName extends keyof Row, CountName extends keyof Row> {
  flag: FlagName
  count: CountName
  /** How long to wait for another tap before sending, in milliseconds. */
  delay: number
  send: (row: Row, isOn: boolean, signal: AbortSignal) => Promise<ApiResponse>
  onChange?: (row: Row) => void
}

/** The pending change of one record. */
interface PendingChange {
  /** The state on the server. */
  wasOn: boolean
  timer?: ReturnType<typeof setTimeout>
  request?: AbortController
}

/** Returns a function that toggles a flag of a record. Each record has its own request, which another tap aborts. */
export function createToggle<
  FlagName extends string,
  CountName extends string,
  Row extends { id: Id } & Record<FlagName, Flag> & Record<CountName, number>,
>({ flag, count, delay, send, onChange }: Toggle<Row, FlagName, CountName>) {
  const pendingChanges = new Map<Id, PendingChange>()
  const isOn = (row: Row) => Number(row[flag]) === 1

  function show(row: Row, on: boolean) {
    if (isOn(row) !== on) {
      const shown: Record<string, number> = { [flag]: on ? 1 : 0, [count]: Math.max(0, Number(row[count] ?? 0) + (on ? 1 : -1)) }
      Object.assign(row, shown)
    }
    onChange?.(row)
  }

  return (row: Row) => {
    const pending = pendingChanges.get(row.id) ?? { wasOn: isOn(row) }
    pendingChanges.set(row.id, pending)
    clearTimeout(pending.timer)
    pending.request?.abort()
    const on = !isOn(row)
    show(row, on)
    pending.timer = setTimeout(async () => {
      const request = (pending.request = new AbortController())
      const isSaved = await succeeds(send(row, on, request.signal))
      if (request.signal.aborted) return
      pendingChanges.delete(row.id)
      if (!isSaved) show(row, pending.wasOn)
    }, delay)
  }
}
