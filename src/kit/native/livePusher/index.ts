/** The browser's live pusher: opens the camera, applies the chosen look and sends the stream. */
import { onNetworkChange } from '../../device/network'
import type { LivePusher, LivePusherListener, LivePusherSettings, LivePusherState } from '../types'
import { openCamera, openMicrophone } from './camera'
import { Push } from './push'
import { HEIGHT, FrameRenderer, WIDTH } from './frameRenderer'

const defaultSettings: LivePusherSettings = {
  frontCamera: true,
  mirrored: false,
  muted: false,
  quality: 'FHD',
  beautyStyle: 0,
  beauty: 0,
  whiteness: 0,
  ruddiness: 0,
  filter: 'normal.png',
  waitingImage: '',
}

const START_TIMEOUT_MS = 15_000
/**
 * Android takes the camera away while another app covers this one. The last picture is then repeated at this interval, because
 * players would stop the sound, too.
 */
const REPEAT_FRAME_MS = 1000

/** Turns a push address into the address of a WebSocket. If it is only a path, it belongs to the app's own host. */
function toSocketAddress(pushUrl: string): string {
  const address = new URL(pushUrl, location.href)
  address.protocol = address.protocol.replace(/^http/, 'ws')
  // A page loaded over https can't open an unencrypted connection.
  if (location.protocol === 'https:' && address.protocol === 'ws:') address.protocol = 'wss:'
  if (!address.protocol.startsWith('ws')) throw new Error('此直播间的推流地址只能在 Orvane 应用中使用')
  return address.href
}

export class BrowserPusher implements LivePusher {
  private readonly settings = { ...defaultSettings }
  private readonly renderer = new FrameRenderer()
  private readonly preview = document.createElement('canvas')
  private readonly previewContext: CanvasRenderingContext2D
  private camera?: MediaStreamTrack
  /** The camera that is being opened, so that two calls share it. */
  private opening?: Promise<void>
  private microphone?: MediaStreamAudioTrack
  private push?: Push
  private isPaused = false
  private isReleased = false
  private readonly stopListening = onNetworkChange(({ isConnected }) => isConnected && this.push?.reconnect())
  /** Settles the promise of `start`. */
  private settle?: { resolve(hasStarted: boolean): void; reject(reason: Error): void }

  constructor(
    container: HTMLElement,
    settings: Partial<LivePusherSettings>,
    private readonly onState: LivePusherListener,
  ) {
    Object.assign(this.preview, { width: WIDTH, height: HEIGHT })
    Object.assign(this.preview.style, { display: 'block', width: '100%', height: '100%', objectFit: 'cover' })
    this.previewContext = this.preview.getContext('2d', { alpha: false })!
    container.append(this.preview)
    this.update(settings)
  }

  update(changes: Partial<LivePusherSettings>) {
    const { frontCamera, waitingImage } = this.settings
    Object.assign(this.settings, changes)
    if (this.settings.waitingImage !== waitingImage) void this.renderer.setWaitingImage(this.settings.waitingImage)
    this.preview.style.transform = this.settings.frontCamera && !this.settings.mirrored ? 'scaleX(-1)' : ''
    this.updateMicrophone()
    if (this.settings.frontCamera !== frontCamera && (this.camera || this.opening)) void this.switchCamera()
  }

  startPreview(): Promise<void> {
    if (this.isReleased || this.camera?.readyState === 'live') return Promise.resolve()
    this.opening ??= this.openCamera().finally(() => (this.opening = undefined))
    return this.opening
  }

  async start(pushUrl: string): Promise<boolean> {
    const address = toSocketAddress(pushUrl)
    this.stop()
    const started = new Promise<boolean>((resolve, reject) => (this.settle = { resolve, reject }))
    const { settle } = this
    const timer = setTimeout(() => {
      this.push?.disconnect()
      this.fail('直播连接超时，请检查网络后重试', 'NetworkError')
    }, START_TIMEOUT_MS)
    this.connect(address, () => this.settle === settle).catch((reason: Error) => settle!.reject(reason))
    return started.finally(() => clearTimeout(timer))
  }

