import type { OtherUserInfo, UserProfile } from '@/api/user'
import type { UserInfo } from '@/core/store/records'
import QRCode from 'qrcode'
import type { Platform } from '../../platform'
import { ok, refuse } from '../../replies'
import { sumOf } from '../money/cents'
import { videos } from '../live/records/videos'
import { scoreOf } from '../live/windows/shops'
import { followedShops, shops } from '../mall/records/goods'
import { moments } from './moments/records'
import { countReactions } from './reactions'
import { users, type User } from './records'
import { hasBlockBetween, blocks, follows, isBlocked, isFollowing } from './relations'
import { isPhone } from './smsCodes'

/** A user's record, as the app reads it for that user only. */
const toUserInfo = (user: User): UserInfo => {
  const { id, phone, realName, minorMode, hasAnsweredMinorPrompt, passwordHash: _, ...open } = user
  return {
    ...open,
    userId: id,
    phonenumber: phone,
    isTeen: minorMode ? 1 : 0,
    hasTeen: hasAnsweredMinorPrompt || minorMode ? 1 : 0,
    isReal: realName ? 1 : 0,
    trueName: realName?.trueName ?? '',
  }
}

/** What everyone may see of a user. */
export const toPublicUser = ({ id, userCode, nickName, avatar }: User) => ({ userId: id, userCode, nickName, avatar })

const digitsOf = (text: string) => text.replace(/\D/g, '')

/** Finds a user by phone, or by the id or code that the app shows next to the name. The letters of the code may be left out. */
export const findUser = (db: Platform['db'], { phone, id }: { phone: string; id: string }) =>
  phone
    ? db(users).find({ phone })
    : (db(users).get(id) ?? (digitsOf(id) ? db(users).find(({ userCode }) => digitsOf(userCode) === digitsOf(id)) : undefined))

/** The star signs in the order of the year, each with its last day. */
const starSigns: [lastDay: string, name: string][] = [
  ['01-19', '摩羯座'], ['02-18', '水瓶座'], ['03-20', '双鱼座'], ['04-19', '白羊座'], ['05-20', '金牛座'], ['06-21', '双子座'], ['07-22', '巨蟹座'],
  ['08-22', '狮子座'], ['09-22', '处女座'], ['10-23', '天秤座'], ['11-22', '天蝎座'], ['12-21', '射手座'], ['12-31', '摩羯座'],
] // prettier-ignore

/** Returns the age in years and the star sign. Both are empty without a birthday. */
export function readBirthday(birthday = '', now: number) {
  const [, year, day] = birthday.match(/^(\d{4})-(\d\d-\d\d)/) ?? []
  if (!year || !day) return { years: '', argAndCon: '' }
  const today = new Date(now).toLocaleDateString('sv-SE')
  const years = Number(today.slice(0, 4)) - Number(year) - (today.slice(5) < day ? 1 : 0)
  return { years: Math.max(0, years), argAndCon: starSigns.find(([lastDay]) => day <= lastDay)?.[1] ?? '' }
}

const editable = [
  'userName',
  'nickName',
  'sex',
  'avatar',
  'background',
  'remark',
  'address',
  'birthday',
  'introduce',
  'constellation',
] as const

/** Profiles of the signed-in user and of others, the search for users, and QR codes. */
export function serveProfile(platform: Platform) {
  const { api, db, schedule } = platform

  /** Age, star sign and counters of a profile. */
  const figuresOf = ({ id, birthday }: User) => ({
    ...readBirthday(birthday, schedule.now()),
    fans: db(follows).count({ followedId: id }),
    follow: db(follows).count({ userId: id }),
    praise:
      sumOf(db(videos).list({ userId: id }), (video) => video.earlierLikes + countReactions(platform, 'videoLike', video.id)) +
      sumOf(db(moments).list({ userId: id }), (moment) => countReactions(platform, 'momentLike', moment.id)),
  })

  const shopsOf = (ownerId: number) =>
    db(shops)
      .list((shop) => shop.ownerId === ownerId && Number(shop.isAuditing) === 2)
      .map(({ id, businessName, earlierFans }) => {
        const fans = earlierFans + db(followedShops).count({ shopId: id })
        return { id, businessName, businessScore: scoreOf(platform, id) / 20, fans }
      })

  api.get('/user/getInfo', 'user', ({ user }) =>
    ok<UserInfo>({ ...toUserInfo(user), ...figuresOf(user), blockNum: db(blocks).count({ userId: user.id, type: 4 }) }),
  )

  api.post('/user/getInfo/:userId', 'user', ({ user, text }) => {
    const other = db(users).need(text('userId'), '用户不存在')
    const { introduce = '', background = '', sex, constellation = '' } = other
    return ok<OtherUserInfo>({
      ...toPublicUser(other),
      ...figuresOf(other),
      introduce,
      background,
      constellation,
      sex: sex === '0' ? 0 : sex === '1' ? 1 : 2,
      isFollow: isFollowing(platform, user.id, other.id) ? 1 : 0,
      isBlock: isBlocked(platform, user.id, 4, other.id) ? 1 : 0,
      blocked: hasBlockBetween(platform, user.id, other.id) ? 1 : 0,
      businessList: shopsOf(other.id),
    })
  })

  api.post('/user/update', 'user', ({ user, text, pick }) => {
    const change = pick<UserProfile>(...editable)
    const isText = Object.values(change).every((value) => value === null || ['string', 'number'].includes(typeof value))
    if (!isText) throw refuse('资料格式不正确')
    const userName = text('userName')
    if (userName && userName !== user.userName) {
      if (!/^[^@<>/]{2,24}$/.test(userName)) throw refuse('请设置2-24个字符,不包括@<>/等无效字符哦')
      // Phone numbers also work as login names, so only the owner of a number may take it as the user name.
      if (db(users).find({ userName }) || (isPhone(userName) && userName !== user.phone)) throw refuse('用户名已被使用')
    }
    const { inviterId = user.inviterId } = pick<UserProfile>('inviterId')
    const inviterCode = String(inviterId ?? '')
      .trim()
      .replace(/^0$/, '')
    const inviter = inviterCode ? findUser(db, { phone: '', id: inviterCode }) : undefined
    if (inviterCode && (!inviter || inviter === user)) throw refuse('推荐人不存在')
    user.inviterId = inviter?.id ?? 0
    // An empty user name is ignored, as the user could not sign in any more.
    const texts = Object.entries(change).map(([field, value]) => [field, String(value ?? '').trim()])
    Object.assign(user, Object.fromEntries(texts.filter(([field, value]) => field !== 'userName' || value)))
    return ok(null, '修改成功')
  })

  api.post('/user/teen/:isTeen', 'user', ({ user }) => {
    user.hasAnsweredMinorPrompt = true
    return ok(null)
  })

  api.post('/user/search', 'user', ({ text }) => {
    const user = findUser(db, { phone: text('phone'), id: text('id') })
    return ok(user ? toPublicUser(user) : null)
  })

  api.post('/user/qrcode', 'user', async ({ text }) => {
    const [sort, id] = [text('sort'), text('id')]
    if (!['product', 'agent', 'video', 'live', 'user'].includes(sort) || !id) throw refuse('生成失败')
    const picture = await QRCode.toBuffer(JSON.stringify({ sort, id }), { width: 400, margin: 1 })
    return new Response(new Uint8Array(picture), { headers: { 'Content-Type': 'image/png' } })
  })
}
