/** Every call to the platform's servers: one core, and six wrappers for the roles a user can have. */
import { confirmModal, toast } from '@/kit/feedback'
import { foreignReplyError, sendRequest, type HttpReply, type HttpRequest } from '@/kit/http'
import { nav } from '@/kit/nav'
import { toHttpRequest, type CallOptions, type RequestOptions, type StoreRequestOptions } from './call'
import { takeEarlyReply } from './earlyRequest'
import { renewToken } from './renewal'
import { isFromGateway, readCode } from './reply'
import { roles, type RoleName } from './roles'
import { globalStore } from './store'
import { getToken } from './tokens'

export { encodeText } from '@/kit/pages/address'
export { toQueryString, type RequestOptions, type StoreRequestOptions } from './call'
export * from './reply'

export const LOGIN_PAGE = '/pages/login/index'

const CONNECTION_FAILED = '后端接口连接异常'
/** Why a request is rejected whose login has ended. */
export const LOGIN_EXPIRED = '无效的会话，或者会话已过期，请重新登录。'

/** Texts for reply codes. The server's own message goes before `default`. */
export const errorCodeMessages: Partial<Record<number | 'default', string>> = {
  default: '系统未知错误，请反馈给管理员',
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

/** The servers answer with a record, a list or bytes, and tell an error by its code. */
const isForeign = ({ status, body }: HttpReply) =>
  !body || typeof body !== 'object' || (status >= 400 && !(body as Envelope)?.code) || isFromGateway(body)

/** Resolves with codes 200 and 900, rejects the others. `tellExpired` answers a 401. */
function sortReply<Reply>(reply: HttpReply<Reply>, tell: (text?: string) => void, tellExpired: () => void): Reply {
  if (isForeign(reply)) {
    const failure = foreignReplyError(Math.max(reply.status, readCode(reply.body)))
    tell(describeFailure(failure))
    throw failure
  }
  const { body } = reply
  const code = readCode(body)
  if (code === 200 || code === 900) return body
  if (code === 401) {
    tellExpired()
    throw LOGIN_EXPIRED
  }
  if (code === 500) {
    tell(errorCodeMessages[500] ?? ((body as Envelope)?.msg || errorCodeMessages.default))
    throw body
  }
  throw code
}

/** Sends a request, unless the web page has done so with success. */
function sendOnce<Reply>(request: HttpRequest): Promise<HttpReply<Reply>> {
  const send = () => sendRequest<Reply>(request)
  const early = takeEarlyReply(request) as Promise<HttpReply<Reply>> | undefined
  return early?.then((reply) => (isForeign(reply) || readCode(reply.body) !== 200 ? send() : reply), send) ?? send()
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
  ({ role, timeout, asksForLogin = true, sendsEmptyToken }: WrapperOptions): Wrapper<CallOptions> =>
  async <Reply>(options: CallOptions) => {
    const name = role(options.url ?? '')
    const sendsToken = options.headers?.isToken !== false
    const user = getToken()

    const send = (token: string) => sendOnce<Reply>(toHttpRequest(options, { role: name, token, timeout, sendsEmptyToken }))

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

    const tell = options.isQuiet ? () => {} : toast
    const reply = await sendAsRole().catch((failure: unknown) => {
      if (!options.signal?.aborted) tell(describeFailure(failure))
      throw failure
    })
    return sortReply(reply, tell, options.isQuiet ? () => {} : tellExpired)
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