  pause() {
    this.setPaused(true)
  }

  resume() {
    this.setPaused(false)
  }

  stop() {
    this.settle?.resolve(false)
    this.settle = undefined
    const wasPushing = this.push?.isActive
    this.push?.disconnect()
    this.isPaused = false
    this.updateMicrophone()
    if (wasPushing && !this.isReleased) this.report('ready')
  }

  release() {
    this.isReleased = true
    this.stopListening()
    this.stop()
    this.camera?.stop()
    this.microphone?.stop()
    void this.push?.end()
    this.preview.remove()
  }

  private report(state: LivePusherState, message?: string) {
    this.onState(state, message)
  }

  private fail(message: string, name = 'Error', state: LivePusherState = 'failed') {
    this.settle?.reject(Object.assign(new Error(message), { name }))
    this.settle = undefined
    this.report(state, message)
  }

  private async connect(address: string, isCurrent: () => boolean) {
    await this.startPreview()
    this.microphone ??= await openMicrophone()
    this.updateMicrophone()
    if (!this.push) {
      const push = new Push((state) => this.handleConnectionState(state))
      await push.begin(this.microphone)
      this.push = push
    }
    if (this.isReleased) {
      this.microphone.stop()
      void this.push.end()
    } else if (isCurrent()) {
      this.report('connecting')
      this.push.connect(address)
    }
  }

  private handleConnectionState(state: Parameters<ConstructorParameters<typeof Push>[0]>[0]) {
    if (state === 'lost') return this.report('connecting')
    if (state === 'open') {
      this.settle?.resolve(true)
      return this.report(this.isPaused ? 'paused' : 'live')
    }
    this.fail(state.error, undefined, state.isReplaced ? 'replaced' : 'failed')
  }

  private setPaused(isPaused: boolean) {
    if (!this.push?.isActive || this.isPaused === isPaused) return
    this.isPaused = isPaused
    this.updateMicrophone()
    this.report(isPaused ? 'paused' : 'live')
  }

  private updateMicrophone() {
    if (this.microphone) this.microphone.enabled = !this.settings.muted && !this.isPaused
  }

  /** Switches to the other camera. Phones can only open one at a time, so the current one is closed first. */
  private async switchCamera() {
    await this.opening?.catch(() => {})
    this.camera?.stop()
    this.camera = undefined
    await this.startPreview().catch(({ message }: Error) => this.fail(message))
  }

  private async openCamera() {
    const isFront = this.settings.frontCamera
    const camera = await openCamera(isFront)
    if (this.isReleased) return camera.stop()
    this.camera = camera
    this.processFrames(camera).catch((reason: unknown) => {
      if (this.isReleased) return
      console.error('The video of the live stream has stopped:', reason)
      // The next start begins with a new camera and encoder.
      camera.stop()
      this.camera = undefined
      void this.push?.end()
      this.push = undefined
      this.fail('画面无法发送，请重新开播')
    })
    if (!this.push?.isActive) this.report('ready')
  }

  /** Reads the frames from the camera's track: unlike a video element, it goes on while the page is hidden. */
  private async processFrames(camera: MediaStreamTrack) {
    const frames = new MediaStreamTrackProcessor({ track: camera as MediaStreamVideoTrack }).readable.getReader()
    while (this.camera === camera && !this.isReleased) {
      const repeating = setInterval(() => void this.push?.sendFrame(this.renderer.canvas), REPEAT_FRAME_MS)
      const { value: frame } = await frames.read().finally(() => clearInterval(repeating))
      if (!frame) break
      this.renderer.draw(frame, this.settings)
      frame.close()
      if (!document.hidden) this.previewContext.drawImage(this.renderer.canvas, 0, 0)
      if (this.isPaused) this.renderer.drawWaitingImage()
      await this.push?.sendFrame(this.renderer.canvas)
    }
    void frames.cancel()
    if (this.camera === camera && !this.isReleased) this.fail('摄像头已断开，请检查后重试')
  }
}
