/** Reads a server's JSON. A field that it holds as null reads as left out; lists stay as they are. */
export function parseJson(text: string): unknown {
  const value: unknown = JSON.parse(text)
  dropNulls(value as Record<string, unknown>)
  return value ?? undefined
}

/** The reviver of `JSON.parse` would take several times as long. */
function dropNulls(record: Record<string, unknown>) {
  for (const key in record) {
    const value = record[key]
    if (value && typeof value === 'object') dropNulls(value as Record<string, unknown>)
    else if (value === null && !Array.isArray(record)) delete record[key]
  }
}
