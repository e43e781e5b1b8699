/** The network of a page test: the platform answers in-process, and a test can replace single replies. */
import { isPlatformPath, type Platform } from '~platform/index'

export interface SentRequest {
  method: string
  /** Without the API's prefix, as in src/api. The whole URL for other servers. */
  path: string
  query: Record<string, string>
  /** Parsed JSON, or the fields of a form as a record. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each endpoint has its own
  body: any
  /** Header names are in lower case. */
  headers: Record<string, string>
}

/** The whole body of a reply, or a function that returns it and may ask the platform. A `Response` is used as it is. */
type Reply = object | string | null | ((sent: SentRequest, askPlatform: () => Promise<Response>) => unknown)

interface ReplyOptions {
  /** Only answers the next request. The platform answers the others. */
  once?: boolean
  status?: number
}

interface Rule extends ReplyOptions {
  /** The reply is held back until this resolves. */
  until?: Promise<void>
  matches: (sent: SentRequest) => boolean
  answer: (sent: SentRequest, askPlatform: () => Promise<Response>) => unknown
}

const answerOf = (reply: Reply) => (typeof reply === 'function' ? (reply as Rule['answer']) : () => reply)

/** Matches addresses such as "/order/buy", "/product/*" or "DELETE /address/5". */
function matcher(address: string) {
  const [path, method] = address.split(' ').reverse() as [string, string?]
  const pattern = new RegExp(
    `^${path
      .split('*')
      .map((text) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&'))
      .join('.*')}$`,
  )
  return (sent: SentRequest) => pattern.test(sent.path) && (!method || method === sent.method)
}

export type SentRequests = SentRequest[] & {
  /** The latest request to an address, such as "/order/buy", "/product/*" or "DELETE /address/5". */
  last: (address: string) => SentRequest | undefined
  to: (address: string) => SentRequest[]
}

const readForm = (form: FormData) => Object.fromEntries(form as unknown as Iterable<[string, unknown]>)

function readBody(body: unknown): unknown {
  if (body instanceof FormData) return readForm(body)
  if (typeof body !== 'string') return body ?? undefined
  try {
    return JSON.parse(body)
  } catch {
    return body
  }
}

const API_PREFIX = /^\/(api|store-api|life-admin)(?=\/)/

function describe(url: URL, init: RequestInit): SentRequest {
  const isOurs = url.origin === location.origin
  return {
    method: init.method?.toUpperCase() ?? 'GET',
    path: isOurs ? url.pathname.replace(API_PREFIX, '') : url.origin + url.pathname,
    query: Object.fromEntries(url.searchParams),
    body: readBody(init.body),
    headers: Object.fromEntries(
      [...(new Headers(init.headers) as unknown as Iterable<[string, string]>)].map(([name, value]) => [name.toLowerCase(), value]),
    ),
  }
}

const createNetworkError = () => new TypeError('Failed to fetch')

const untilAborted = (signal: AbortSignal | null | undefined) =>
  new Promise<never>((_, reject) => {
    if (signal?.aborted) reject(signal.reason)
    signal?.addEventListener('abort', () => reject(signal.reason))
  })

export function createNetwork(platform: Platform) {
  const sent: SentRequests = Object.assign([] as SentRequest[], {
    to: (address: string) => sent.filter(matcher(address)),
    last: (address: string) => sent.findLast(matcher(address)),
  })
  let rules: Rule[] = []
  let isCut = false
  /** The open requests. Those whose reply is held back by a test don't count. */
  const pending = new Set<SentRequest>()

  async function answerByRule(rule: Rule, request: SentRequest, askPlatform: () => Promise<Response>): Promise<Response> {
    const reply = await rule.answer(request, askPlatform)
    if (reply instanceof Response) return reply
    return new Response(JSON.stringify(reply), {
      status: rule.status ?? 200,
      headers: { 'Content-Type': 'application/json' },
    })
  }

  async function answer(url: URL, init: RequestInit, request: SentRequest): Promise<Response> {
    if (isCut) throw createNetworkError()
    const rule = rules.findLast(({ matches }) => matches(request))
    if (rule?.once) rules = rules.filter((other) => other !== rule)
    const askPlatform = () => platform.fetch(new Request(url.href, { ...init, signal: undefined }))
    if (rule?.until) {
      pending.delete(request)
      await rule.until
      if (!init.signal?.aborted) pending.add(request)
    }
    if (rule) return answerByRule(rule, request, askPlatform)
    if (url.origin === location.origin && isPlatformPath(url.pathname)) return askPlatform()
    throw createNetworkError()
  }

  async function fetch(address: string | URL, init: RequestInit = {}): Promise<Response> {
    const url = new URL(address, location.href)
    const request = describe(url, init)
    sent.push(request)
    pending.add(request)
    try {
      return await Promise.race([answer(url, init, request), untilAborted(init.signal)])
    } finally {
      pending.delete(request)
    }
  }

  /** A connection to the platform's message server. */
  class Socket extends EventTarget {
    static readonly CONNECTING = 0
    static readonly OPEN = 1
    static readonly CLOSING = 2
    static readonly CLOSED = 3
    readyState = Socket.CONNECTING
    private connection?: ReturnType<Platform['connect']>

    constructor(readonly url: string) {
      super()
      setTimeout(() => {
        if (this.readyState !== Socket.CONNECTING) return
        this.readyState = Socket.OPEN
        this.connection = platform.connect({
          send: (data) => queueMicrotask(() => this.emit(new MessageEvent('message', { data }))),
          close: () => this.close(),
        })
        this.emit(new Event('open'))
      })
    }

    send(text: string) {
      if (this.readyState !== Socket.OPEN) throw new Error('The socket is not open')
      this.connection?.onMessage(text)
    }

    close() {
      if (this.readyState === Socket.CLOSED) return
      this.readyState = Socket.CLOSED
      this.connection?.onClose()
      queueMicrotask(() => this.emit(new Event('close')))
    }

    private emit(event: Event) {
      const handler = (this as unknown as Record<string, unknown>)[`on${event.type}`]
      if (typeof handler === 'function') handler.call(this, event)
      this.dispatchEvent(event)
    }
  }

  return {
    sent,
    fetch,
    Socket,
    isIdle: () => !pending.size,
    /** Replaces the replies of an address from now on. */
    reply(address: string, reply: Reply, options: ReplyOptions = {}) {
      rules.push({ ...options, matches: matcher(address), answer: answerOf(reply) })
    },
    /** Holds back the next reply of an address until the returned function is called. By default, it is the platform's reply. */
    hold(address: string, reply: Reply = (_, askPlatform) => askPlatform()) {
      let release = () => {}
      const until = new Promise<void>((resolve) => (release = resolve))
      rules.push({ once: true, until, matches: matcher(address), answer: answerOf(reply) })
      return () => release()
    },
    /** Requests to this address fail as if there were no connection. */
    fail(address: string, options: Pick<ReplyOptions, 'once'> = {}) {
      const answer = () => {
        throw createNetworkError()
      }
      rules.push({ ...options, matches: matcher(address), answer })
    },
    /** All requests fail until the returned function is called. */
    cut() {
      isCut = true
      return () => void (isCut = false)
    },
    /** The platform handles the next request to this address, but its reply is lost. */
    loseReply(address: string) {
      const answer: Rule['answer'] = async (_, askPlatform) => {
        await askPlatform()
        throw createNetworkError()
      }
      rules.push({ once: true, matches: matcher(address), answer })
    },
  }
}
