import type { LoginToken } from '@/api/account'
import type { Platform } from '../../platform'
import { ok, refuse } from '../../replies'
import type { Call } from '../../routes'
import { isOnDevice, rememberOnDevice } from './devices'
import { findUser } from './profile'
import { hashPassword, isPassword, users, wechatAccounts, type User } from './records'
import { checkCode, isPhone, sendCode, useCode } from './smsCodes'

const checkNewPassword = (password: string) => {
  if (password.length < 6 || password.length > 20) throw refuse('密码必须是6-20个字符')
}

/** Login, registration, forgotten passwords and switching between accounts. */
export function signIn(platform: Platform) {
  const { api, db, tokens, schedule } = platform

  const welcome = (call: Call, user: User) => {
    rememberOnDevice(platform, call, user)
    return ok<LoginToken>({ access_token: tokens.issue('user', user.id) }, '登录成功')
  }

  const byPhone = (phone: string) => (phone ? db(users).find({ phone }) : undefined)

  const addUser = (fields: Partial<User> & Pick<User, 'userName' | 'phone'>) => {
    const user = db(users).add({
      nickName: fields.userName,
      userCode: '',
      avatar: '',
      passwordHash: '',
      inviterId: 0,
      point: 0,
      createdAt: schedule.now(),
      ...fields,
    })
    user.userCode = `OR${100000 + user.id}`
    return user
  }

  /** Refuses what another account already has. */
  const checkFree = (userName: string, phone: string) => {
    if (!userName) throw refuse('请输入用户名')
    if (!isPhone(phone)) throw refuse('请输入正确的手机号')
    // A login may name the phone in place of the user name.
    const isTaken = db(users).find({ userName }) || (isPhone(userName) && userName !== phone)
    if (isTaken) throw refuse('用户名已被使用')
    if (byPhone(phone)) throw refuse('该手机号已注册，请直接登录')
  }

  api.post('/user/login', 'anyone', (call) => {
    const name = call.text('userName')
    const user = db(users).find({ userName: name }) ?? byPhone(name)
    if (!user || !isPassword(call.text('password'), user.passwordHash)) throw refuse('用户名或密码错误')
    return welcome(call, user)
  })

  api.get('/user/getCode', 'anyone', ({ text }) => {
    sendCode(platform, text('phone'))
    return ok(null, '验证码已发送')
  })

  api.post('/user/phoneLogin', 'anyone', (call) => {
    const phone = call.text('phonenumber')
    useCode(platform, phone, call.text('code'))
    // The code has proved whose number it is.
    return welcome(call, byPhone(phone) ?? addUser({ userName: `sms${phone}`, nickName: `用户${phone.slice(-4)}`, phone }))
  })

  api.post('/user/wxLogin', 'anyone', (call) => {
    const openId = call.text('openid')
    // What WeChat's own servers would confirm: the token belongs to the openid.
    if (!openId || call.text('token') !== `token-${openId}`) throw refuse('微信登录失败，请重试')
    const account = db(wechatAccounts).get(openId) ?? db(wechatAccounts).add({ id: openId, userId: 0 })
    const user = db(users).get(account.userId)
    return user ? welcome(call, user) : ok({ openId })
  })

  api.post('/user/wxBinding', 'anyone', (call) => {
    const phone = call.text('phone')
    const account = db(wechatAccounts).need(call.text('openId'), '请重新使用微信登录', { userId: 0 })
    useCode(platform, phone, call.text('code'))
    const user = byPhone(phone) ?? addUser({ userName: `wx${phone}`, nickName: '微信用户', phone })
    account.userId = user.id
    return welcome(call, user)
  })

  api.post('/user/check', 'anyone', ({ text }) => {
    checkFree(text('userName'), text('phone'))
    checkNewPassword(text('passWord'))
    return ok(null)
  })

  api.post('/user/register', 'anyone', ({ text }) => {
    const [userName, phone, passWord] = [text('userName'), text('phone'), text('passWord')]
    checkFree(userName, phone)
    checkNewPassword(passWord)
    // People know each other's code, not the id.
    const inviter = text('inviterId') ? findUser(db, { phone: '', id: text('inviterId') }) : undefined
    if (text('inviterId') && !inviter) throw refuse('推荐人不存在')
    useCode(platform, phone, text('code'))
    addUser({ userName, phone, passwordHash: hashPassword(passWord), inviterId: inviter?.id ?? 0 })
    return ok(null, '注册成功')
  })

  // The code is used up by the new password that follows.
  api.post('/user/chekCode', 'anyone', ({ text }) => {
    checkCode(platform, text('phone'), text('code'))
    const user = byPhone(text('phone'))
    if (!user) throw refuse('该手机号尚未注册')
    return ok(user.id)
  })

  api.put('/user/updateUser', 'anyone', ({ text, number }) => {
    const user = db(users).need(number('userId'), '账号与手机号不符', { phone: text('phone') })
    checkNewPassword(text('password'))
    useCode(platform, text('phone'), text('code'))
    user.passwordHash = hashPassword(text('password'))
    return ok(null, '密码修改成功')
  })

  api.post('/user/switchUser', 'user', (call) => {
    const user = db(users).need(call.number('userId'), '账号不存在')
    if (!isOnDevice(platform, call, user.id)) throw refuse('请重新登录该账号')
    return ok<LoginToken>({ access_token: tokens.issue('user', user.id) })
  })
}
