import { parseJson } from '@/kit/json'

/** Reads a field that holds JSON text, as many records have them. An absent or damaged text reads as undefined. */
export function readJsonText<Value>(text: string | null | undefined): Value | undefined {
  try {
    return parseJson(text || 'null') as Value | undefined
  } catch {
    return undefined
  }
}

/** The same for a list, which some servers send as it is; anything else reads as an empty one. */
export function readJsonList<Value>(text: string | readonly Value[] | null | undefined): Value[] {
  const list = typeof text === 'string' ? readJsonText<Value[]>(text) : text
  return Array.isArray(list) ? list : []
}
