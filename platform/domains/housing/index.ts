import type { Platform } from '../../platform'
import { ok } from '../../replies'
import { toUserInfo } from '../people/profile'

export function housing({ api, tokens }: Platform) {
  api.post('/house/user/login', 'user', ({ user }) => ok({ access_token: tokens.issue('house', user.id), QmUser: toUserInfo(user) }))
}
