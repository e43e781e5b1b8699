/** What the code page does with a full code, by the flow that opened it. */
import { maskWhile, toast } from '@/kit/feedback'
import { nav, type PageQuery } from '@/kit/nav'
import { bindWechatPhone, checkSmsCode, registerUser, sendPoints, smsCodeLogin, type LoginToken } from '@/api/account'
import { isOk, isTaken, type ApiResponse } from '@/core/request'
import { startSession } from '@/core/session'

/** The registration form. It comes in memory, so that the password stands in no address. */
export interface RegistrationForm {
  userName: string
  passWord: string
  inviterId: string
}

/** What the page before gives in memory. */
export interface HandedToCode extends RegistrationForm {
  /** Sees to it that points which `send` gives away go once, and resolves with whether they have gone. */
  spend?: (points: number, send: () => Promise<ApiResponse>) => Promise<boolean>
}

/** A new account, for its first login. */
export interface HandedToLogin {
  userName: string
  password: string
}

type Flow = (code: string, query: PageQuery, handed: HandedToCode) => Promise<void>

const logIn = (login: Promise<ApiResponse<LoginToken>>) => maskWhile(enter(login), '登录中', { stays: true })
async function enter(login: Promise<ApiResponse<LoginToken>>) {
  const reply = await login
  if (!isOk(reply)) return toast(reply.msg)
  await startSession(reply.data.access_token)
  nav.switchTab('/pages/index/index')
}

const askNewPassword =
  (type?: 'edit'): Flow =>
  async (code, { phoneNumber = '' }) => {
    const reply = await checkSmsCode({ phone: phoneNumber, code })
    if (!isOk(reply)) return toast(reply.msg)
    nav.push('/pages/login/forgotSetNewPassword', { phoneNumber, userId: reply.data, code, type })
  }

export const codeFlows: Record<string, Flow> = {
  login: (code, { phoneNumber = '' }) => logIn(smsCodeLogin({ phonenumber: phoneNumber, code })),
  openId: (code, { phoneNumber = '', openId = '' }) => logIn(bindWechatPhone({ phone: phoneNumber, openId, code })),
  async register(code, { phoneNumber = '' }, { userName, passWord, inviterId }) {
    const reply = await registerUser({ userName, passWord, inviterId, code, phone: phoneNumber })
    if (!isOk(reply)) return toast(reply.msg)
    toast('注册成功', 2000)
    const account: HandedToLogin = { userName, password: passWord }
    nav.redirect('/pages/login/index', undefined, { handed: account })
  },
  reset: askNewPassword(),
  edit: askNewPassword('edit'),
  async sendPoint(code, { params = '{}' }, { spend = (_, send) => isTaken(send()) }) {
    const gift = JSON.parse(params)
    const isStillHere = nav.here()
    if (
      !(await maskWhile(
        spend(Number(gift.num), () => sendPoints({ ...gift, code })),
        '验证中...',
        { stays: true },
      ))
    )
      return
    toast('积分赠送成功')
    if (isStillHere()) nav.back(2)
  },
}
