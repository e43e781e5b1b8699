import { refuse } from './replies'
import type { Schedule } from './schedule'

export type Id = number | string

/** Whether two ids name the same record: 7 and "7" do. A missing id names none. */
export const isSameId = (one: unknown, other: unknown) => one != null && other != null && String(one) === String(other)

export interface Row {
  id: Id
}

/** A new record: without an id it gets the next number. */
export type Draft<R extends Row> = Omit<R, 'id'> & Partial<Pick<R, 'id'>>

/** What demo records are made of: other records, and the time. */
export interface Ground {
  db: Records
  schedule: Schedule
}

/** What a table holds and how it begins. Each platform makes its own records from it, on first use. */
export interface TableOf<R extends Row> {
  name: string
  seed: (ground: Ground) => Draft<R>[]
}

/** Declares a table: `export const cards = table<Card>('cards', () => [ …demo records… ])`. */
export const table = <R extends Row>(name: string, seed: TableOf<R>['seed'] = () => []): TableOf<R> => ({ name, seed })

/** Some fields that must be equal, or a test. */
type Match<R> = Partial<R> | ((row: R) => unknown)

const toTest = <R>(match: Match<R>): ((row: R) => unknown) => {
  if (typeof match === 'function') return match
  const fields = Object.entries(match) as [keyof R, unknown][]
  return (row) => fields.every(([key, value]) => row[key] === value)
}

/** Records in the order in which they were added. They are live: change a field, and it is changed. */
export class Table<R extends Row> {
  private readonly rows = new Map<string, R>()
  private lastNumber = 0

  /** The id may come as a number or as its text. */
  get(id: Id | undefined): R | undefined {
    return this.rows.get(String(id))
  }

  /** The record, or a refusal with this text: when there is none, or when it differs from `owner`. */
  need(id: Id | undefined, missing: string, owner: Partial<R> = {}): R {
    const row = this.get(id)
    if (!row || !toTest(owner)(row)) throw refuse(missing)
    return row
  }

  find(match: Match<R>): R | undefined {
    const test = toTest(match)
    for (const row of this.rows.values()) if (test(row)) return row
    return undefined
  }

  list(match: Match<R> = {}): R[] {
    return [...this.rows.values()].filter(toTest(match))
  }

  count(match: Match<R> = {}): number {
    return this.list(match).length
  }

  add(draft: Draft<R>): R {
    const row = { ...draft, id: draft.id ?? this.lastNumber + 1 } as R
    if (typeof row.id === 'number') this.lastNumber = Math.max(this.lastNumber, row.id)
    this.rows.set(String(row.id), row)
    return row
  }

  remove(id: Id): boolean {
    return this.rows.delete(String(id))
  }

  removeAll(match: Match<R>) {
    for (const row of this.list(match)) this.remove(row.id)
  }
}

/** `db(cards)` gives this platform's records of a table. */
export type Records = <R extends Row>(table: TableOf<R>) => Table<R>

export function openRecords(schedule: Schedule): Records {
  const tables = new Map<TableOf<never>, Table<never>>()
  const db: Records = <R extends Row>(definition: TableOf<R>) => {
    const key = definition as unknown as TableOf<never>
    const open = tables.get(key) as unknown as Table<R> | undefined
    if (open) return open
    const made = new Table<R>()
    tables.set(key, made as unknown as Table<never>)
    for (const draft of definition.seed({ db, schedule })) made.add(draft)
    return made
  }
  return db
}
