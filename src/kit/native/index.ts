import { toast } from '../feedback'
import { clearLaunchArguments, launchArguments } from './launch'
import { openLivePusher } from './openLivePusher'
import { shell } from './shell'
import type { NativeBridge, PayOutcome, PayRequest } from './types'

export type * from './types'

/** Who hears what the stand-in plays. Each promise rejects when the server has not taken it. */
export interface StandInListeners {
  /** A pay company tells the server when money has arrived: only then a payment counts as paid. */
  settle: (request: PayRequest) => Promise<void>
  /** The scanner at a counter reads codes from the phone's screen. */
  readCode: (code: string) => Promise<void>
}

let listeners: StandInListeners | undefined

/** Has the browser play the missing phone apps, visibly. Undefined ends that: no real server may rely on what they say. */
export const playPhoneApps = (hearing: StandInListeners | undefined) => {
  listeners = hearing
}

/** Undefined where nobody plays. Loaded when first used. */
const standIn = async () =>
  listeners &&
  (await import('./standIn').catch((failure: unknown) => {
    toast('网络连接失败，请重试')
    throw failure
  }))

function leaveSharingToApp() {
  toast('请在手机App中分享到微信')
  return false
}

/** A shell says false for who has gone back, and for a phone without WeChat. */
async function tellIfMissing(answer?: Promise<boolean>) {
  const isShared = await answer
  if (isShared === false && (await shell().isInstalled?.('wechat')) === false) toast('请先安装微信!')
  return isShared
}

/** Whoever leaves a pay app by the phone's own keys comes back without its answer; who only looks in goes on to pay. */
async function payInShell(request: PayRequest, hearLate: (answer: PayOutcome) => void = () => {}) {
  const answer = shell().pay?.(request, hearLate)
  if (!answer) return undefined
  const watching = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const silence = new Promise<PayOutcome>((resolve) => {
    const giveUp = () => {
      resolve('unknown')
      answer.then(hearLate, () => {})
    }
    const look = () => {
      clearTimeout(timer)
      if (document.visibilityState === 'visible') timer = setTimeout(giveUp, 3000)
    }
    document.addEventListener('visibilitychange', look, { signal: watching.signal })
  })
  return Promise.race([answer, silence]).finally(() => {
    clearTimeout(timer)
    watching.abort()
  })
}

export const canPay = () => !!(shell().pay || listeners)
export const canSignInWithWechat = () => !!(shell().signInWithWechat || listeners)

export const native: NativeBridge = {
  isInstalled: async (app) => canPay() && (shell().isInstalled?.(app) ?? true),
  pay: async (request, hearLate) =>
    (await payInShell(request, hearLate)) ?? (await standIn())?.pay(request, listeners!.settle) ?? 'notInstalled',
  signInWithWechat: async () =>
    shell().signInWithWechat?.() ?? (await standIn())?.signInWithWechat() ?? Promise.reject(new Error('请在手机App中登录')),
  shareToWechat: async (share) =>
    (await tellIfMissing(shell().shareToWechat?.(share))) ?? (await standIn())?.shareToWechat(share) ?? leaveSharingToApp(),
  sharePictureToWechat: async (share) =>
    (await tellIfMissing(shell().sharePictureToWechat?.(share))) ?? (await standIn())?.sharePictureToWechat(share) ?? leaveSharingToApp(),
  openMiniProgram: async (appId, path = '') =>
    shell().openMiniProgram?.(appId, path) ?? (await standIn())?.openMiniProgram(appId, path) ?? false,
  launchArguments,
  clearLaunchArguments,
  openLivePusher,
}

/** Shows a code to the scanner, which a browser plays; true when it was read. Undefined where counters have their own. */
export const standInScanner = () =>
  listeners && (async (code: string) => (await standIn())?.scanCode(() => listeners!.readCode(code)) ?? false)
