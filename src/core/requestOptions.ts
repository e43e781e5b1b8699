/**
 * Turns the options of an API call into an HTTP request. Keep its imports small: the first request is sent with it before the app
 * has loaded.
 */
import type { HttpRequest } from '@/kit/http'
import { encodeText } from '@/kit/pages/address'
import { roles, type RoleName } from './roles'
import { appSettings } from './settings'
import { bearer } from './tokens'

interface SharedOptions {
  /** The path, without the host. */
  url?: string
  /** Defaults to GET. */
  method?: string
  /** Query parameters of a GET, JSON body of other methods. Strings are sent as they are. */
  data?: object | string | null
  /** Query parameters for any method, in addition to `data`. */
  params?: object
  header?: Record<string, string>
  /** Set `isToken` to false to send no token. */
  headers?: { isToken?: boolean }
  /** Milliseconds. */
  timeout?: number
  /** Aborts the request. No error is shown then. */
  signal?: AbortSignal
  /** For requests that the app repeats by itself: errors are not shown. */
  isQuiet?: boolean
}

export interface RequestOptions extends SharedOptions {
  /** A complete URL, used instead of the host, `url` and `params`. */
  baseUrl?: string
  responseType?: 'text' | 'arraybuffer'
}

export interface StoreRequestOptions extends SharedOptions {
  /** A complete URL, used instead of the host, `url` and `params`. */
  storeBaseUrl?: string
}

export type CallOptions = RequestOptions & StoreRequestOptions

const isEmpty = (value: unknown) => value === null || value === undefined || value === ''

/** Arrays and objects go one level deep: `ids[0]=5`. Null, undefined and empty strings are left out. */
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
  /** Whether to send the Authorization header even without a token. */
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
