import type { LoginToken } from '@/api/account'
import type { Platform } from '../../platform'
import { ok, refuse } from '../../replies'
import type { Call } from '../../routes'
import { isOnDevice, rememberOnDevice } from './devices'
import { findUser } from './profile'
import { hashPassword, isCorrectPassword, users, wechatAccounts, type User } from './records'
import { checkCode, isPhone, sendCode, consumeCode } from './smsCodes'

const checkNewPassword = (password: string) => {
  if (password.length < 6 || password.length > 20) throw refuse('密码必须是6-20个字符')
}

/** Login, registration, forgotten passwords and switching between accounts. */
export function signIn(platform: Platform) {
  const { api, db, tokens, schedule } = platform

  const completeLogin = (call: Call, user: User) => {
    rememberOnDevice(platform, call, user)
    return ok<LoginToken>({ access_token: tokens.issue('user', user.id) }, '登录成功')
  }

  const findByPhone = (phone: string) => (phone ? db(users).find({ phone }) : undefined)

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

  /** Refuses a user name or phone number that another account already has. */
  const checkAvailable = (userName: string, phone: string) => {
    if (!userName) throw refuse('请输入用户名')
    if (!isPhone(phone)) throw refuse('请输入正确的手机号')
    // Phone numbers also work as login names, so only the owner of a number may take it as the user name.
    const isTaken = db(users).find({ userName }) || (isPhone(userName) && userName !== phone)
    if (isTaken) throw refuse('用户名已被使用')
    if (findByPhone(phone)) throw refuse('该手机号已注册，请直接登录')
  }

  api.post('/user/login', 'anyone', (call) => {
    const name = call.text('userName')
    const user = db(users).find({ userName: name }) ?? findByPhone(name)
    if (!user || !isCorrectPassword(call.text('password'), user.passwordHash)) throw refuse('用户名或密码错误')
    return completeLogin(call, user)
  })

  api.get('/user/getCode', 'anyone', ({ text }) => {
    sendCode(platform, text('phone'))
    return ok(null, '验证码已发送')
  })

  api.post('/user/phoneLogin', 'anyone', (call) => {
    const phone = call.text('phonenumber')
    consumeCode(platform, phone, call.text('code'))
    // The code proves that the phone number is the user's, so an account can be created for it.
    return completeLogin(call, findByPhone(phone) ?? addUser({ userName: `sms${phone}`, nickName: `用户${phone.slice(-4)}`, phone }))
  })

  api.post('/user/wxLogin', 'anyone', (call) => {
    const openId = call.text('openid')
    // Stands for the check by WeChat's servers that the token belongs to the openid.
    if (!openId || call.text('token') !== `token-${openId}`) throw refuse('微信登录失败，请重试')
    const account = db(wechatAccounts).get(openId) ?? db(wechatAccounts).add({ id: openId, userId: 0 })
    const user = db(users).get(account.userId)
    return user ? completeLogin(call, user) : ok({ openId })
  })

  api.post('/user/wxBinding', 'anyone', (call) => {
    const phone = call.text('phone')
    const account = db(wechatAccounts).need(call.text('openId'), '请重新使用微信登录', { userId: 0 })
    consumeCode(platform, phone, call.text('code'))
    const user = findByPhone(phone) ?? addUser({ userName: `wx${phone}`, nickName: '微信用户', phone })
    account.userId = user.id
    return completeLogin(call, user)
  })

  api.post('/user/check', 'anyone', ({ text }) => {
    checkAvailable(text('userName'), text('phone'))
    checkNewPassword(text('passWord'))
    return ok(null)
  })

  api.post('/user/register', 'anyone', ({ text }) => {
    const [userName, phone, passWord] = [text('userName'), text('phone'), text('passWord')]
    checkAvailable(userName, phone)
    checkNewPassword(passWord)
    // Despite its name, `inviterId` is usually the inviter's code.
    const inviter = text('inviterId') ? findUser(db, { phone: '', id: text('inviterId') }) : undefined
    if (text('inviterId') && !inviter) throw refuse('推荐人不存在')
    consumeCode(platform, phone, text('code'))
    addUser({ userName, phone, passwordHash: hashPassword(passWord), inviterId: inviter?.id ?? 0 })
    return ok(null, '注册成功')
  })

  // Only checks the code. Setting the new password then uses it up.
  api.post('/user/chekCode', 'anyone', ({ text }) => {
    checkCode(platform, text('phone'), text('code'))
    const user = findByPhone(text('phone'))
    if (!user) throw refuse('该手机号尚未注册')
    return ok(user.id)
  })

  api.put('/user/updateUser', 'anyone', ({ text, number }) => {
    const user = db(users).need(number('userId'), '账号与手机号不符', { phone: text('phone') })
    checkNewPassword(text('password'))
    consumeCode(platform, text('phone'), text('code'))
    user.passwordHash = hashPassword(text('password'))
    return ok(null, '密码修改成功')
  })

  api.post('/user/switchUser', 'user', (call) => {
    const user = db(users).need(call.number('userId'), '账号不存在')
    if (!isOnDevice(platform, call, user.id)) throw refuse('请重新登录该账号')
    return ok<LoginToken>({ access_token: tokens.issue('user', user.id) })
  })
}
