/** Simulates the phone apps as sheets, in which the user or a test chooses how each call ends. */
import { toast } from '../feedback'
import { openOverlay } from '../feedback/overlays'
import SimulatedAppSheet from './SimulatedAppSheet.vue'
import type { PayOutcome, PayRequest, ShareLink, SharePicture, WechatAccount } from './types'

interface Sheet<Answer> {
  app: 'alipay' | 'wechat' | 'scanner'
  title: string
  choices: { text: string; answer: Answer }[]
  card?: Partial<Pick<ShareLink, 'title' | 'summary' | 'image' | 'link'>>
}

const ask = <Answer>(sheet: Sheet<Answer>, answerOnDismiss: Answer) => openOverlay<Answer>(SimulatedAppSheet, sheet, answerOnDismiss)

export async function pay(request: PayRequest, reportPayment: (request: PayRequest) => Promise<void>): Promise<PayOutcome> {
  const name = request.way === 'alipay' ? '支付宝' : '微信支付'
  const amount = Number(request.amount)
  const outcome = await ask<PayOutcome>(
    {
      app: request.way,
      title: amount ? `${name} · ￥${amount.toFixed(2)}` : name,
      choices: [
        { text: '支付成功', answer: 'paid' },
        { text: '取消', answer: 'cancelled' },
        { text: '支付失败', answer: 'failed' },
        { text: '未安装', answer: 'notInstalled' },
      ],
    },
    'cancelled',
  )
  if (outcome !== 'paid') return outcome
  return reportPayment(request).then(
    () => 'paid',
    () => 'failed',
  )
}

export async function scanCode(submitCode: () => Promise<void>): Promise<boolean> {
  const sheet = {
    app: 'scanner' as const,
    title: '门店扫码枪',
    choices: [
      { text: '扫码核销', answer: true },
      { text: '取消', answer: false },
    ],
  }
  if (!(await ask(sheet, false))) return false
  return submitCode().then(
    () => true,
    (failure: Error) => {
      toast(failure.message)
      return false
    },
  )
}

export async function signInWithWechat(): Promise<WechatAccount> {
  const openId = await ask(
    {
      app: 'wechat',
      title: '微信登录',
      choices: [
        { text: '微信账号一', answer: 'wechat-one' },
        { text: '微信账号二', answer: 'wechat-two' },
        { text: '取消', answer: '' },
      ],
    },
    '',
  )
  if (!openId) throw new Error('用户取消')
  return { accessToken: `token-${openId}`, openId }
}

const share = (to: ShareLink['to'], card: Sheet<boolean>['card']) =>
  ask(
    {
      app: 'wechat',
      title: to === 'chat' ? '分享给微信好友' : '分享到朋友圈',
      card,
      choices: [
        { text: '分享', answer: true },
        { text: '取消', answer: false },
      ],
    },
    false,
  )

export const shareToWechat = ({ to, ...card }: ShareLink) => share(to, card)
export const sharePictureToWechat = ({ to, picture }: SharePicture) => share(to, { title: '图片', image: picture })

export const openMiniProgram = (appId: string, path: string) =>
  ask(
    {
      app: 'wechat',
      title: '打开微信小程序',
      card: appId ? { title: appId, link: path } : undefined,
      choices: [
        { text: '已打开', answer: true },
        { text: '未安装', answer: false },
      ],
    },
    true,
  )
