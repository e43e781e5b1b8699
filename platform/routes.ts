import type { Context } from 'hono'
import { Hono } from 'hono/quick'
import { users, type User } from './domains/people/records'
import type { Platform } from './platform'
import { Refusal, signedOut, type Page } from './replies'
import type { Role, Token } from './tokens'

/** Who may call: one role, several, or anyone. With 'anyone', `user` is undefined for guests. */
export type Caller = Role | 'anyone' | readonly Role[]

type Fields = Record<string, unknown>

/** A request, as passed to the function that handles it. */
export interface Call<Who extends Caller = Caller> extends Page {
  /** The signed-in user. For a seller's token, the user to whom it was issued. */
  user: Who extends 'anyone' ? User | undefined : User
  /** The shop of a seller's token; 0 for other roles. */
  shopId: number
  role: Role | undefined
  /** Id of the calling device. It survives logging out and in again. */
  device: string
  request: Request
  /** The parsed JSON body, or the raw text if it isn't JSON. */
  body: unknown
  /** A field of the path, the body or the query, as text; "" if missing. */
  text(field: string): string
  /** Like `text`, as a number; 0 if missing or not a number. */
  number(field: string): number
  /** A list, sent as an array or separated by commas. */
  list(field: string): string[]
  /** The named fields that the body contains. A form can change no others. */
  pick<T extends object>(...fields: (keyof T & string)[]): Partial<T>
}

/** Handles a request and returns the reply's body. A `Response` is sent as it is. */
type Rule<Who extends Caller> = (call: Call<Who>) => unknown

export interface Route {
  method: string
  path: string
  caller: Caller
  rule: Rule<Caller>
}

const toShape = (path: string) => path.replace(/:\w+/g, ':')

/** Registers endpoints under a path prefix: `api.get('/user/getBalance', 'user', ({ user }) => ok(…))`. */
export class Routes {
  constructor(
    private readonly prefix: string,
    private readonly routes: Route[],
    private readonly known: Set<string>,
  ) {}

  get<const Who extends Caller>(path: string, caller: Who, rule: Rule<Who>) {
    this.add('GET', path, caller, rule)
  }

  post<const Who extends Caller>(path: string, caller: Who, rule: Rule<Who>) {
    this.add('POST', path, caller, rule)
  }

  put<const Who extends Caller>(path: string, caller: Who, rule: Rule<Who>) {
    this.add('PUT', path, caller, rule)
  }

  delete<const Who extends Caller>(path: string, caller: Who, rule: Rule<Who>) {
    this.add('DELETE', path, caller, rule)
  }

  private add<Who extends Caller>(method: string, address: string, caller: Who, rule: Rule<Who>) {
    const path = this.prefix + address
    const shape = `${method} ${toShape(path)}`
    if (this.known.has(shape)) throw new Error(`${method} ${path} is registered twice`)
    this.known.add(shape)
    this.routes.push({ method, path, caller, rule: rule as Rule<Caller> })
  }
}

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null && !Array.isArray(value)

async function readBody(request: Request): Promise<unknown> {
  const isForm = request.headers.get('content-type')?.startsWith('multipart/')
  // Multipart forms stay unread here: the endpoints that need the files read them themselves.
  if (isForm || request.method === 'GET') return undefined
  const text = await request.text()
  try {
    return text ? JSON.parse(text) : undefined
  } catch {
    return text
  }
}

const toText = (value: unknown) => (typeof value === 'object' || value === undefined ? '' : String(value).trim())

const isAllowed = (caller: Caller, role: Role) => caller === role || (Array.isArray(caller) && caller.includes(role))

function findToken({ tokens }: Platform, request: Request): Token | undefined {
  const [, id] = request.headers.get('authorization')?.match(/^Bearer\s+(\S+)$/i) ?? []
  return id ? tokens.find(id) : undefined
}

interface HonoEnv {
  Bindings: { device: string }
}

async function toCall(platform: Platform, context: Context<HonoEnv>, caller: Caller): Promise<Call> {
  const request = context.req.raw
  const token = findToken(platform, request)
  const user = token && platform.db(users).get(token.userId)
  if (caller !== 'anyone' && !(user && isAllowed(caller, token.role))) throw signedOut()

  const body = await readBody(request)
  const fields = isFields(body) ? body : {}
  const value = (field: string) => context.req.param(field) ?? fields[field] ?? context.req.query(field)
  const number = (field: string) => Number(toText(value(field))) || 0
  return {
    user: user as User,
    shopId: token?.shopId ?? 0,
    role: token?.role,
    device: context.env.device,
    request,
    body,
    pageNum: Math.max(1, Math.floor(number('pageNum'))),
    pageSize: Math.min(1000, Math.max(1, Math.floor(number('pageSize')) || 10)),
    text: (field) => toText(value(field)),
    number,
    list: (field) => {
      const list = value(field)
      return (Array.isArray(list) ? list.map(toText) : toText(list).split(',')).filter(Boolean)
    },
    pick: <T extends object>(...names: (keyof T & string)[]) =>
      Object.fromEntries(names.filter((name) => fields[name] !== undefined).map((name) => [name, fields[name]])) as Partial<T>,
  }
}

/** Sorts fixed segments before parameters: "/product/cache" before "/product/:id". */
const bySegments = (a: Route, b: Route) => {
  const rank = ({ path }: Route) =>
    path
      .split('/')
      .map((part) => (part.startsWith(':') ? '1' : '0'))
      .join('')
  return rank(a).localeCompare(rank(b))
}

export function serveRoutes(platform: Platform, routes: Route[]): Hono<HonoEnv> {
  const app = new Hono<HonoEnv>()
  for (const { method, path, caller, rule } of [...routes].sort(bySegments))
    app.on(method, path, async (context) => {
      const result = await rule(await toCall(platform, context, caller))
      if (result instanceof Response) return result
      return context.json(result instanceof Refusal ? result.reply : result)
    })

  app.onError((error, context) => {
    if (error instanceof Refusal) return context.json(error.reply)
    console.error(`[platform] ${context.req.method} ${context.req.path}`, error)
    return context.json({ code: 500, msg: '服务器内部错误', data: null }, 500)
  })

  const reported = new Set<string>()
  app.notFound((context) => {
    const address = `${context.req.method} ${context.req.path}`
    if (!reported.has(address)) console.warn(`[platform] 接口不存在: ${address}`)
    reported.add(address)
    return context.json({ code: 404, msg: `接口不存在: ${address}` }, 404)
  })
  return app
}
