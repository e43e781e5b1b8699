import type { PageQuery } from './types'

export type QueryValues = Record<string, string | number | boolean | null | undefined>

/** Encodes any text for an address. Half an emoji, left where a name was cut short, can't be encoded and becomes "�". */
export const encodeText = (text: string) => encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\ufffd'))

/** Adds query values to a path, each encoded once. Null and undefined are left out. */
export function buildUrl(path: string, values: QueryValues = {}): string {
  const query = Object.entries(values)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${encodeText(key)}=${encodeText(String(value))}`)
    .join('&')
  if (!query) return path
  return path + (path.includes('?') ? '&' : '?') + query
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

export const pathOf = (url: string) => url.replace(/[?#].*$/, '')

export function readQuery(url: string): PageQuery {
  const query: PageQuery = {}
  const start = url.indexOf('?')
  if (start < 0) return query
  for (const pair of url.slice(start + 1).split('&')) {
    if (!pair) continue
    const equals = pair.indexOf('=')
    const key = equals < 0 ? pair : pair.slice(0, equals)
    query[decode(key)] = equals < 0 ? '' : decode(pair.slice(equals + 1))
  }
  return query
}
