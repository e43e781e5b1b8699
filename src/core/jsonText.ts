/** Reads a field that holds JSON text, as many records have them. An absent or damaged text reads as undefined. */
export function readJsonText<Value>(text: string | null | undefined): Value | undefined {
  try {
    return JSON.parse(text || 'null') ?? undefined
  } catch {
    return undefined
  }
}

/** The same for a list; anything else reads as an empty one. */
export function readJsonList<Value>(text: string | null | undefined): Value[] {
  const list = readJsonText<Value[]>(text)
  return Array.isArray(list) ? list : []
}
