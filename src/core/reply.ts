import { toast } from '@/kit/feedback'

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

/** The goods lists nest their page: `data.data` and `data.total`. */
export interface NestedPage<Row> {
  data: Row[]
  total: number
}

/** Record ids come as numbers or as texts. */
export type Id = number | string

/** Whether two ids name the same record: 7 and "7" do. A missing id names none. */
export const isSameId = (one: Id | null | undefined, other: Id | null | undefined) =>
  one != null && other != null && String(one) === String(other)

/** Whether a reply that the wrapper resolved says success (900 is a warning, not a success). */
export const isOk = (reply: { code?: number } | null | undefined): boolean => reply != null && (!reply.code || Number(reply.code) === 200)

export const readCode = (body: unknown) => Number((body as { code?: number | string } | null)?.code) || 200

/** A gateway speaks for a server that it could not reach, or whose answer it did not wait for: the server may have done all the same. */
export const isFromGateway = (body: unknown) => [502, 503, 504].includes(readCode(body))

const REFUSED = '操作失败，请稍后重试'
const NOT_LOADED = '加载失败，请稍后重试'

interface NeedOptions {
  /** The person also hears why: a warning and a bare code show no words of their own. */
  tells?: boolean
}

/** For `useLoaded`: the reply to what a page cannot be without. It rejects when the server refuses. */
export async function needReply<Reply extends { code?: number; msg?: string }>(
  question: Promise<Reply>,
  { tells = false }: NeedOptions = {},
): Promise<Reply> {
  const reply = await question.catch((reason: unknown) => {
    if (tells) tellFailure(reason, NOT_LOADED)
    throw reason
  })
  if (isOk(reply)) return reply
  if (tells) toast(reply.msg || NOT_LOADED)
  throw reply
}

/** The reply's data alone, which has to be there. */
export async function needData<Data>(question: Promise<ApiResponse<Data>>, options?: NeedOptions): Promise<NonNullable<Data>> {
  const reply = await needReply(question, options)
  if (reply.data == null) throw reply
  return reply.data
}

/** The same for a list, which may be empty; of a nested page its rows. */
export async function needList<Row>(
  question: Promise<ApiRows<Row> | ApiResponse<Row[] | NestedPage<Row> | null>>,
  options?: NeedOptions,
): Promise<Row[]> {
  const reply = await needReply(question, options)
  const list = 'rows' in reply ? reply.rows : reply.data
  return (Array.isArray(list) ? list : list?.data) ?? []
}

/** For a request that has failed: it has shown why, unless all it knows is the reply's code. */
export function tellFailure(reason: unknown, text = REFUSED): undefined {
  if (typeof reason === 'number') toast(text)
}

/** Whether a request has got no answer: the next one may get it, without anybody having changed anything. */
export const isLost = (reason: unknown): reason is Error => reason instanceof Error

/** Whether a request has failed by the server's own decision, not by a lost line or an ended login. */
export const isRefusal = (reason: unknown) => typeof reason !== 'string' && !isLost(reason)

/**
 * Whether the server has taken a change. When it has not, the person knows why. An error of the server often means that
 * things have changed since the page loaded them: `lookAgain` is the page's chance to show how they stand. `failedText`
 * is for a reply that gives no reason.
 */
export async function isTaken(change: Promise<ApiResponse>, lookAgain: () => unknown = () => {}, failedText = REFUSED): Promise<boolean> {
  try {
    const reply = await change
    if (!isOk(reply)) toast(reply.msg || failedText)
    return isOk(reply)
  } catch (reason) {
    tellFailure(reason, failedText)
    if (isRefusal(reason)) lookAgain()
    return false
  }
}

interface ReadOptions {
  /** For what the person has not asked for, such as a counter: nothing is said beyond the request's own words. */
  quiet?: boolean
  /** What the person hears where the server answers, but has nothing. */
  missing?: string
  /** The server has answered, but not with what was asked for: things may have changed. */
  lookAgain?: () => unknown
}

/**
 * What a question to the server has brought: the reply's data or rows, null when it holds none. Undefined when it has
 * failed, and the person knows why.
 */
export async function dataOf<Data>(question: Promise<ApiResponse<Data>>, options?: ReadOptions): Promise<Data | undefined>
export async function dataOf<Row>(question: Promise<ApiRows<Row>>, options?: ReadOptions): Promise<Row[] | undefined>
export async function dataOf(
  question: Promise<ApiResponse | ApiRows<unknown>>,
  { quiet = false, missing, lookAgain = () => {} }: ReadOptions = {},
) {
  try {
    const reply = await question
    if (isOk(reply)) {
      const { rows, total, data }: Partial<ApiRows<unknown> & ApiResponse> = reply
      // An empty list may come without its rows.
      const found = rows ?? data ?? (total === undefined ? null : [])
      if (found === null && missing) toast(missing)
      return found
    }
    if (!quiet) toast(reply.msg || NOT_LOADED)
    lookAgain()
  } catch (reason) {
    if (!quiet) tellFailure(reason, NOT_LOADED)
    if (isRefusal(reason)) lookAgain()
  }
  return undefined
}
