/** Every call to the platform's servers: one core, and six wrappers for the roles a user can have. */
import { confirmModal, toast } from '@/kit/feedback'
import { foreignReplyError, sendRequest, type HttpReply } from '@/kit/http'
import { nav } from '@/kit/nav'
import { appSettings } from './settings'
import { globalStore } from './store'
import {
  getLifeServicesSellerToken,
  getLifeServicesStaffToken,
  getStoreToken,
  getTakeoutSellerToken,
  getToken,
  getWarehouseStoreToken,
} from './tokens'

export * from './reply'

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
const LOGIN_EXPIRED = '无效的会话，或者会话已过期，请重新登录。'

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
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(value)}`)
    .join('&')
}

function buildAddress(host: string, url = '', params: object = {}) {
  const query = toQueryString(params)
  return host + url + (query && (url.includes('?') ? '&' : '?') + query)
}

let loginDialog: Promise<void> | null = null

/** Several requests can find out at the same time: one question is enough. */
function askForLogin() {
  loginDialog ??= confirmModal('登录状态已过期，您可以继续留在该页面，或者重新登录?')
    .then(async ({ confirm }) => {
      if (!confirm) return
      await globalStore.logOut()
      nav.relaunch('/pages/login/index')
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

/** Resolves with codes 200 and 900, rejects the others. */
function sortReply<Reply>({ status, body }: HttpReply<Reply>, asksForLogin: boolean): Reply {
  const envelope = body as { code?: number | string; msg?: string } | null
  // The servers answer with a record, a list or bytes, and tell an error by its code.
  if (!envelope || typeof envelope !== 'object' || (status >= 400 && !envelope.code)) throw fail(foreignReplyError(status))
  const code = Number(envelope.code) || 200
  if (code === 200 || code === 900) return body
  if (code === 401) {
    if (asksForLogin) askForLogin()
    else toast(LOGIN_EXPIRED)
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

interface Role {
  readToken: (url: string) => string
  host: 'baseUrl' | 'storeBaseUrl'
  timeout?: number
  asksForLogin?: boolean
}

type Wrapper<Options> = <Reply = unknown>(options: Options) => Promise<Reply>

const createWrapper =
  ({ readToken, host, timeout = 100_000, asksForLogin = true }: Role): Wrapper<RequestOptions & StoreRequestOptions> =>
  async <Reply>(options: RequestOptions & StoreRequestOptions) => {
    const { url = '', params, baseUrl, storeBaseUrl, headers, header, ...rest } = options
    const token = headers?.isToken === false ? '' : readToken(url)
    const reply = await sendRequest<Reply>({
      timeout,
      ...rest,
      url: baseUrl ?? storeBaseUrl ?? buildAddress(appSettings[host], url, params),
      header: { ...header, ...(token && { Authorization: `Bearer ${token}` }) },
    }).catch((failure: unknown) => {
      throw options.signal?.aborted ? failure : fail(failure)
    })
    return sortReply(reply, asksForLogin)
  }

export const request: Wrapper<RequestOptions> = createWrapper({ readToken: getToken, host: 'baseUrl' })

export const takeoutSellerRequest: Wrapper<RequestOptions> = createWrapper({
  readToken: getTakeoutSellerToken,
  host: 'storeBaseUrl',
})

export const lifeStoreRequest: Wrapper<RequestOptions> = createWrapper({
  readToken: getLifeServicesSellerToken,
  host: 'storeBaseUrl',
})

export const staffRequest: Wrapper<RequestOptions> = createWrapper({
  readToken: getLifeServicesStaffToken,
  host: 'storeBaseUrl',
})

/** The mall stores and the cloud-warehouse stores share an API, but not their tokens. */
export const storeRequest: Wrapper<StoreRequestOptions> = createWrapper({
  readToken: (url) => (url.includes('warehousestore') ? getWarehouseStoreToken() : getStoreToken()),
  host: 'storeBaseUrl',
  timeout: 10_000,
  asksForLogin: false,
})

/** The housing service has users of its own; their token goes out in place of the user's. */
export const houseRequest: Wrapper<RequestOptions> = (options) =>
  request({
    ...options,
    headers: { isToken: false },
    header: { ...options.header, Authorization: `Bearer ${globalStore.house.token ?? ''}` },
  })
