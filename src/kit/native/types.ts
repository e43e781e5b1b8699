/** Features that only a phone app has. A WebView shell offers them to the page as `window.orvaneShell`. */

export type PayRequest = { /** In yuan, shown by the simulated pay app. */ amount?: number | string } & (
  | { way: 'alipay'; /** The signed order text from the server, passed on unchanged. */ order: string }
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
/** 'unknown': the user has come back without an answer from the pay app. */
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
 * 'granted' is also the answer where the system has no such permission, as for calls on an iPhone. 'denied' may be asked again;
 * 'blocked' can only be changed in the system's settings.
 */
export type PermissionAnswer = 'granted' | 'denied' | 'blocked'

/** A picture that is shared on its own, without a link. */
export interface SharePicture {
  to: 'chat' | 'moments'
  /** A data URL. */
  picture: string
}

export interface NativeBridge {
  isInstalled(app: 'alipay' | 'wechat'): Promise<boolean>
  /**
   * Hands a payment to the pay app. Never rejects because a payment didn't happen. `onLateOutcome` receives an answer that comes
   * after 'unknown'.
   */
  pay(request: PayRequest, onLateOutcome?: (answer: PayOutcome) => void): Promise<PayOutcome>
  /** Rejects with a readable message when the user cancels or WeChat fails. */
  signInWithWechat(): Promise<WechatAccount>
  /** True when the link was shared, false when the user went back or WeChat is missing. */
  shareToWechat(share: ShareLink): Promise<boolean>
  /** The same for a picture. */
  sharePictureToWechat(share: SharePicture): Promise<boolean>
  /** False when WeChat is missing. */
  openMiniProgram(appId: string, path?: string): Promise<boolean>
  /**
   * The share link that opened the app, exactly as it was written, or an empty string. The page reads it at the start, and at
   * each `visibilitychange` that makes the page visible. A link that arrives later needs another such event.
   */
  launchArguments(): string
  clearLaunchArguments(): void
  /** Opens a camera whose picture fills the given element. The caller has to release it. */
  openLivePusher(container: HTMLElement, settings?: Partial<LivePusherSettings>, onState?: LivePusherListener): LivePusher
}

/** A rectangle on the page, in CSS pixels. */
export interface PictureBox {
  left: number
  top: number
  width: number
  height: number
}

/** The defaults are the front camera with sound, at the best quality, neither mirrored nor retouched. */
export interface LivePusherSettings {
  frontCamera: boolean
  /** Whether the viewers see a mirror image. The streamer always does with the front camera. */
  mirrored: boolean
  /** The microphone is off. */
  muted: boolean
  /** "FHD" and "3" are the clearest, then "2" and "1". */
  quality: string
  /** How strongly skin is smoothed: 0 is strong, 1 is light. */
  beautyStyle: number
  /** 0 to 9, like the next two. */
  beauty: number
  whiteness: number
  ruddiness: number
  /** A filter's file name, such as "bailan.png"; "normal.png" for none. */
  filter: string
  /** The picture that the viewers see during a pause. */
  waitingImage: string
}

/**
 * `ready`: the camera is on, but nobody sees it. `connecting`: on the way to the viewers, or reconnecting. `failed`: the camera
 * or the push has ended, the message says why, and `start` tries again. `replaced`: the same, but another device of the user has
 * taken over the push.
 */
export type LivePusherState = 'ready' | 'connecting' | 'live' | 'paused' | 'failed' | 'replaced'

/**
 * A camera that can stream to a live room. All rejections have a message for the user. The name "NetworkError" means that only
 * the connection failed, so another try may work.
 */
export interface LivePusher {
  /** Takes effect at once, in the preview and for the viewers. */
  update(settings: Partial<LivePusherSettings>): void
  /** Does nothing if the camera is already running. */
  startPreview(): Promise<void>
  /** Resolves with true once the push has started, or with false if it was stopped before. Later, it reconnects by itself. */
  start(pushUrl: string): Promise<boolean>
  /** The viewers see `waitingImage` and hear nothing. */
  pause(): void
  resume(): void
  /** Ends the push, but keeps the preview. */
  stop(): void
  /** Ends the push and turns the camera off for good. */
  release(): void
}

export type LivePusherListener = (state: LivePusherState, message?: string) => void

/**
 * The shell's side of the bridge. Every method is optional: where one is missing, the page uses what the browser offers. Values
 * are passed as plain JSON, files as data URLs. Promises must settle. Functions such as `onLateOutcome` can't cross the bridge:
 * the shell's script in the page keeps and calls them. Addresses of pictures may be paths on the page's host.
 *
 * A WebView lacks some browser features until the shell adds them. The shell has to open `window.open`, `target=_blank` and links
 * such as "tel:" outside the page, support file pickers, and let the page use the camera, the microphone and the location. As a
 * WebView can't save files, `saveImageToAlbum` and `openDocument` are needed. The phone's back key has to go back in the
 * WebView's history, and leave the app when there is nothing to go back to. On an iPhone, every video covers the whole screen
 * until the WebView's `allowsInlineMediaPlayback` is on.
 */
export interface OrvaneShell extends Partial<Omit<NativeBridge, 'openLivePusher'>> {
  /** Returns the state of a permission without asking. 'denied' also means "not asked yet". */
  permissionState?(permission: DevicePermission): Promise<PermissionAnswer>
  /** Shows the system's own prompt, if that is still possible. */
  requestPermission?(permission: DevicePermission): Promise<PermissionAnswer>
  /** Opens the app's page in the system's settings. */
  openAppSettings?(): Promise<void>
  /** Whether the phone's location service is switched on. `openLocationSettings` opens its settings. */
  isLocationServiceOn?(): Promise<boolean>
  openLocationSettings?(): Promise<void>
  /**
   * The page calls this whenever it comes to the front, to look for a share code. Return an empty string where the phone would
   * ask the user.
   */
  readClipboard?(): Promise<string>
  writeClipboard?(text: string): Promise<void>
  saveImageToAlbum?(dataUrl: string): Promise<void>
  openDocument?(dataUrl: string, name: string): Promise<void>
  openLivePusher?(box: PictureBox, settings: Partial<LivePusherSettings>, onState: LivePusherListener): ShellLivePusher
}

/**
 * The shell's camera. Its picture fills the box behind the page, which is transparent there. Around the box, the shell is black.
 *
 * The stream must play in browsers: H.264 without B-frames (4:2:0, 8 bits) and AAC, a key frame every second, 9:16 portrait. The
 * best quality is 720 x 1280 at 24 frames per second and 1.5 Mbit/s; the others have a lower bitrate. Size and codecs have to
 * stay the same for the whole live stream, even after a lost connection, because players stop at a change.
 *
 * The push address determines the protocol. "rtmp://…" is RTMP. "ws://…" and "wss://…" take FLV, one complete tag per binary
 * message, without the file header. The close codes 4404, 4409 and 4410 end such a connection for good.
 */
export interface ShellLivePusher extends LivePusher {
  /** Called when the picture's place on the page changes. */
  moveTo?(box: PictureBox): void
}

declare global {
  interface Window {
    orvaneShell?: OrvaneShell
  }
}
