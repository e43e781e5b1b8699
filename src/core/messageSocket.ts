/**
 * The one connection to the message server. It speaks for the user or for one of the user's stores,
 * and comes back by itself after every loss. Its frames go out on the bus as "receiveMsg"; who wants them read
 * listens by `useFrames`.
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
/** So long who sends waits for a connection that the app itself replaces. */
const PATIENCE = 5000

/** The empty text is the user. */
export type SocketRole = '' | 'store' | 'takeoutSeller' | 'lifeServicesSeller'

interface Connection {
  socket: WebSocket
  /** The server takes frames only after the first one, which says who is there. */
  isSignedIn: boolean
  /** Ends it once, however many events tell of the loss, and plans the next one. */
  lose: (options?: { reconnect: boolean }) => void
}

let role: SocketRole = ''
let held: Connection | null = null
let heartbeat: ReturnType<typeof setInterval> | undefined
let reconnect: ReturnType<typeof setTimeout> | undefined
/** Of the server; empty until the first connection was wanted. */
let address = ''

/** The app has closed the connection itself, and the next one is near. */
let isRenewing = false
/** Who wants to send as soon as a connection has signed in. */
const waiting: (() => void)[] = []
function endWaiting() {
  isRenewing = false
  for (const go of waiting.splice(0)) go()
}

const ownRole = () => roles[role || 'user']

export const getSocketRole = () => role

/** Counts from the next connection on: `closeSocket` brings it about. */
export const setSocketRole = (next: SocketRole) => {
  role = next
}

/** Whether what is sent goes out at once, with a connection that is just coming, or not at all. */
export function lineState(): 'up' | 'coming' | 'down' {
  // A broken line leaves the socket open for a while.
  if (!navigator.onLine) return 'down'
  if (held?.socket.readyState === WebSocket.OPEN) return held.isSignedIn ? 'up' : 'coming'
  return isRenewing ? 'coming' : 'down'
}

/** So long after a reconnect the server surely knows who is there, and has refused an ended login: on a slow line, too. */
const SIGN_IN = 1000
/**
 * Has the calling component load what it has missed without a connection. The server refuses an ended login again and again,
 * which is worth one look: that gets a store its next login, and asks a user for theirs.
 */
export function useReconnect(load: () => unknown) {
  let wasTaken = true
  useBus('wsLinkSuccess', async () => {
    const line = held
    await pause(SIGN_IN)
    const isTaken = line === held
    if (isTaken || wasTaken) load()
    wasTaken = isTaken
  })
}

export const LINE_DOWN = '连接已断开，请稍后重试'

/** Resolves when the frame is on its way, rejects while the line is down. */
export async function sendFrame(text: string): Promise<void> {
  const token = ownRole().getToken()
  if (lineState() === 'coming') await Promise.race([new Promise<void>((resolve) => waiting.push(resolve)), pause(PATIENCE)])
  // Nobody speaks for who was there before.
  if (lineState() !== 'up' || ownRole().getToken() !== token) throw new Error(LINE_DOWN)
  held!.socket.send(text)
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

    const connection: Connection = {
      socket,
      isSignedIn: false,
      lose({ reconnect: again } = { reconnect: true }) {
        if (isLost) return
        isLost = true
        timers.forEach(clearTimeout)
        if (held === connection) held = null
        stopHeartbeat()
        socket.close()
        reject(new Error('连接已断开'))
        if (again) openSoon()
      },
    }
    held = connection

    socket.addEventListener('open', () => {
      if (isLost) return
      const earlier = waiting.splice(0)
      bus.emit('wsLinkSuccess')
      // What a new connection has to know, such as the live room that the person is in, goes out first.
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
      if (isLost) return
      bus.emit('receiveMsg', data)
      startHeartbeat()
    })
    const handleLoss = () => {
      // Who waits to send finds the line gone.
      if (held === connection) endWaiting()
      connection.lose()
    }
    socket.addEventListener('close', handleLoss)
    socket.addEventListener('error', handleLoss)
  })
}

/** Connects with the token of the role, in place of a connection that is still held. */
export function openSocket(url: string, token: string): Promise<void> {
  const { getToken: getRoleToken, senderType } = ownRole()
  const roleToken = getRoleToken()
  address = url
  if (token && roleToken) dropSocket()
  else endWaiting()
  const opened = token && roleToken ? connect(url, roleToken, senderType) : Promise.reject(new Error('Token 无效'))
  // A caller may leave a failure to the reconnect.
  opened.catch(() => {})
  return opened
}

/**
 * Closes the connection; the next one opens a second later with the role and token of that time. What is sent meanwhile
 * waits for it.
 */
export function closeSocket() {
  isRenewing = !!address
  if (held) held.lose()
  // A role without a token had none, but the present one may have it.
  else if (address) openSoon()
}

function dropSocket() {
  clearTimeout(reconnect)
  held?.lose({ reconnect: false })
}

/** Closes the connection and opens no other. */
export function stopSocket() {
  dropSocket()
  endWaiting()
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
