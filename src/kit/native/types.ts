/** What only a phone app can do. A WebView shell offers it to the page as `window.orvaneShell`. */

export type PayRequest = { /** Yuan, shown by the stand-in. */ amount?: number | string } & (
  | { way: 'alipay'; /** The signed order text from the server, handed on unchanged. */ order: string }
  | {
      way: 'wechat'
      appid: string
      noncestr: string
      package: string
      partnerid: string
      prepayid: string
      timestamp: string | number
      sign: string
    }
)
export type PayOutcome = 'paid' | 'cancelled' | 'failed' | 'notInstalled'

export interface WechatAccount {
  accessToken: string
  openId: string
}

export interface ShareLink {
  to: 'chat' | 'moments'
  link: string
  title?: string
  summary?: string
  /** Address of the picture beside the text. */
  image?: string
}

export type DevicePermission = 'camera' | 'album' | 'location' | 'microphone' | 'phone'
/** 'denied' may be asked again; 'blocked' can only be changed in the system's settings. */
export type PermissionAnswer = 'granted' | 'denied' | 'blocked'

/** A picture that goes out as it is. */
export interface SharePicture {
  to: 'chat' | 'moments'
  /** A data URL. */
  picture: string
}

export interface NativeBridge {
  isInstalled(app: 'alipay' | 'wechat'): Promise<boolean>
  /** Hands a payment to the pay app. Never rejects for a payment that did not happen. */
  pay(request: PayRequest): Promise<PayOutcome>
  /** Rejects with a readable message when the person cancels or WeChat fails. */
  signInWithWechat(): Promise<WechatAccount>
  /** True when the link was shared, false when the person went back or WeChat is missing. */
  shareToWechat(share: ShareLink): Promise<boolean>
  /** The same for a picture. */
  sharePictureToWechat(share: SharePicture): Promise<boolean>
  /** False when WeChat is missing. */
  openMiniProgram(appId: string, path?: string): Promise<boolean>
  /** The text that a link gave the app when it opened it, or an empty text. */
  launchArguments(): string
  clearLaunchArguments(): void
}

export interface LivePusherSettings {
  frontCamera: boolean
  quality: string
  /** 0 to 9 each. */
  beauty: number
  whiteness: number
  ruddiness: number
  beautyStyle: number | string
  filter: string
  /** Shown to the viewers while the camera is off. */
  waitingImage: string
}

/** A camera picture behind the page, sent to a live room. */
export interface LivePusher {
  update(settings: Partial<LivePusherSettings>): void
  startPreview(): Promise<void>
  /** Resolves once the push has started. */
  start(pushUrl: string): Promise<void>
  pause(): void
  resume(): void
  stop(): void
}

/**
 * The shell's side of the bridge. Every method is optional: what the shell leaves out, the page
 * does with the browser's means. Values cross as plain JSON, files as data URLs. Promises must settle.
 */
export interface OrvaneShell extends Partial<NativeBridge> {
  /** The permission as it stands, without asking. 'denied' also means "not asked yet". */
  permissionState?(permission: DevicePermission): Promise<PermissionAnswer>
  /** Shows the system's own prompt if it still may. */
  requestPermission?(permission: DevicePermission): Promise<PermissionAnswer>
  /** The app's page in the system's settings. */
  openAppSettings?(): Promise<void>
  /** Whether the phone's location service is switched on, and the settings page for it. */
  isLocationServiceOn?(): Promise<boolean>
  openLocationSettings?(): Promise<void>
  readClipboard?(): Promise<string>
  writeClipboard?(text: string): Promise<void>
  saveImageToAlbum?(dataUrl: string): Promise<void>
  openDocument?(dataUrl: string, name: string): Promise<void>
  /** The camera picture lies behind the page, at the place of the given box in CSS pixels. */
  openLivePusher?(box: { left: number; top: number; width: number; height: number }): LivePusher
}

declare global {
  interface Window {
    orvaneShell?: OrvaneShell
  }
}
