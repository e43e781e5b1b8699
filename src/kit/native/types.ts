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
/** 'unknown': the person is back, and the pay app has not answered. */
export type PayOutcome = 'paid' | 'cancelled' | 'failed' | 'notInstalled' | 'unknown'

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
/**
 * 'granted' is also the answer where the system has no such permission, as an iPhone for calls. 'denied' may be asked again;
 * 'blocked' can only be changed in the system's settings.
 */
export type PermissionAnswer = 'granted' | 'denied' | 'blocked'

/** A picture that goes out as it is. */
export interface SharePicture {
  to: 'chat' | 'moments'
  /** A data URL. */
  picture: string
}

export interface NativeBridge {
  isInstalled(app: 'alipay' | 'wechat'): Promise<boolean>
  /**
   * Hands a payment to the pay app. Never rejects for a payment that did not happen. `hearLate` gets the answer that comes
   * after 'unknown'.
   */
  pay(request: PayRequest, hearLate?: (answer: PayOutcome) => void): Promise<PayOutcome>
  /** Rejects with a readable message when the person cancels or WeChat fails. */
  signInWithWechat(): Promise<WechatAccount>
  /** True when the link was shared, false when the person went back or WeChat is missing. */
  shareToWechat(share: ShareLink): Promise<boolean>
  /** The same for a picture. */
  sharePictureToWechat(share: SharePicture): Promise<boolean>
  /** False when WeChat is missing. */
  openMiniProgram(appId: string, path?: string): Promise<boolean>
  /**
   * The share link that opened the app, as it is written, or an empty text. The page asks when it starts, and at each
   * `visibilitychange` that finds it visible: a link that comes later needs another such event.
   */
  launchArguments(): string
  clearLaunchArguments(): void
  /** A camera whose picture fills the given element. Whoever opens it releases it. */
  openLivePusher(place: HTMLElement, settings?: Partial<LivePusherSettings>, onState?: LivePusherListener): LivePusher
}

/** A place on the page, in CSS pixels. */
export interface PictureBox {
  left: number
  top: number
  width: number
  height: number
}

/** What is left out: the front camera with its sound, at the best quality, neither mirrored nor changed in its looks. */
export interface LivePusherSettings {
  frontCamera: boolean
  /** The viewers see the picture as in a mirror. The streamer always sees the front camera so. */
  mirrored: boolean
  /** The microphone is off. */
  muted: boolean
  /** "FHD" and "3" are the clearest, then "2" and "1". */
  quality: string
  /** How skin is smoothed: 0 much, 1 a little. */
  beautyStyle: number
  /** 0 to 9 each. */
  beauty: number
  whiteness: number
  ruddiness: number
  /** A filter's file name, such as "bailan.png"; "normal.png" for none. */
  filter: string
  /** Shown to the viewers during a pause. */
  waitingImage: string
}

/**
 * `ready`: the camera runs, nobody sees it. `connecting`: on the way to the viewers, also after a lost line.
 * `failed`: the camera or the push has ended, and the message says why; start again.
 */
export type LivePusherState = 'ready' | 'connecting' | 'live' | 'paused' | 'failed'

/**
 * A camera that can be sent to a live room. All rejections carry a message for the person. With the name "NetworkError"
 * only the line was missing: the same may work a moment later.
 */
export interface LivePusher {
  /** Takes effect at once, in the preview and for the viewers. */
  update(settings: Partial<LivePusherSettings>): void
  /** Does nothing while the camera runs. */
  startPreview(): Promise<void>
  /** True once the push has started, false when it was stopped before. Lost lines are then taken up again. */
  start(pushUrl: string): Promise<boolean>
  /** The viewers see the waiting picture and hear nothing. */
  pause(): void
  resume(): void
  /** Ends the push; the preview goes on. */
  stop(): void
  /** Ends the push and turns the camera off for good. */
  release(): void
}

export type LivePusherListener = (state: LivePusherState, message?: string) => void

/**
 * The shell's side of the bridge. Every method is optional: what the shell leaves out, the page
 * does with the browser's means. Values cross as plain JSON, files as data URLs. Promises must settle.
 * Functions such as `hearLate` can't cross: the shell's script in the page keeps and calls them.
 * Addresses of pictures may be paths on the page's host.
 *
 * A WebView lacks some of these means until the shell adds them. It has to open `window.open`, `target=_blank` and addresses
 * such as "tel:" outside the page, let people choose files, and allow the page the camera, the microphone and the place. As
 * it saves no files, `saveImageToAlbum` and `openDocument` are needed. The phone's back key is that of the WebView's history,
 * and leaves the app where there is nothing to go back to. On an iPhone every film covers the whole screen until the
 * WebView's `allowsInlineMediaPlayback` is on.
 */
export interface OrvaneShell extends Partial<Omit<NativeBridge, 'openLivePusher'>> {
  /** The permission as it stands, without asking. 'denied' also means "not asked yet". */
  permissionState?(permission: DevicePermission): Promise<PermissionAnswer>
  /** Shows the system's own prompt if it still may. */
  requestPermission?(permission: DevicePermission): Promise<PermissionAnswer>
  /** The app's page in the system's settings. */
  openAppSettings?(): Promise<void>
  /** Whether the phone's location service is switched on, and the settings page for it. */
  isLocationServiceOn?(): Promise<boolean>
  openLocationSettings?(): Promise<void>
  /** The page looks for a share code whenever it comes to the front. An empty text where the phone would ask the person. */
  readClipboard?(): Promise<string>
  writeClipboard?(text: string): Promise<void>
  saveImageToAlbum?(dataUrl: string): Promise<void>
  openDocument?(dataUrl: string, name: string): Promise<void>
  openLivePusher?(box: PictureBox, settings: Partial<LivePusherSettings>, onState: LivePusherListener): ShellLivePusher
}

/**
 * The camera of the shell. Its picture fills the box and lies behind the page, which is clear there; around it the shell
 * is black.
 *
 * What it sends must play in browsers: H.264 without B-frames (4:2:0, 8 bits) and AAC, a whole picture every second, 9:16
 * upright. The clearest quality is 720 x 1280 at 24 frames and 1.5 Mbit/s, the others have fewer bits. Size and codecs
 * stay the same from the start to the end of a live, also over a lost line: players stop at a change.
 *
 * The push address tells the protocol. "rtmp://…" is RTMP. "ws://…" and "wss://…" take FLV, one whole tag a binary
 * message, without the file's head; the codes 4404, 4409 and 4410 close such a socket for good.
 */
export interface ShellLivePusher extends LivePusher {
  /** The page has moved the picture's place. */
  moveTo?(box: PictureBox): void
}

declare global {
  interface Window {
    orvaneShell?: OrvaneShell
  }
}
