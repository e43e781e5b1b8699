/**
 * The one connection to the message server. It speaks for the user or for one of the user's stores,
 * and comes back by itself after every loss. Its frames go out on the bus as "receiveMsg"; who wants them read
 * listens by `useFrames`.
 */
import { bus, useBus } from '@/kit/bus'
import { openWebSocket } from '@/kit/socket'
import { readJsonText } from './jsonText'
import { roles } from './roles'
import { getToken } from './tokens'

const RECONNECT_DELAY = 1000
const LOGIN_DELAY = 100
const HEARTBEAT_DELAY = 5000
const HEARTBEAT_INTERVAL = 10_000

/** The empty text is the user. */
export type SocketRole = '' | 'store' | 'takeoutSeller' | 'lifeServicesSeller'

interface Connection {
  socket: WebSocket
  /** The server takes frames only after the first one, which says who is there. */
  isSignedIn: boolean
  onSignIn: (() => void)[]
  /** Ends it once, however many events tell of the loss, and plans the next one. */
  lose: (options?: { reconnect: boolean }) => void
}

let role: SocketRole = ''
let held: Connection | null = null
let heartbeat: ReturnType<typeof setInterval> | undefined
let reconnect: ReturnType<typeof setTimeout> | undefined
/** Of the server; empty until the first connection was wanted. */
let address = ''

export const getSocketRole = () => role

/** Counts from the next connection on: `closeSocket` brings it about. */
export const setSocketRole = (next: SocketRole) => {
  role = next
}

/** Resolves when the frame is on its way, rejects while the line is down. */
export async function sendFrame(text: string): Promise<void> {
  const connection = held
  // A broken line leaves the socket open for a while.
  const isOpen = () => navigator.onLine && connection !== null && held === connection && connection.socket.readyState === WebSocket.OPEN
  if (isOpen() && !connection!.isSignedIn) await new Promise<void>((resolve) => connection!.onSignIn.push(resolve))
  if (!isOpen()) throw new Error('连接已断开，请稍后重试')
  connection!.socket.send(text)
}

/** The next connection has the role and the token of its own time. */
function openSoon() {
  clearTimeout(reconnect)
  reconnect = setTimeout(() => openSocket(address, getToken()), RECONNECT_DELAY)
}

const stopHeartbeat = () => clearInterval(heartbeat)

function startHeartbeat() {
  stopHeartbeat()
  heartbeat = setInterval(() => sendFrame('').catch(() => {}), HEARTBEAT_INTERVAL)
}

function connect(url: string, roleToken: string, senderType: number): Promise<void> {
  return new Promise((resolve, reject) => {
    const socket = openWebSocket(url, { headers: { Authorization: `Bearer ${roleToken}` } })
    const timers: ReturnType<typeof setTimeout>[] = []
    let isLost = false

    const signIn = () => {
      connection.isSignedIn = true
      for (const go of connection.onSignIn.splice(0)) go()
    }
    const connection: Connection = {
      socket,
      isSignedIn: false,
      onSignIn: [],
      lose({ reconnect: again } = { reconnect: true }) {
        if (isLost) return
        isLost = true
        timers.forEach(clearTimeout)
        if (held === connection) held = null
        // Who waits to send finds the line gone.
        signIn()
        stopHeartbeat()
        socket.close()
        reject(new Error('连接已断开'))
        if (again) openSoon()
      },
    }
    held = connection

    socket.addEventListener('open', () => {
      if (isLost) return
      bus.emit('wsLinkSuccess')
      const login = JSON.stringify({ token: roleToken, senderType })
      const sendLogin = () => {
        socket.send(login)
        signIn()
      }
      timers.push(setTimeout(sendLogin, LOGIN_DELAY), setTimeout(startHeartbeat, HEARTBEAT_DELAY))
      resolve()
    })
    socket.addEventListener('message', ({ data }) => {
      if (isLost) return
      bus.emit('receiveMsg', data)
      startHeartbeat()
    })
    socket.addEventListener('close', () => connection.lose())
    socket.addEventListener('error', () => connection.lose())
  })
}

/** Connects with the token of the role, in place of a connection that is still held. */
export function openSocket(url: string, token: string): Promise<void> {
  const { getToken: getRoleToken, senderType } = roles[role || 'user']
  const roleToken = getRoleToken()
  address = url
  if (token && roleToken) stopSocket()
  const opened = token && roleToken ? connect(url, roleToken, senderType) : Promise.reject(new Error('Token 无效'))
  // A caller may leave a failure to the reconnect.
  opened.catch(() => {})
  return opened
}

/** Closes the connection; the next one opens a second later with the role and token of that time. */
export function closeSocket() {
  if (held) held.lose()
  // A role without a token had none, but the present one may have it.
  else if (address) openSoon()
}

/** Closes the connection and opens no other. */
export function stopSocket() {
  clearTimeout(reconnect)
  held?.lose({ reconnect: false })
}

/** What came, read. All listeners get the same object. */
export interface Frame {
  /** 1 chats, 2 and 3 notices, 4 and 5 live rooms. */
  msgType?: number | string
}

/** The latest text with its frame: it is read once, however many listen. */
let latest: { text: unknown; frame?: Frame } = { text: undefined }

function readFrame(text: unknown): Frame | undefined {
  if (latest.text !== text) {
    const frame = typeof text === 'string' ? readJsonText<Frame>(text) : undefined
    latest = { text, frame: typeof frame === 'object' ? frame : undefined }
  }
  return latest.frame
}

/**
 * Hears the frames of these kinds for as long as the calling component lives: `useFrames<ChatMessage>([1], take)`.
 * Damaged ones reach nobody. Some servers leave the kind of a chat message out.
 */
export function useFrames<Kind extends Frame>(msgTypes: readonly number[], handler: (frame: Readonly<Kind>) => void) {
  useBus('receiveMsg', (text: unknown) => {
    const frame = readFrame(text)
    if (frame && msgTypes.includes(Number(frame.msgType ?? 1))) handler(frame as Kind)
  })
}

/** An id for a row that the server does not know yet. */
export const makeClientId = () => `${Date.now()}-${String(Math.floor(Math.random() * 10_000)).padStart(4, '0')}`
