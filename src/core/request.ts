/** Sends every request to the platform's servers, through one wrapper for each role that a user can have. */
import { confirmModal, toast } from '@/kit/feedback'
import { foreignReplyError, sendRequest, type HttpReply, type HttpRequest } from '@/kit/http'
import { nav } from '@/kit/nav'
import { toHttpRequest, type CallOptions, type RequestOptions, type StoreRequestOptions } from './requestOptions'
import { takeEarlyReply } from './earlyRequest'
import { renewToken } from './tokenRenewal'
import { isFromGateway, readCode, readForeignStatus } from './reply'
import { roles, type RoleName } from './roles'
import { globalStore } from './store'
import { getToken } from './tokens'

export { encodeText } from '@/kit/pages/address'
export { toQueryString, type RequestOptions, type StoreRequestOptions } from './requestOptions'
export * from './reply'

export const LOGIN_PAGE = '/pages/login/index'

const CONNECTION_FAILED = '后端接口连接异常'
/** Requests reject with this text if their login has expired. */
export const LOGIN_EXPIRED = '无效的会话，或者会话已过期，请重新登录。'

/** Messages by reply code. The server's own message takes precedence over `default`. */
export const errorCodeMessages: Partial<Record<number | 'default', string>> = {
  default: '系统未知错误，请反馈给管理员',
}

/** For guests who request something that needs a login. */
function askToSignIn() {
  toast('请先登录')
  if (nav.current()?.path !== LOGIN_PAGE) nav.push(LOGIN_PAGE)
}

let loginDialog: Promise<void> | null = null

/** Several requests may fail at the same time. They share one dialog. */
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

/**
 * Whether a reply does not come from the platform's servers, which always send an object, a list or bytes, and a code with every
 * error.
 */
const isForeign = (reply: HttpReply) => {
  const { status, body } = reply
  return !body || typeof body !== 'object' || (status >= 400 && !(body as Envelope)?.code) || isFromGateway(reply)
}

/** Returns the body for codes 200 and 900, and throws for all others. A 401 calls `onExpired`. */
function unwrapReply<Reply>(reply: HttpReply<Reply>, showError: (text?: string) => void, onExpired: () => void): Reply {
  if (isForeign(reply)) {
    const failure = foreignReplyError(readForeignStatus(reply))
    showError(describeFailure(failure))
    throw failure
  }
  const { body } = reply
  const code = readCode(body)
  if (code === 200 || code === 900) return body
  if (code === 401) {
    onExpired()
    throw LOGIN_EXPIRED
  }
  if (code === 500) {
    showError(errorCodeMessages[500] ?? ((body as Envelope)?.msg || errorCodeMessages.default))
    throw body
  }
  throw code
}

/** Sends a request, or uses the reply if it was already sent successfully while the app was loading. */
function sendOnce<Reply>(request: HttpRequest): Promise<HttpReply<Reply>> {
  const send = () => sendRequest<Reply>(request)
  const early = takeEarlyReply(request) as Promise<HttpReply<Reply>> | undefined
  return early?.then((reply) => (isForeign(reply) || readCode(reply.body) !== 200 ? send() : reply), send) ?? send()
}

interface WrapperOptions {
  role: (url: string) => RoleName
  timeout?: number
  /** Whether an expired login opens a dialog, or only shows a toast. */
  asksForLogin?: boolean
  /** Whether to send the Authorization header even without a token. */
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

    /** Sends the request. If the role's token has expired, renews it without asking the user and sends the request again. */
    async function sendAsRole() {
      const token = sendsToken ? roles[name].getToken() : ''
      const reply = await send(token)
      const renewed = sendsToken && readCode(reply.body) === 401 && (await renewToken(name, token))
      return renewed ? send(renewed) : reply
    }

    function handleExpiredLogin() {
      // A guest has signed in since, so this 401 says nothing about the current login.
      if (user !== getToken()) return
      if (!user) askToSignIn()
      else if (asksForLogin) askForNewLogin()
      else toast(LOGIN_EXPIRED)
    }

    const showError = options.isQuiet ? () => {} : toast
    const reply = await sendAsRole().catch((failure: unknown) => {
      if (!options.signal?.aborted) showError(describeFailure(failure))
      throw failure
    })
    // Somebody else may be using the app by now. They must neither see an earlier user's data nor get into their stores.
    if (user && user !== getToken()) throw LOGIN_EXPIRED
    return unwrapReply(reply, showError, options.isQuiet ? () => {} : handleExpiredLogin)
  }

export const request: Wrapper<RequestOptions> = createWrapper({ role: () => 'user' })

export const takeoutSellerRequest: Wrapper<RequestOptions> = createWrapper({ role: () => 'takeoutSeller' })

export const lifeStoreRequest: Wrapper<RequestOptions> = createWrapper({ role: () => 'lifeServicesSeller' })

export const staffRequest: Wrapper<RequestOptions> = createWrapper({ role: () => 'lifeServicesStaff' })

/** The housing service has its own users. It refuses an empty token, which makes the app request a valid one. */
export const houseRequest: Wrapper<RequestOptions> = createWrapper({ role: () => 'house', sendsEmptyToken: true })

/** Mall stores and cloud-warehouse stores share an API, but have separate tokens. */
export const storeRequest: Wrapper<StoreRequestOptions> = createWrapper({
  role: (url) => (url.includes('warehousestore') ? 'warehouseStore' : 'store'),
  timeout: 10_000,
  asksForLogin: false,
})
