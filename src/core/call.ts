/** A call as it goes over the network: its address, headers and body. It needs little, for the web page uses it before the app is there. */
import type { HttpRequest } from '@/kit/http'
import { encodeText } from '@/kit/pages/address'
import { roles, type RoleName } from './roles'
import { appSettings } from './settings'
import { bearer } from './tokens'

interface SharedOptions {
  /** The path below the host. */
  url?: string
  /** GET when absent. */
  method?: string
  /** The query of a GET, the JSON body of the other methods. A text goes out as it is. */
  data?: object | string | null
  /** A query beside the body. */
  params?: object
  header?: Record<string, string>
  /** `isToken` false sends no token. */
  headers?: { isToken?: boolean }
  /** Milliseconds. */
  timeout?: number
  /** Gives the request up; its failure is not shown. */
  signal?: AbortSignal
  /** For what the app asks by itself, again and again: its failure is not shown. */
  isQuiet?: boolean
}

export interface RequestOptions extends SharedOptions {
  /** A whole address in place of the host, `url` and `params`. */
  baseUrl?: string
  responseType?: 'text' | 'arraybuffer'
}

export interface StoreRequestOptions extends SharedOptions {
  /** A whole address in place of the host, `url` and `params`. */
  storeBaseUrl?: string
}

export type CallOptions = RequestOptions & StoreRequestOptions

const isEmpty = (value: unknown) => value === null || value === undefined || value === ''

/** Lists and records go one level deep: `ids[0]=5`. Empty values are left out. */
export function toQueryString(values: object): string {
  const pairs = Object.entries(values).flatMap(([key, value]) =>
    typeof value === 'object' && value !== null
      ? Object.entries(value).map(([subKey, subValue]) => [`${key}[${subKey}]`, subValue])
      : [[key, value]],
  )
  return pairs
    .filter(([, value]) => !isEmpty(value))
    .map(([key, value]) => `${encodeText(key)}=${encodeText(String(value))}`)
    .join('&')
}

function buildAddress(host: string, url = '', params: object = {}) {
  const query = toQueryString(params)
  return host + url + (query && (url.includes('?') ? '&' : '?') + query)
}

interface Caller {
  role: RoleName
  token: string
  timeout?: number
  /** Whether the header goes out without a token too. */
  sendsEmptyToken?: boolean
}

export function toHttpRequest(
  { url, params, baseUrl, storeBaseUrl, headers: _, isQuiet: __, header, ...rest }: CallOptions,
  { role, token, timeout = 100_000, sendsEmptyToken = false }: Caller,
): HttpRequest {
  return {
    timeout,
    ...rest,
    url: baseUrl ?? storeBaseUrl ?? buildAddress(appSettings[roles[role].host], url, params),
    header: { ...header, ...((token || sendsEmptyToken) && bearer(token)) },
  }
}
