import { shell } from './native/shell'

declare module './native/types' {
  interface OrvaneShell {
    /** Opens a WebSocket with headers, which a browser cannot send. */
    openWebSocket?(url: string, headers: Record<string, string>): WebSocket
  }
}

/** Opens a WebSocket. The headers go out where a native shell can send them. */
export const openWebSocket = (url: string, { headers = {} }: { headers?: Record<string, string> } = {}): WebSocket =>
  shell().openWebSocket?.(url, headers) ?? new WebSocket(url)
