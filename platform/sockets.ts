import type { Role, Tokens } from './tokens'

/** The other side of a connection, independent of the transport. */
export interface Peer {
  send(text: string): void
  close(): void
}

/** Kinds of clients that exchange messages, by the role of the token they sign in with. */
export const senderTypes = { user: 1, store: 2, takeoutSeller: 5, lifeSeller: 6 } as const satisfies Partial<Record<Role, number>>
export type SenderType = (typeof senderTypes)[keyof typeof senderTypes]

/** A signed-in connection. */
export interface Client {
  senderType: SenderType
  /** The user's id, or the shop's for a seller. */
  id: number
  userId: number
  send(text: string): void
}

type FrameHandler = (frame: Record<string, unknown>, client: Client) => void

const parseFrame = (text: string): Record<string, unknown> | undefined => {
  try {
    const frame: unknown = JSON.parse(text)
    return typeof frame === 'object' && frame && !Array.isArray(frame) ? (frame as Record<string, unknown>) : undefined
  } catch {
    return undefined
  }
}

export class Sockets {
  private readonly clients = new Map<Peer, Client>()
  private readonly peers = new Set<Peer>()
  private readonly frameHandlers: FrameHandler[] = []
  private readonly disconnectHandlers: ((client: Client) => void)[] = []

  constructor(private readonly tokens: Tokens) {}

  /** Registers a handler for the frames of all signed-in clients. Each domain picks out its own. */
  onFrame(handler: FrameHandler) {
    this.frameHandlers.push(handler)
  }

  /** Registers a handler for signed-in clients that disconnect. */
  onDisconnect(handler: (client: Client) => void) {
    this.disconnectHandlers.push(handler)
  }

  isConnected(senderType: SenderType, id: number): boolean {
    return [...this.clients.values()].some((client) => client.senderType === senderType && client.id === id)
  }

  /** Sends to every connection of a user or shop. Returns false if there is none. */
  sendTo(senderType: SenderType, id: number, text: string): boolean {
    const recipients = [...this.clients.values()].filter((client) => client.senderType === senderType && client.id === id)
    for (const recipient of recipients) recipient.send(text)
    return recipients.length > 0
  }

  connect(peer: Peer) {
    this.peers.add(peer)
    return {
      onMessage: (text: string) => this.receive(peer, text),
      onClose: () => this.forget(peer),
    }
  }

  close() {
    for (const peer of this.peers) {
      this.forget(peer)
      peer.close()
    }
  }

  private receive(peer: Peer, text: string) {
    // Empty frames only keep the connection alive.
    if (!text.trim()) return
    const frame = parseFrame(text)
    const client = this.clients.get(peer)
    if (!client) return this.signIn(peer, frame)
    if (frame) for (const handler of this.frameHandlers) handler(frame, client)
  }

  private signIn(peer: Peer, frame: Record<string, unknown> = {}) {
    const token = this.tokens.find(String(frame.token ?? ''))
    const senderType = token && (senderTypes as Partial<Record<Role, SenderType>>)[token.role]
    if (!token || !senderType || senderType !== Number(frame.senderType)) {
      this.forget(peer)
      return peer.close()
    }
    const { userId, shopId } = token
    this.clients.set(peer, { senderType, id: shopId || userId, userId, send: (text) => peer.send(text) })
  }

  private forget(peer: Peer) {
    const client = this.clients.get(peer)
    this.clients.delete(peer)
    this.peers.delete(peer)
    if (client) for (const handler of this.disconnectHandlers) handler(client)
  }
}
