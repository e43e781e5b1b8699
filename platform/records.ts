import { refuse } from './replies'
import type { Schedule } from './schedule'

export type Id = number | string

/** Compares ids as text: 7 equals "7". A missing id equals nothing. */
export const isSameId = (one: unknown, other: unknown) => one != null && other != null && String(one) === String(other)

export interface Row {
  id: Id
}

/** A new record: without an id it gets the next number. */
export type Draft<R extends Row> = Omit<R, 'id'> & Partial<Pick<R, 'id'>>

/** The records and the clock, for code that needs no other service. Demo records are made from them. */
export interface DataContext {
  db: Records
  schedule: Schedule
}

/** A table's name and its demo records. Each platform creates its own copy on first use. */
export interface TableDefinition<R extends Row> {
  name: string
  seed: (context: DataContext) => Draft<R>[]
}

/** Declares a table: `export const cards = table<Card>('cards', () => [ …demo records… ])`. */
export const table = <R extends Row>(name: string, seed: TableDefinition<R>['seed'] = () => []): TableDefinition<R> => ({ name, seed })

/** Fields that must be equal, or a predicate. */
type Match<R> = Partial<R> | ((row: R) => unknown)

const toTest = <R>(match: Match<R>): ((row: R) => unknown) => {
  if (typeof match === 'function') return match
  const fields = Object.entries(match) as [keyof R, unknown][]
  return (row) => fields.every(([key, value]) => row[key] === value)
}

/** Records in insertion order. They are live: changing a field of a returned record changes the stored one. */
export class Table<R extends Row> {
  private readonly rows = new Map<string, R>()
  private lastNumber = 0

  /** The id may be a number or its text. */
  get(id: Id | undefined): R | undefined {
    return this.rows.get(String(id))
  }

  /** Returns the record. Throws a refusal with the text `missing` if there is none, or if its fields differ from `owner`. */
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
export type Records = <R extends Row>(table: TableDefinition<R>) => Table<R>

export function openRecords(schedule: Schedule): Records {
  const tables = new Map<TableDefinition<never>, Table<never>>()
  const db: Records = <R extends Row>(definition: TableDefinition<R>) => {
    const key = definition as unknown as TableDefinition<never>
    const open = tables.get(key) as unknown as Table<R> | undefined
    if (open) return open
    const newTable = new Table<R>()
    tables.set(key, newTable as unknown as Table<never>)
    for (const draft of definition.seed({ db, schedule })) newTable.add(draft)
    return newTable
  }
  return db
}
