import { toast } from '../feedback'
import { clearLaunchArguments, launchArguments } from './launch'
import { openLivePusher } from './openLivePusher'
import { shell } from './shell'
import type { NativeBridge, PayOutcome, PayRequest } from './types'

export type * from './types'

/** Callbacks for what the simulated phone apps do. Their promises reject when the server hasn't accepted it. */
export interface SimulationCallbacks {
  /** Tells the server that money has arrived, as a payment provider does. Only then does a payment count as paid. */
  reportPayment: (request: PayRequest) => Promise<void>
  /** Sends a code to the server, as a shop's scanner does after reading it from the phone's screen. */
  submitCode: (code: string) => Promise<void>
}

let callbacks: SimulationCallbacks | undefined

/** Lets the browser simulate the missing phone apps, visibly. Undefined ends that: no real server may rely on their answers. */
export const simulatePhoneApps = (newCallbacks: SimulationCallbacks | undefined) => {
  callbacks = newCallbacks
}

/** The simulated apps, loaded on first use; undefined when nothing is simulated. */
const loadSimulation = async () =>
  callbacks &&
  (await import('./simulatedApps').catch((failure: unknown) => {
    toast('网络连接失败，请重试')
    throw failure
  }))

function leaveSharingToApp() {
  toast('请在手机App中分享到微信')
  return false
}

/** The shell answers false both when the user goes back and when WeChat isn't installed. */
async function warnIfWechatMissing(answer?: Promise<boolean>) {
  const isShared = await answer
  if (isShared === false && (await shell().isInstalled?.('wechat')) === false) toast('请先安装微信!')
  return isShared
}

/**
 * If the user leaves the pay app with the phone's own keys, it gives no answer: after 3 seconds back in this app, the outcome is
 * 'unknown'. A shorter visit to this app doesn't end the payment.
 */
async function payInShell(request: PayRequest, onLateOutcome: (answer: PayOutcome) => void = () => {}) {
  const answer = shell().pay?.(request, onLateOutcome)
  if (!answer) return undefined
  const watching = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const silence = new Promise<PayOutcome>((resolve) => {
    const giveUp = () => {
      resolve('unknown')
      answer.then(onLateOutcome, () => {})
    }
    const restartTimer = () => {
      clearTimeout(timer)
      if (document.visibilityState === 'visible') timer = setTimeout(giveUp, 3000)
    }
    document.addEventListener('visibilitychange', restartTimer, { signal: watching.signal })
  })
  return Promise.race([answer, silence]).finally(() => {
    clearTimeout(timer)
    watching.abort()
  })
}

export const canPay = () => !!(shell().pay || callbacks)
export const canSignInWithWechat = () => !!(shell().signInWithWechat || callbacks)

export const native: NativeBridge = {
  isInstalled: async (app) => canPay() && (shell().isInstalled?.(app) ?? true),
  pay: async (request, onLateOutcome) =>
    (await payInShell(request, onLateOutcome)) ?? (await loadSimulation())?.pay(request, callbacks!.reportPayment) ?? 'notInstalled',
  signInWithWechat: async () =>
    shell().signInWithWechat?.() ?? (await loadSimulation())?.signInWithWechat() ?? Promise.reject(new Error('请在手机App中登录')),
  shareToWechat: async (share) =>
    (await warnIfWechatMissing(shell().shareToWechat?.(share))) ?? (await loadSimulation())?.shareToWechat(share) ?? leaveSharingToApp(),
  sharePictureToWechat: async (share) =>
    (await warnIfWechatMissing(shell().sharePictureToWechat?.(share))) ??
    (await loadSimulation())?.sharePictureToWechat(share) ??
    leaveSharingToApp(),
  openMiniProgram: async (appId, path = '') =>
    shell().openMiniProgram?.(appId, path) ?? (await loadSimulation())?.openMiniProgram(appId, path) ?? false,
  launchArguments,
  clearLaunchArguments,
  openLivePusher,
}

/** Shows a code to the simulated scanner; resolves with true when it was read. Undefined where shops have real scanners. */
export const getSimulatedScanner = () =>
  callbacks && (async (code: string) => (await loadSimulation())?.scanCode(() => callbacks!.submitCode(code)) ?? false)
