import { shell } from './native/shell'

declare module './native/types' {
  interface OrvaneShell {
    /** Opens a WebSocket with headers, which browsers can't send. */
    openWebSocket?(url: string, headers: Record<string, string>): WebSocket
  }
}

/** Opens a WebSocket. The headers are only sent in a native shell. */
export const openWebSocket = (url: string, { headers = {} }: { headers?: Record<string, string> } = {}): WebSocket =>
  shell().openWebSocket?.(url, headers) ?? new WebSocket(url)
