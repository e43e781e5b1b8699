/** Requests over the network. Every failure is an Error whose message names what went wrong. */
import { parseJson } from './json'
import { buildUrl } from './pages/address'

const DEFAULT_TIMEOUT = 60_000
/** While a file goes up, nothing has moved for so long on a dead line only. */
const STANDSTILL = 60_000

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
  /** The query of a GET, else the body: a record goes out as JSON, a text as it is. */
  data?: object | string | null
  responseType?: 'text' | 'arraybuffer'
}

export interface HttpReply<Body = unknown> {
  status: number
  /** JSON comes parsed. */
  body: Body
}

const networkError = (cause?: unknown) => new Error('Network Error', { cause })
const statusError = (status: number) => Object.assign(new Error(`Request failed with status code ${status}`), { status })
/** For a reply that is not from the server that was asked: a proxy's error page, a Wi-Fi's login page, an empty body. */
export const foreignReplyError = (status: number) => (status < 300 ? networkError() : statusError(status))
const timeoutError = (ms: number) => new Error(`timeout of ${ms} ms exceeded`)

/** Runs a transfer that ends when its time is up or its caller gives up. With `wait` its time begins anew. */
async function withLimits<T>(
  { timeout = DEFAULT_TIMEOUT, signal }: Transfer,
  run: (signal: AbortSignal, wait: (ms?: number) => void) => Promise<T>,
) {
  const limit = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  function wait(ms = timeout) {
    clearTimeout(timer)
    timer = setTimeout(() => limit.abort(timeoutError(ms)), ms)
  }
  wait()
  const giveUp = () => limit.abort(signal?.reason)
  if (signal?.aborted) giveUp()
  signal?.addEventListener('abort', giveUp)
  try {
    limit.signal.throwIfAborted()
    return await run(limit.signal, wait)
  } catch (error) {
    if (limit.signal.aborted) throw limit.signal.reason
    throw error
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', giveUp)
  }
}

/** A fetch that got no reply, or lost the line while reading it. */
const fromNetwork = <T>(reply: Promise<T>) =>
  reply.catch((error: unknown) => {
    throw networkError(error)
  })

/** Lists join their values with ",", records go out as JSON. */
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
  // A text in place of the bytes that were asked for tells why there are none.
  if (responseType !== 'arraybuffer' || isText) return parseText(await fromNetwork(response.text()), response.status)
  if (!response.ok) throw statusError(response.status)
  return fromNetwork(response.arrayBuffer())
}

/** Resolves with every reply that holds data, whatever its HTTP status. */
export function sendRequest<Body = unknown>(request: HttpRequest): Promise<HttpReply<Body>> {
  const method = request.method?.toUpperCase() ?? 'GET'
  const isQuery = method === 'GET' || method === 'HEAD'
  const { data, header, responseType } = request
  const hasBody = !isQuery && data != null
  return withLimits(request, async (signal) => {
    const response = await fromNetwork(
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
  /** Hears the sent part, from 0 to 1. */
  onProgress?: (part: number) => void
}

function toForm({ file, name = 'file', formData = {} }: HttpUpload): FormData {
  const form = new FormData()
  for (const [key, value] of Object.entries(formData)) form.append(key, String(value))
  // A recording or a drawn picture has no name of its own.
  form.append(name, file, file instanceof File ? file.name : `file.${file.type.match(/\/(\w+)/)?.[1] ?? 'bin'}`)
  return form
}

/** Only this older interface tells how much has been sent. */
const sendWithProgress = ({ url, header = {}, onProgress }: HttpUpload, form: FormData, signal: AbortSignal, wait: (ms?: number) => void) =>
  new Promise<{ status: number; text: string }>((resolve, reject) => {
    const call = new XMLHttpRequest()
    call.open('POST', url)
    for (const [name, value] of Object.entries(header)) call.setRequestHeader(name, value)
    call.upload.onprogress = ({ loaded, total }) => {
      wait(loaded < total ? STANDSTILL : undefined)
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
  withLimits(upload, async (signal, wait) => {
    const form = toForm(upload)
    if (upload.onProgress && typeof XMLHttpRequest === 'function') {
      const { status, text } = await sendWithProgress(upload, form, signal, wait)
      return { status, body: parseText(text, status) as Body }
    }
    const response = await fromNetwork(fetch(upload.url, { method: 'POST', headers: upload.header, body: form, signal }))
    const body = (await readBody(response, 'text')) as Body
    upload.onProgress?.(1)
    return { status: response.status, body }
  })

export interface HttpDownload extends Transfer {
  /** Not from the browser's cache, but into it. */
  isAnew?: boolean
  /** Hears the received part, from 0 to 1, when the server tells the size. */
  onProgress?: (part: number) => void
}

function watchReceipt(response: Response, onProgress: HttpDownload['onProgress']): Response {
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

/** Fetches a file. A status other than 200 also resolves: the caller looks at it. */
export const downloadFile = (download: HttpDownload): Promise<{ status: number; file: Blob }> =>
  withLimits(download, async (signal) => {
    const cache = download.isAnew ? 'reload' : 'default'
    const response = await fromNetwork(fetch(download.url, { headers: download.header, cache, signal }))
    return { status: response.status, file: await fromNetwork(watchReceipt(response, download.onProgress).blob()) }
  })
