import { toast } from '../feedback'
import { clearLaunchArguments, launchArguments } from './launch'
import { openLivePusher } from './openLivePusher'
import { shell } from './shell'
import type { NativeBridge, PayRequest } from './types'

export type * from './types'

/** Plays the missing phone apps in a browser, visibly. Loaded when first used. */
const standIn = () =>
  import('./standIn').catch((failure: unknown) => {
    toast('网络连接失败，请重试')
    throw failure
  })

export const native: NativeBridge = {
  isInstalled: async (app) => shell().isInstalled?.(app) ?? true,
  pay: async (request) => shell().pay?.(request) ?? (await standIn()).pay(request, settlePayment),
  signInWithWechat: async () => shell().signInWithWechat?.() ?? (await standIn()).signInWithWechat(),
  shareToWechat: async (share) => shell().shareToWechat?.(share) ?? (await standIn()).shareToWechat(share),
  sharePictureToWechat: async (share) => shell().sharePictureToWechat?.(share) ?? (await standIn()).sharePictureToWechat(share),
  openMiniProgram: async (appId, path = '') => shell().openMiniProgram?.(appId, path) ?? (await standIn()).openMiniProgram(appId, path),
  launchArguments,
  clearLaunchArguments,
  openLivePusher,
}

let settlePayment: (request: PayRequest) => Promise<void> = () => Promise.reject(new Error('No server would hear of it'))

/**
 * A pay company tells the server when money has arrived. For a payment that the stand-in plays, this
 * function does it: a payment counts as paid only after it has resolved.
 */
export const settleStandInPayments = (settle: typeof settlePayment) => {
  settlePayment = settle
}

let readCode: ((code: string) => Promise<void>) | undefined

/** The scanner at a counter reads codes from the phone's screen. For one that the stand-in plays, this function does it. */
export const settleStandInScans = (read: typeof readCode) => {
  readCode = read
}

/** Shows a code to the scanner, which a browser plays; true when it was read. Undefined where counters have their own. */
export const standInScanner = () => readCode && (async (code: string) => (await standIn()).scanCode(() => readCode!(code)))
