/** The one request that the web page sends while the app is still on its way. */
import { sendRequest, type HttpReply, type HttpRequest } from '@/kit/http'

declare global {
  interface Window {
    earlyRequest?: { text: string; reply: Promise<HttpReply> }
  }
}

/** All that a server sees of a request. */
const describe = ({ url, method, data, header }: HttpRequest) => JSON.stringify([url, method, data, header])

export function sendEarly<Body>(request: HttpRequest): Promise<HttpReply<Body>> {
  const reply = sendRequest<Body>(request)
  window.earlyRequest = { text: describe(request), reply }
  return reply
}

/** The reply on its way to the very same request; undefined when there is none, or it has been taken. */
export function takeEarlyReply(request: HttpRequest): Promise<HttpReply> | undefined {
  const early = window.earlyRequest
  if (!early || early.text !== describe(request)) return undefined
  delete window.earlyRequest
  return early.reply
}
