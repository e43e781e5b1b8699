import { parseJson } from '@/kit/json'

/** Parses a record field that holds JSON text. Returns undefined if the text is missing or invalid. */
export function readJsonText<Value>(text: string | null | undefined): Value | undefined {
  try {
    return parseJson(text || 'null') as Value | undefined
  } catch {
    return undefined
  }
}

/** Same for a list, which some servers send as an array. Anything else gives an empty array. */
export function readJsonList<Value>(text: string | readonly Value[] | null | undefined): Value[] {
  const list = typeof text === 'string' ? readJsonText<Value[]>(text) : text
  return Array.isArray(list) ? list : []
}
