/**
 * The app's connection to the message server, signed in as the user or as one of the user's stores. It reconnects by itself.
 * Frames are emitted on the bus as "receiveMsg"; `useFrames` delivers them parsed.
 */
import { bus, useBus } from '@/kit/bus'
import { openWebSocket } from '@/kit/socket'
import { readJsonText } from './jsonText'
import { roles } from './roles'
import { pause } from './timing'
import { getToken } from './tokens'

const RECONNECT_DELAY = 1000
const LOGIN_DELAY = 100
const HEARTBEAT_DELAY = 5000
const HEARTBEAT_INTERVAL = 10_000
/** How long `sendFrame` waits for a connection that the app itself is replacing, in milliseconds. */
const SEND_TIMEOUT = 5000

/** The empty string stands for the user. */
export type SocketRole = '' | 'store' | 'takeoutSeller' | 'lifeServicesSeller'

interface Connection {
  socket: WebSocket
  /** Whether the login frame has been sent. The server accepts no other frame before it. */
  isSignedIn: boolean
  /** Closes the connection and schedules the next one. Does nothing when called again. */
  disconnect: (options?: { reconnect: boolean }) => void
}

let role: SocketRole = ''
let currentConnection: Connection | null = null
let heartbeat: ReturnType<typeof setInterval> | undefined
let reconnect: ReturnType<typeof setTimeout> | undefined
/** URL of the message server; empty until the first connection is requested. */
let address = ''

/** True while the app has closed the connection itself and is about to open the next one. */
let isReplacing = false
/** Callbacks of `sendFrame` calls that wait until a connection has signed in. */
const waiting: (() => void)[] = []
function endWaiting() {
  isReplacing = false
  for (const go of waiting.splice(0)) go()
}

const currentRole = () => roles[role || 'user']

export const getSocketRole = () => role

/** Takes effect on the next connection, which `closeSocket` triggers. */
export const setSocketRole = (next: SocketRole) => {
  role = next
}

/** Whether a frame would be sent at once, after a connection that is just opening, or not at all. */
export function getConnectionState(): 'up' | 'coming' | 'down' {
  // The socket stays open for a while after the network is lost.
  if (!navigator.onLine) return 'down'
  if (currentConnection?.socket.readyState === WebSocket.OPEN) return currentConnection.isSignedIn ? 'up' : 'coming'
  return isReplacing ? 'coming' : 'down'
}

/** Milliseconds to wait after a reconnect. By then the server has refused an expired login, even on a slow network. */
const LOGIN_CHECK_DELAY = 1000
/**
 * Calls `load` after a reconnect, so that the calling component catches up on what it missed. While the server keeps refusing an
 * expired login, `load` runs only once: its requests renew a store's login, or ask the user to sign in again.
 */
export function useReconnect(load: () => unknown) {
  let wasAccepted = true
  useBus('wsLinkSuccess', async () => {
    const connection = currentConnection
    await pause(LOGIN_CHECK_DELAY)
    const isAccepted = connection === currentConnection
    if (isAccepted || wasAccepted) load()
    wasAccepted = isAccepted
  })
}

export const CONNECTION_LOST = '连接已断开，请稍后重试'

/** Resolves when the frame has been sent. Rejects if there is no connection. */
export async function sendFrame(text: string): Promise<void> {
  const token = currentRole().getToken()
  if (getConnectionState() === 'coming') await Promise.race([new Promise<void>((resolve) => waiting.push(resolve)), pause(SEND_TIMEOUT)])
  // The role or login may have changed while the frame was waiting. It must not be sent under a different one.
  if (getConnectionState() !== 'up' || currentRole().getToken() !== token) throw new Error(CONNECTION_LOST)
  currentConnection!.socket.send(text)
}

/** The next connection uses the role and the token that are current when it opens. */
function scheduleReconnect() {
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
    let isClosed = false

    const connection: Connection = {
      socket,
      isSignedIn: false,
      disconnect({ reconnect: again } = { reconnect: true }) {
        if (isClosed) return
        isClosed = true
        timers.forEach(clearTimeout)
        if (currentConnection === connection) currentConnection = null
        stopHeartbeat()
        socket.close()
        reject(new Error('连接已断开'))
        if (again) scheduleReconnect()
      },
    }
    currentConnection = connection

    socket.addEventListener('open', () => {
      if (isClosed) return
      const earlier = waiting.splice(0)
      bus.emit('wsLinkSuccess')
      // Frames that listeners have just sent, such as the one that joins the current live room, go out first.
      waiting.push(...earlier)
      const login = JSON.stringify({ token: roleToken, senderType })
      const sendLogin = () => {
        socket.send(login)
        connection.isSignedIn = true
        endWaiting()
      }
      timers.push(setTimeout(sendLogin, LOGIN_DELAY), setTimeout(startHeartbeat, HEARTBEAT_DELAY))
      resolve()
    })
    socket.addEventListener('message', ({ data }) => {
      if (isClosed) return
      bus.emit('receiveMsg', data)
      startHeartbeat()
    })
    const handleLoss = () => {
      // Waiting `sendFrame` calls now fail.
      if (currentConnection === connection) endWaiting()
      connection.disconnect()
    }
    socket.addEventListener('close', handleLoss)
    socket.addEventListener('error', handleLoss)
  })
}

/** Connects with the token of the current role. Replaces an existing connection. */
export function openSocket(url: string, token: string): Promise<void> {
  const { getToken: getRoleToken, senderType } = currentRole()
  const roleToken = getRoleToken()
  address = url
  if (token && roleToken) dropSocket()
  else endWaiting()
  const opened = token && roleToken ? connect(url, roleToken, senderType) : Promise.reject(new Error('Token 无效'))
  // Callers may ignore a failure and rely on the reconnect.
  opened.catch(() => {})
  return opened
}

/**
 * Closes the connection. The next one opens a second later, with the role and the token that are current then. Frames sent in
 * between wait for it.
 */
export function closeSocket() {
  isReplacing = !!address
  if (currentConnection) currentConnection.disconnect()
  // The previous role had no token, and so no connection. The current one may have a token.
  else if (address) scheduleReconnect()
}

function dropSocket() {
  clearTimeout(reconnect)
  currentConnection?.disconnect({ reconnect: false })
}

/** Closes the connection without opening another. */
export function stopSocket() {
  dropSocket()
  endWaiting()
}

/** A parsed frame. All listeners get the same object. */
export interface Frame {
  /** 1 chat messages, 2 and 3 notices, 4 and 5 live rooms. */
  msgType?: number | string
}

/** The latest frame, parsed once for all listeners. */
let latest: { text: unknown; frame?: Frame } = { text: undefined }

function readFrame(text: unknown): Frame | undefined {
  if (latest.text !== text) {
    const frame = typeof text === 'string' ? readJsonText<Frame>(text) : undefined
    latest = { text, frame: typeof frame === 'object' ? frame : undefined }
  }
  return latest.frame
}

/**
 * Calls the handler for frames of these types until the calling component unmounts: `useFrames<ChatMessage>([1], take)`. Damaged
 * frames are skipped. Some servers leave out the type of a chat message.
 */
export function useFrames<Kind extends Frame>(msgTypes: readonly number[], handler: (frame: Readonly<Kind>) => void) {
  useBus('receiveMsg', (text: unknown) => {
    const frame = readFrame(text)
    if (frame && msgTypes.includes(Number(frame.msgType ?? 1))) handler(frame as Kind)
  })
}

/** Id for a row that the server has not saved yet. */
export const makeClientId = () => `${Date.now()}-${String(Math.floor(Math.random() * 10_000)).padStart(4, '0')}`
