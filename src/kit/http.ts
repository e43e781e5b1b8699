/** HTTP requests. Every failure is an Error whose message names the cause. */
import { parseJson } from './json'
import { buildUrl } from './pages/address'

const DEFAULT_TIMEOUT = 60_000
/** After this many milliseconds without progress, the connection of an upload counts as dead. */
const STALL_TIMEOUT = 60_000

interface Transfer {
  url: string
  header?: Record<string, string>
  /** Milliseconds. */
  timeout?: number
  signal?: AbortSignal
}

export interface HttpRequest extends Transfer {
  /** GET when absent. */
  method?: string
  /** The query of a GET, otherwise the body: a record is sent as JSON, a text unchanged. */
  data?: object | string | null
  responseType?: 'text' | 'arraybuffer'
}

export interface HttpReply<Body = unknown> {
  status: number
  /** JSON is already parsed. */
  body: Body
}

const networkError = (cause?: unknown) => new Error('Network Error', { cause })
const statusError = (status: number) => Object.assign(new Error(`Request failed with status code ${status}`), { status })
/**
 * The error for a reply that doesn't come from the requested server: a proxy's error page, the login page of a Wi-Fi network, an
 * empty body.
 */
export const foreignReplyError = (status: number) => (status < 300 ? networkError() : statusError(status))
const timeoutError = (ms: number) => new Error(`timeout of ${ms} ms exceeded`)

/** Runs a transfer until it times out or its caller aborts it. Calling `restartTimeout` gives it more time. */
async function withLimits<T>(
  { timeout = DEFAULT_TIMEOUT, signal }: Transfer,
  run: (signal: AbortSignal, restartTimeout: (ms?: number) => void) => Promise<T>,
) {
  const limit = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  function restartTimeout(ms = timeout) {
    clearTimeout(timer)
    timer = setTimeout(() => limit.abort(timeoutError(ms)), ms)
  }
  restartTimeout()
  const giveUp = () => limit.abort(signal?.reason)
  if (signal?.aborted) giveUp()
  signal?.addEventListener('abort', giveUp)
  try {
    limit.signal.throwIfAborted()
    return await run(limit.signal, restartTimeout)
  } catch (error) {
    if (limit.signal.aborted) throw limit.signal.reason
    throw error
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', giveUp)
  }
}

/** Turns a failed fetch, or a connection lost while reading, into a network error. */
const withNetworkError = <T>(reply: Promise<T>) =>
  reply.catch((error: unknown) => {
    throw networkError(error)
  })

/** Joins lists with ",", and writes records as JSON. */
const toQueryValue = (value: unknown) =>
  Array.isArray(value) ? value.join() : typeof value === 'object' && value ? JSON.stringify(value) : (value as string)

function addQuery(url: string, data: HttpRequest['data']): string {
  if (!data) return url
  if (typeof data === 'string') return url + (url.includes('?') ? '&' : '?') + data.replace(/^[?&]/, '')
  return buildUrl(url, Object.fromEntries(Object.entries(data).map(([key, value]) => [key, toQueryValue(value)])))
}

function parseText(text: string, status: number): unknown {
  try {
    return parseJson(text)
  } catch {
    if (status < 300 && !/^\s*<(!doctype|html)\b/i.test(text)) return text
    throw foreignReplyError(status)
  }
}

async function readBody(response: Response, responseType: HttpRequest['responseType']): Promise<unknown> {
  const isText = /\b(json|html)\b/i.test(response.headers.get('content-type') ?? '')
  // JSON or HTML in place of the requested bytes says what went wrong.
  if (responseType !== 'arraybuffer' || isText) return parseText(await withNetworkError(response.text()), response.status)
  if (!response.ok) throw statusError(response.status)
  return withNetworkError(response.arrayBuffer())
}

