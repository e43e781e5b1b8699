/** What the code page does with a complete code, by the flow that opened it. */
import { maskWhile, toast } from '@/kit/feedback'
import { nav, type PageQuery } from '@/kit/nav'
import { bindWechatPhone, checkSmsCode, registerUser, sendPoints, smsCodeLogin, type LoginToken } from '@/api/account'
import { isOk, succeeds, type ApiResponse } from '@/core/request'
import { startSession } from '@/core/session'

/** The registration form. It is passed in memory, to keep the password out of the URL. */
export interface RegistrationForm {
  userName: string
  passWord: string
  inviterId: string
}

/** What the previous page passes in memory. */
export interface CodePageData extends RegistrationForm {
  /**
   * Calls `send`, which gives points away, and makes sure that they are not given twice. Resolves with whether they were sent.
   */
  spend?: (points: number, send: () => Promise<ApiResponse>) => Promise<boolean>
}

/** A new account, to fill in the login form. */
export interface LoginPageData {
  userName: string
  password: string
}

type Flow = (code: string, query: PageQuery, payload: CodePageData) => Promise<void>

const logIn = (login: Promise<ApiResponse<LoginToken>>) => maskWhile(enter(login), '登录中', { isPersistent: true })
async function enter(login: Promise<ApiResponse<LoginToken>>) {
  const reply = await login
  if (!isOk(reply)) return toast(reply.msg)
  await startSession(reply.data.access_token)
  nav.switchTab('/pages/index/index')
}

const askNewPassword =
  (type?: 'edit'): Flow =>
  async (code, { phoneNumber = '' }) => {
    const isStillHere = nav.rememberPage()
    const reply = await checkSmsCode({ phone: phoneNumber, code })
    if (!isOk(reply)) return toast(reply.msg)
    if (isStillHere()) nav.push('/pages/login/forgotSetNewPassword', { phoneNumber, userId: reply.data, code, type })
  }

export const codeFlows: Record<string, Flow> = {
  login: (code, { phoneNumber = '' }) => logIn(smsCodeLogin({ phonenumber: phoneNumber, code })),
  openId: (code, { phoneNumber = '', openId = '' }) => logIn(bindWechatPhone({ phone: phoneNumber, openId, code })),
  async register(code, { phoneNumber = '' }, { userName, passWord, inviterId }) {
    const isStillHere = nav.rememberPage()
    const reply = await registerUser({ userName, passWord, inviterId, code, phone: phoneNumber })
    if (!isOk(reply)) return toast(reply.msg)
    toast('注册成功', 2000)
    const account: LoginPageData = { userName, password: passWord }
    if (isStillHere()) nav.redirect('/pages/login/index', undefined, { payload: account })
  },
  reset: askNewPassword(),
  edit: askNewPassword('edit'),
  async sendPoint(code, { params = '{}' }, { spend = (_, send) => succeeds(send()) }) {
    const gift = JSON.parse(params)
    const isStillHere = nav.rememberPage()
    if (
      !(await maskWhile(
        spend(Number(gift.num), () => sendPoints({ ...gift, code })),
        '验证中...',
        { isPersistent: true },
      ))
    )
      return
    toast('积分赠送成功')
    if (isStillHere()) nav.back(2)
  },
}
