/** Sends one request while the app is still loading, and hands its reply to the app. */
import { sendRequest, type HttpReply, type HttpRequest } from '@/kit/http'

declare global {
  interface Window {
    earlyRequest?: { text: string; reply: Promise<HttpReply> }
  }
}

/** Everything the server sees of a request, to recognise the same one. */
const describe = ({ url, method, data, header }: HttpRequest) => JSON.stringify([url, method, data, header])

export function sendEarly<Body>(request: HttpRequest): Promise<HttpReply<Body>> {
  const reply = sendRequest<Body>(request)
  window.earlyRequest = { text: describe(request), reply }
  return reply
}

/** The reply to the early request if it was identical to this one. It can be taken only once. */
export function takeEarlyReply(request: HttpRequest): Promise<HttpReply> | undefined {
  const early = window.earlyRequest
  if (!early || early.text !== describe(request)) return undefined
  delete window.earlyRequest
  return early.reply
}
