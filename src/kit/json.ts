/** Parses a server's JSON. A field that is null counts as absent; lists keep their null entries. */
export function parseJson(text: string): unknown {
  const value: unknown = JSON.parse(text)
  dropNulls(value as Record<string, unknown>)
  return value ?? undefined
}

/** A reviver for `JSON.parse` would take several times as long. */
function dropNulls(record: Record<string, unknown>) {
  for (const key in record) {
    const value = record[key]
    if (value && typeof value === 'object') dropNulls(value as Record<string, unknown>)
    else if (value === null && !Array.isArray(record)) delete record[key]
  }
}
