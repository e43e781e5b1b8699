/** Every call to the platform's servers: one core, and six wrappers for the roles a user can have. */
import { confirmModal, toast } from '@/kit/feedback'
import { foreignReplyError, sendRequest, type HttpReply } from '@/kit/http'
import { nav } from '@/kit/nav'
import { encodeText } from '@/kit/pages/address'
import { renewToken } from './renewal'
import { roles, type RoleName } from './roles'
import { appSettings } from './settings'
import { globalStore } from './store'
import { bearer, getToken } from './tokens'

export { encodeText }
export * from './reply'

export const LOGIN_PAGE = '/pages/login/index'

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

const CONNECTION_FAILED = '后端接口连接异常'
/** Why a request is rejected whose login has ended. */
export const LOGIN_EXPIRED = '无效的会话，或者会话已过期，请重新登录。'

/** Texts for reply codes. The server's own message goes before `default`. */
export const errorCodeMessages: Partial<Record<number | 'default', string>> = {
  default: '系统未知错误，请反馈给管理员',
}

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

/** For someone who needs a login for what they want. */
function askToSignIn() {
  toast('请先登录')
  if (nav.current()?.path !== LOGIN_PAGE) nav.push(LOGIN_PAGE)
}

let loginDialog: Promise<void> | null = null

/** Several requests can find out at the same time: one question is enough. */
function askForNewLogin() {
  loginDialog ??= confirmModal('登录状态已过期，您可以继续留在该页面，或者重新登录?')
    .then(({ confirm }) => {
      if (!confirm) return
      globalStore.logOut()
      nav.relaunch(LOGIN_PAGE)
    })
    .finally(() => {
      loginDialog = null
    })
}

function describeFailure(failure: unknown): string {
  const message = failure instanceof Error ? failure.message : ''
  if (!message || message === 'Network Error') return CONNECTION_FAILED
  if (message.includes('timeout')) return '系统接口请求超时'
  if (message.includes('Request failed with status code')) return `系统接口${message.slice(-3)}异常`
  return message
}

type Envelope = { code?: number | string; msg?: string } | null

const readCode = (body: unknown) => Number((body as Envelope)?.code) || 200

/** Resolves with codes 200 and 900, rejects the others. `tellExpired` answers a 401. */
function sortReply<Reply>({ status, body }: HttpReply<Reply>, tellExpired: () => void): Reply {
  const envelope = body as Envelope
  // The servers answer with a record, a list or bytes, and tell an error by its code.
  if (!envelope || typeof envelope !== 'object' || (status >= 400 && !envelope.code)) throw fail(foreignReplyError(status))
  const code = readCode(body)
  if (code === 200 || code === 900) return body
  if (code === 401) {
    tellExpired()
    throw LOGIN_EXPIRED
  }
  if (code === 500) {
    toast(errorCodeMessages[500] ?? (envelope.msg || errorCodeMessages.default))
    throw body
  }
  throw code
}

function fail(failure: unknown) {
  toast(describeFailure(failure))
  return failure
}

interface WrapperOptions {
  role: (url: string) => RoleName
  timeout?: number
  /** Whether an expired login is asked about, or only told. */
  asksForLogin?: boolean
  /** Whether the header goes out without a token too. */
  sendsEmptyToken?: boolean
}

type Wrapper<Options> = <Reply = unknown>(options: Options) => Promise<Reply>

const createWrapper =
  ({
    role,
    timeout = 100_000,
    asksForLogin = true,
    sendsEmptyToken = false,
  }: WrapperOptions): Wrapper<RequestOptions & StoreRequestOptions> =>
  async <Reply>(options: RequestOptions & StoreRequestOptions) => {
    const { url = '', params, baseUrl, storeBaseUrl, headers, header, ...rest } = options
    const name = role(url)
    const sendsToken = headers?.isToken !== false
    const user = getToken()

    const send = (token: string) =>
      sendRequest<Reply>({
        timeout,
        ...rest,
        url: baseUrl ?? storeBaseUrl ?? buildAddress(appSettings[roles[name].host], url, params),
        header: { ...header, ...((token || sendsEmptyToken) && bearer(token)) },
      })

    /** A role's expired token is renewed without a word, and the request goes out once more. */
    async function sendAsRole() {
      const token = sendsToken ? roles[name].getToken() : ''
      const reply = await send(token)
      const renewed = sendsToken && readCode(reply.body) === 401 && (await renewToken(name, token))
      return renewed ? send(renewed) : reply
    }

    function tellExpired() {
      // What was under way when the login ended says nothing about the present one.
      if (user !== getToken()) return
      if (!user) askToSignIn()
      else if (asksForLogin) askForNewLogin()
      else toast(LOGIN_EXPIRED)
    }

    const reply = await sendAsRole().catch((failure: unknown) => {
      throw options.signal?.aborted ? failure : fail(failure)
    })
    return sortReply(reply, tellExpired)
  }

export const request: Wrapper<RequestOptions> = createWrapper({ role: () => 'user' })

export const takeoutSellerRequest: Wrapper<RequestOptions> = createWrapper({ role: () => 'takeoutSeller' })

export const lifeStoreRequest: Wrapper<RequestOptions> = createWrapper({ role: () => 'lifeServicesSeller' })

export const staffRequest: Wrapper<RequestOptions> = createWrapper({ role: () => 'lifeServicesStaff' })

/** The housing service has users of its own. Without a token it has to refuse, so that one is got. */
export const houseRequest: Wrapper<RequestOptions> = createWrapper({ role: () => 'house', sendsEmptyToken: true })

/** The mall stores and the cloud-warehouse stores share an API, but not their tokens. */
export const storeRequest: Wrapper<StoreRequestOptions> = createWrapper({
  role: (url) => (url.includes('warehousestore') ? 'warehouseStore' : 'store'),
  timeout: 10_000,
  asksForLogin: false,
})
