import { randomBytes } from 'node:crypto'
import { table, type Ground } from './records'

/** Each role signs in for itself and has a token of its own. */
export type Role = 'user' | 'store' | 'warehouseStore' | 'takeoutSeller' | 'lifeSeller' | 'lifeStaff' | 'house'

export interface Token {
  /** The token's text. */
  id: string
  role: Role
  userId: number
  /** The shop for which a seller's token speaks; 0 for the others. */
  shopId: number
  endsAt: number
}

const LIFETIME = 30 * 24 * 3600_000

const tokens = table<Token>('tokens')

export class Tokens {
  constructor(private readonly ground: Ground) {}

  issue(role: Role, userId: number, shopId = 0): string {
    const { db, schedule } = this.ground
    const id = randomBytes(24).toString('base64url')
    return db(tokens).add({ id, role, userId, shopId, endsAt: schedule.now() + LIFETIME }).id
  }

  /** The token's record while it is valid. */
  find(id: string): Token | undefined {
    const token = this.ground.db(tokens).get(id)
    return token && token.endsAt > this.ground.schedule.now() ? token : undefined
  }

  end(id: string) {
    this.ground.db(tokens).remove(id)
  }

  /** Ends all logins of a user, or those of one role. */
  endAll(userId: number, role?: Role) {
    this.ground.db(tokens).removeAll((token) => token.userId === userId && (!role || token.role === role))
  }
}
