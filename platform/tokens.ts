import { randomBytes } from 'node:crypto'
import { table, type DataContext } from './records'

/** Each role signs in separately and has its own token. */
export type Role = 'user' | 'store' | 'warehouseStore' | 'takeoutSeller' | 'lifeSeller' | 'lifeStaff' | 'house'

export interface Token {
  /** The token itself. */
  id: string
  role: Role
  userId: number
  /** The shop of a seller's token; 0 for other roles. */
  shopId: number
  endsAt: number
}

const LIFETIME = 30 * 24 * 3600_000

const tokens = table<Token>('tokens')

export class Tokens {
  constructor(private readonly context: DataContext) {}

  issue(role: Role, userId: number, shopId = 0): string {
    const { db, schedule } = this.context
    const id = randomBytes(24).toString('base64url')
    return db(tokens).add({ id, role, userId, shopId, endsAt: schedule.now() + LIFETIME }).id
  }

  /** Returns undefined once the token has expired. */
  find(id: string): Token | undefined {
    const token = this.context.db(tokens).get(id)
    return token && token.endsAt > this.context.schedule.now() ? token : undefined
  }

  end(id: string) {
    this.context.db(tokens).remove(id)
  }

  /** Signs a user out everywhere, or only from one role. */
  endAll(userId: number, role?: Role) {
    this.context.db(tokens).removeAll((token) => token.userId === userId && (!role || token.role === role))
  }
}
