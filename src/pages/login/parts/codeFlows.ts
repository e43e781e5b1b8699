/** What the code page does with a full code, by the flow that opened it. */
import { hideLoading, showLoading, toast } from '@/kit/feedback'
import { nav, type PageQuery } from '@/kit/nav'
import { storage } from '@/kit/storage'
import { bindWechatPhone, checkSmsCode, registerUser, sendPoints, smsCodeLogin, type LoginToken } from '@/api/account'
import { getUserPoints } from '@/api/user'
import { isOk, type ApiResponse } from '@/core/request'
import { startSession } from '@/core/session'

/** The registration form. It comes in memory, so that the password stands in no address. */
export interface RegistrationForm {
  userName: string
  passWord: string
  inviterId: string
}

/** What the page before gives in memory. */
export interface HandedToCode extends RegistrationForm {
  /** What the giver of points has before. */
  heldPoints?: number
}

type Flow = (code: string, query: PageQuery, handed: HandedToCode) => Promise<void>

async function behindMask(text: string, action: () => Promise<void>) {
  showLoading(text)
  try {
    await action()
  } finally {
    hideLoading()
  }
}

const logIn = (send: () => Promise<ApiResponse<LoginToken>>) =>
  behindMask('登录中', async () => {
    const reply = await send()
    if (!isOk(reply)) return toast(reply.msg)
    await startSession(reply.data.access_token)
    nav.switchTab('/pages/index/index')
  })

const askNewPassword =
  (type?: 'edit'): Flow =>
  async (code, { phoneNumber = '' }) => {
    const reply = await checkSmsCode({ phone: phoneNumber, code })
    if (!isOk(reply)) return toast(reply.msg)
    nav.push('/pages/login/forgotSetNewPassword', { phoneNumber, userId: reply.data, code, type })
  }

export const codeFlows: Record<string, Flow> = {
  login: (code, { phoneNumber = '' }) => logIn(() => smsCodeLogin({ phonenumber: phoneNumber, code })),
  openId: (code, { phoneNumber = '', openId = '' }) => logIn(() => bindWechatPhone({ phone: phoneNumber, openId, code })),
  async register(code, { phoneNumber = '' }, { userName, passWord, inviterId }) {
    const reply = await registerUser({ userName, passWord, inviterId, code, phone: phoneNumber })
    if (!isOk(reply)) return toast(reply.msg)
    toast('注册成功', 2000)
    nav.redirect('/pages/login/index')
  },
  reset: askNewPassword(),
  edit: askNewPassword('edit'),
  sendPoint: (code, { params = '{}' }, { heldPoints }) =>
    behindMask('验证中...', async () => {
      const gift = JSON.parse(params)
      try {
        const reply = await sendPoints({ ...gift, code })
        if (!isOk(reply)) return toast(reply.msg)
      } catch (reason) {
        // When the reply to an earlier try was lost, the points have gone already: they must not go twice.
        if (heldPoints === undefined) throw reason
        const { data: left } = await getUserPoints()
        if (Number(left) !== heldPoints - gift.num) throw reason
      }
      toast('积分赠送成功')
      storage.set('sendPointSuccess', true)
      nav.back(2)
    }),
}
