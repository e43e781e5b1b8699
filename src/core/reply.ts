import { toast } from '@/kit/feedback'
import type { HttpReply } from '@/kit/http'

/** The reply envelope of every API call. A missing code or 0 counts as 200. */
export interface ApiResponse<T = unknown> {
  code?: number
  msg?: string
  data: T
}

/** A page of rows: `total` counts the rows of all pages. */
export interface ApiRows<Row> {
  code?: number
  msg?: string
  rows: Row[]
  total: number
}

/** Goods lists nest their page in `data`: `data.data` and `data.total`. */
export interface NestedPage<Row> {
  data: Row[]
  total: number
}

/** Record ids come as numbers or as strings. */
export type Id = number | string

/** Compares two ids: 7 and "7" are the same. A missing id equals nothing. */
export const isSameId = (one: Id | null | undefined, other: Id | null | undefined) =>
  one != null && other != null && String(one) === String(other)

/** Whether a resolved reply is a success. Code 900 is a warning, not a success. */
export const isOk = (reply: { code?: number } | null | undefined): boolean => reply != null && (!reply.code || Number(reply.code) === 200)

export const readCode = (body: unknown) => Number((body as { code?: number | string } | null)?.code) || 200

/**
 * Whether a reply comes from a gateway, not from the server, which may still have carried out the request. Gateways may use codes
 * of their own in the body.
 */
export const isFromGateway = ({ status, body }: HttpReply) => [status, readCode(body)].some((code) => code >= 502 && code <= 504)

/** The status of a reply that isn't the server's own. Some gateways send HTTP status 200, and the error as the code in the body. */
export const readForeignStatus = ({ status, body }: HttpReply) => (status < 400 ? readCode(body) : status)

const REFUSED = '操作失败，请稍后重试'
const NOT_LOADED = '加载失败，请稍后重试'

interface NeedOptions {
  /** Also shows an error for warnings and bare codes, for which the request itself shows none. */
  showErrors?: boolean
}

/** For `useLoaded`: resolves with a successful reply and rejects with any other. */
export async function needReply<Reply extends { code?: number; msg?: string }>(
  pendingReply: Promise<Reply>,
  { showErrors = false }: NeedOptions = {},
): Promise<Reply> {
  const reply = await pendingReply.catch((reason: unknown) => {
    if (showErrors) showFailure(reason, NOT_LOADED)
    throw reason
  })
  if (isOk(reply)) return reply
  if (showErrors) toast(reply.msg || NOT_LOADED)
  throw reply
}

/** Same as `needReply`, but resolves with the reply's data. Rejects if there is none. */
export async function needData<Data>(pendingReply: Promise<ApiResponse<Data>>, options?: NeedOptions): Promise<NonNullable<Data>> {
  const reply = await needReply(pendingReply, options)
  if (reply.data == null) throw reply
  return reply.data
}

/** Same for a list, which may be empty. Also reads the rows of a nested page. */
export async function needList<Row>(
  pendingReply: Promise<ApiRows<Row> | ApiResponse<Row[] | NestedPage<Row> | null>>,
  options?: NeedOptions,
): Promise<Row[]> {
  const reply = await needReply(pendingReply, options)
  const list = 'rows' in reply ? reply.rows : reply.data
  return (Array.isArray(list) ? list : list?.data) ?? []
}

/** Shows an error for a request that has rejected with a bare code. All other failures show their own. */
export function showFailure(reason: unknown, text = REFUSED): undefined {
  if (typeof reason === 'number') toast(text)
}

/** Whether a request got no reply. The same request may succeed later. */
export const gotNoReply = (reason: unknown): reason is Error => reason instanceof Error

/** Whether the server itself refused a request. A lost connection or an expired login is no refusal. */
export const isRefusal = (reason: unknown) => typeof reason !== 'string' && !gotNoReply(reason)

/**
 * Resolves with whether the server accepted a change. If not, the user has been shown why. A refusal often means that the data
 * has changed since the page loaded it, so `onRefused` lets the page reload. `failedText` is shown if the reply gives no reason.
 */
export async function succeeds(change: Promise<ApiResponse>, onRefused: () => unknown = () => {}, failedText = REFUSED): Promise<boolean> {
  try {
    const reply = await change
    if (!isOk(reply)) toast(reply.msg || failedText)
    return isOk(reply)
  } catch (reason) {
    showFailure(reason, failedText)
    if (isRefusal(reason)) onRefused()
    return false
  }
}

interface ReadOptions {
  /** For data that the user did not ask for, such as a counter: shows no errors beyond the request's own. */
  quiet?: boolean
  /** Message to show if the server replies without data. */
  missing?: string
  /** Called if the server refuses, because the page's data may be out of date. */
  onRefused?: () => unknown
}

/**
 * Resolves with the reply's data or rows, or with null if it has none. Resolves with undefined if the request failed; the user
 * has then been shown why.
 */
export async function dataOf<Data>(pendingReply: Promise<ApiResponse<Data>>, options?: ReadOptions): Promise<Data | undefined>
export async function dataOf<Row>(pendingReply: Promise<ApiRows<Row>>, options?: ReadOptions): Promise<Row[] | undefined>
export async function dataOf(
  pendingReply: Promise<ApiResponse | ApiRows<unknown>>,
  { quiet = false, missing, onRefused = () => {} }: ReadOptions = {},
) {
  try {
    const reply = await pendingReply
    if (isOk(reply)) {
      const { rows, total, data }: Partial<ApiRows<unknown> & ApiResponse> = reply
      // An empty list may come without `rows`.
      const found = rows ?? data ?? (total === undefined ? null : [])
      if (found === null && missing) toast(missing)
      return found
    }
    if (!quiet) toast(reply.msg || NOT_LOADED)
    onRefused()
  } catch (reason) {
    if (!quiet) showFailure(reason, NOT_LOADED)
    if (isRefusal(reason)) onRefused()
  }
  return undefined
}