/** Resolves with every reply that contains data, whatever its HTTP status. */
export function sendRequest<Body = unknown>(request: HttpRequest): Promise<HttpReply<Body>> {
  const method = request.method?.toUpperCase() ?? 'GET'
  const isQuery = method === 'GET' || method === 'HEAD'
  const { data, header, responseType } = request
  const hasBody = !isQuery && data != null
  return withLimits(request, async (signal) => {
    const response = await withNetworkError(
      fetch(isQuery ? addQuery(request.url, data) : request.url, {
        method,
        headers: { ...(hasBody && { 'Content-Type': 'application/json' }), ...header },
        body: hasBody ? (typeof data === 'string' ? data : JSON.stringify(data)) : undefined,
        signal,
      }),
    )
    return { status: response.status, body: (await readBody(response, responseType)) as Body }
  })
}

export interface HttpUpload extends Transfer {
  file: Blob
  /** The form field that carries the file. */
  name?: string
  /** Further form fields. */
  formData?: Record<string, string | number>
  /** Called with the uploaded part, from 0 to 1. */
  onProgress?: (part: number) => void
}

function toForm({ file, name = 'file', formData = {} }: HttpUpload): FormData {
  const form = new FormData()
  for (const [key, value] of Object.entries(formData)) form.append(key, String(value))
  // Recordings and drawn pictures have no file name.
  form.append(name, file, file instanceof File ? file.name : `file.${file.type.match(/\/(\w+)/)?.[1] ?? 'bin'}`)
  return form
}

/** Uses XMLHttpRequest, because `fetch` doesn't report the progress of an upload. */
const sendWithProgress = (
  { url, header = {}, onProgress }: HttpUpload,
  form: FormData,
  signal: AbortSignal,
  restartTimeout: (ms?: number) => void,
) =>
  new Promise<{ status: number; text: string }>((resolve, reject) => {
    const call = new XMLHttpRequest()
    call.open('POST', url)
    for (const [name, value] of Object.entries(header)) call.setRequestHeader(name, value)
    call.upload.onprogress = ({ loaded, total }) => {
      restartTimeout(loaded < total ? STALL_TIMEOUT : undefined)
      if (total) onProgress?.(loaded / total)
    }
    call.onload = () => resolve({ status: call.status, text: call.responseText })
    call.onerror = () => reject(networkError())
    call.onabort = () => reject(signal.reason)
    signal.addEventListener('abort', () => call.abort())
    call.send(form)
  })

/** Sends one file as a multipart form. */
export const uploadFile = <Body = unknown>(upload: HttpUpload): Promise<HttpReply<Body>> =>
  withLimits(upload, async (signal, restartTimeout) => {
    const form = toForm(upload)
    if (upload.onProgress && typeof XMLHttpRequest === 'function') {
      const { status, text } = await sendWithProgress(upload, form, signal, restartTimeout)
      return { status, body: parseText(text, status) as Body }
    }
    const response = await withNetworkError(fetch(upload.url, { method: 'POST', headers: upload.header, body: form, signal }))
    const body = (await readBody(response, 'text')) as Body
    upload.onProgress?.(1)
    return { status: response.status, body }
  })

export interface HttpDownload extends Transfer {
  /** Bypasses the browser's cache, but stores the file in it. */
  bypassesCache?: boolean
  /** Called with the downloaded part, from 0 to 1, if the server sends the size. */
  onProgress?: (part: number) => void
}

function trackDownload(response: Response, onProgress: HttpDownload['onProgress']): Response {
  const total = Number(response.headers.get('content-length'))
  if (!onProgress || !response.body || !total) return response
  let received = 0
  const count = new TransformStream<Uint8Array, Uint8Array>({
    transform(bytes, stream) {
      received += bytes.length
      onProgress(Math.min(received / total, 1))
      stream.enqueue(bytes)
    },
  })
  return new Response(response.body.pipeThrough(count), response)
}

/** Downloads a file. Also resolves for a status other than 200, which the caller has to check. */
export const downloadFile = (download: HttpDownload): Promise<{ status: number; file: Blob }> =>
  withLimits(download, async (signal) => {
    const cache = download.bypassesCache ? 'reload' : 'default'
    const response = await withNetworkError(fetch(download.url, { headers: download.header, cache, signal }))
    return { status: response.status, file: await withNetworkError(trackDownload(response, download.onProgress).blob()) }
  })
