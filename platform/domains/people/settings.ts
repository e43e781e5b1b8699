import type { Platform } from '../../platform'
import { ok, refuse, rows } from '../../replies'
import { adjustPoints } from '../money/points'
import { findUser, toPublicUser } from './profile'
import { bankCards, hashPassword, isCorrectPassword, users } from './records'
import { checkCode, isPhone, sendCode, consumeCode } from './smsCodes'

/** Account settings: phone, real name, bank cards and minor mode. Also gifts of points. */
export function serveSettings(platform: Platform) {
  const { api, db } = platform

  const checkFreePhone = (phone: string) => {
    if (!isPhone(phone)) throw refuse('请输入正确的手机号')
    if (db(users).find({ phone })) throw refuse('该手机号已绑定账号')
  }

  for (const address of ['/user/phone/bind/code', '/user/phone/change/code'])
    api.post(address, 'user', ({ text }) => {
      checkFreePhone(text('phone'))
      sendCode(platform, text('phone'))
      return ok(null, '验证码已发送')
    })

  api.post('/user/phone/bind', 'user', ({ user, text }) => {
    if (user.phone) throw refuse('已绑定手机号，请使用修改手机号')
    checkFreePhone(text('phone'))
    consumeCode(platform, text('phone'), text('code'))
    user.phone = text('phone')
    return ok(null, '绑定成功')
  })

  api.post('/user/phone/change', 'user', ({ user, text }) => {
    checkFreePhone(text('phone'))
    // Accounts created by an SMS code or WeChat start without a password.
    if (!user.passwordHash) throw refuse('您还没有登录密码，请先用账户设置里的“修改密码”设置一个')
    if (!isCorrectPassword(text('pwd'), user.passwordHash)) throw refuse('登录密码错误')
    consumeCode(platform, text('phone'), text('code'))
    user.phone = text('phone')
    return ok(null, '修改成功')
  })

  api.post('/user/real', 'user', ({ user, text }) => {
    if (user.realName) throw refuse('已完成实名认证')
    const pictures = [text('idCard'), text('idCard1'), text('idCard2')].filter(Boolean)
    const [trueName, card, phone] = [text('trueName'), text('card'), text('phoneNumber')]
    if (pictures.length < 2) throw refuse('请上传身份证正反面照片')
    if (!trueName) throw refuse('请输入您的姓名')
    if (!/^(\d{15}|\d{17}[\dXx])$/.test(card)) throw refuse('身份证号格式不正确')
    if (!isPhone(phone)) throw refuse('请输入正确的手机号')
    user.realName = { trueName, card, phone, pictures }
    return ok(null, '实名认证成功')
  })

  api.post('/user/bank/list', 'user', ({ user, ...page }) => rows(db(bankCards).list({ userId: user.id }), page))

  api.post('/user/bank', 'user', ({ user, text }) => {
    const card = { bank: text('bank'), number: text('number'), subBranch: text('subBranch'), phone: text('phone') }
    if (!/^\d{12,19}$/.test(card.number)) throw refuse('请输入正确的银行卡号')
    if (!card.bank || !card.subBranch) throw refuse('请填写开户行和开户支行')
    if (!isPhone(card.phone)) throw refuse('请输入正确的预留手机号')
    if (db(bankCards).find({ userId: user.id, number: card.number })) throw refuse('该银行卡已添加')
    return ok(db(bankCards).add({ ...card, userId: user.id }), '添加成功')
  })

  api.delete('/user/bank/:id', 'user', ({ user, text }) => {
    const card = db(bankCards).need(text('id'), '银行卡不存在', { userId: user.id })
    db(bankCards).remove(card.id)
    return ok(null, '银行卡解绑成功')
  })

  api.get('/live/teen', 'user', ({ user }) => ok({ status: user.minorMode ? 1 : 0, phone: user.minorMode?.phone ?? '' }))

  api.post('/live/teen/close/sms', 'user', ({ user }) => {
    if (!user.minorMode) throw refuse('未成年人模式未开启')
    sendCode(platform, user.minorMode.phone)
    return ok(null, '验证码已发送')
  })

  api.post('/live/teen/set', 'user', ({ user, text, number }) => {
    if (number('status') === 1) {
      // Otherwise a child could replace the password.
      if (user.minorMode) throw refuse('未成年人模式已开启')
      if (!/^\d{4}$/.test(text('password'))) throw refuse('请设置4位数字密码')
      if (!isPhone(text('phone'))) throw refuse('请输入正确的手机号')
      user.minorMode = { phone: text('phone'), passwordHash: hashPassword(text('password')), age: number('age') }
      return ok(null, '未成年人模式已开启')
    }
    if (!user.minorMode) throw refuse('未成年人模式未开启')
    if (text('sms')) consumeCode(platform, user.minorMode.phone, text('sms'))
    else if (!isCorrectPassword(text('password'), user.minorMode.passwordHash)) throw refuse('密码错误')
    user.minorMode = undefined
    return ok(null, '未成年人模式已关闭')
  })

  api.post('/user/point/send/code', 'user', ({ user }) => {
    if (!user.phone) throw refuse('请先绑定手机号')
    sendCode(platform, user.phone)
    return ok(null, '验证码已发送')
  })

  api.post('/user/point/send', 'user', ({ user, text, number }) => {
    const phone = text('phone')
    const receiver = findUser(db, { phone, id: text('id') })
    const points = number('num')
    if (!receiver) throw refuse('接收用户不存在')
    if (receiver === user) throw refuse('不能赠送给自己')
    if (!Number.isInteger(points) || points <= 0) throw refuse('请输入正确的积分数量')
    checkCode(platform, user.phone, text('code'))
    if (points > user.point) throw refuse('积分不足')
    consumeCode(platform, user.phone, text('code'))
    adjustPoints(platform, user.id, -points, '积分赠送', `赠送给${receiver.nickName}`)
    adjustPoints(platform, receiver.id, points, '积分赠送', `收到${user.nickName}的赠送`)
    return ok(toPublicUser(receiver), '积分赠送成功')
  })
}
