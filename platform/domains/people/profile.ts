import type { UserInfo } from '@/core/store/records'
import QRCode from 'qrcode'
import type { Platform } from '../../platform'
import { ok, refuse } from '../../replies'
import { users, type User } from './records'

/** A user as the user themselves sees it. */
export const toUserInfo = (user: User): UserInfo => {
  const { id, phone, realName, minorMode, passwordHash: _, ...open } = user
  return {
    ...open,
    userId: id,
    phonenumber: phone,
    isTeen: minorMode ? 1 : 0,
    isReal: realName ? 1 : 0,
    trueName: realName?.trueName ?? '',
  }
}

/** A user as everyone sees it. */
export const toPublicUser = ({ id, userCode, nickName, avatar }: User) => ({ userId: id, userCode, nickName, avatar })

/** The signed-in user's record, and the codes by which others find them. */
export function profile({ api, db }: Platform) {
  api.get('/user/getInfo', 'user', ({ user }) => ok(toUserInfo(user)))

  api.post('/user/search', 'user', ({ text, number }) => {
    const phone = text('phone')
    const user = phone ? db(users).find({ phone }) : db(users).get(number('id'))
    return ok(user ? toPublicUser(user) : null)
  })

  api.post('/user/qrcode', 'user', async ({ text }) => {
    const [sort, id] = [text('sort'), text('id')]
    if (!['product', 'agent', 'video', 'live', 'user'].includes(sort) || !id) throw refuse('生成失败')
    const picture = await QRCode.toBuffer(JSON.stringify({ sort, id }), { width: 400, margin: 1 })
    return new Response(new Uint8Array(picture), { headers: { 'Content-Type': 'image/png' } })
  })
}
