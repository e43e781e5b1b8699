/** The live pusher of a browser: camera, looks and push. */
import { onNetworkChange } from '../../device/network'
import type { LivePusher, LivePusherListener, LivePusherSettings, LivePusherState } from '../types'
import { openCamera, openMicrophone } from './camera'
import { Push } from './push'
import { HEIGHT, Stage, WIDTH } from './stage'

const plain: LivePusherSettings = {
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

const LONGEST_START_MS = 15_000
/** An Android takes the camera away while another app covers this one: without any picture, players stop the sound, too. */
const STILL_MS = 1000

/** A path belongs to the app's own host. */
function toSocketAddress(pushUrl: string): string {
  const address = new URL(pushUrl, location.href)
  address.protocol = address.protocol.replace(/^http/, 'ws')
  // A safe page opens no unsafe line.
  if (location.protocol === 'https:' && address.protocol === 'ws:') address.protocol = 'wss:'
  if (!address.protocol.startsWith('ws')) throw new Error('此直播间的推流地址只能在 Orvane 应用中使用')
  return address.href
}

export class BrowserPusher implements LivePusher {
  private readonly settings = { ...plain }
  private readonly stage = new Stage()
  private readonly preview = document.createElement('canvas')
  private readonly glass: CanvasRenderingContext2D
  private camera?: MediaStreamTrack
  /** The camera that is on its way, so that two calls open one. */
  private opening?: Promise<void>
  private microphone?: MediaStreamAudioTrack
  private push?: Push
  private isPaused = false
  private isReleased = false
  private readonly stopListening = onNetworkChange(({ isConnected }) => isConnected && this.push?.renew())
  /** Whoever waits for the push to start. */
  private settle?: { resolve(hasStarted: boolean): void; reject(reason: Error): void }

  constructor(
    place: HTMLElement,
    settings: Partial<LivePusherSettings>,
    private readonly onState: LivePusherListener,
  ) {
    Object.assign(this.preview, { width: WIDTH, height: HEIGHT })
    Object.assign(this.preview.style, { display: 'block', width: '100%', height: '100%', objectFit: 'cover' })
    this.glass = this.preview.getContext('2d', { alpha: false })!
    place.append(this.preview)
    this.update(settings)
  }

  update(changes: Partial<LivePusherSettings>) {
    const { frontCamera, waitingImage } = this.settings
    Object.assign(this.settings, changes)
    if (this.settings.waitingImage !== waitingImage) void this.stage.setWaiting(this.settings.waitingImage)
    this.preview.style.transform = this.settings.frontCamera && !this.settings.mirrored ? 'scaleX(-1)' : ''
    this.hush()
    if (this.settings.frontCamera !== frontCamera && (this.camera || this.opening)) void this.turn()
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
    }, LONGEST_START_MS)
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
    const wasPushing = this.push?.isWanted
    this.push?.disconnect()
    this.isPaused = false
    this.hush()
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

  private fail(message: string, name = 'Error') {
    this.settle?.reject(Object.assign(new Error(message), { name }))
    this.settle = undefined
    this.report('failed', message)
  }

  private async connect(address: string, isWanted: () => boolean) {
    await this.startPreview()
    this.microphone ??= await openMicrophone()
    this.hush()
    if (!this.push) {
      const push = new Push((line) => this.hearLine(line))
      await push.begin(this.microphone)
      this.push = push
    }
    if (this.isReleased) {
      this.microphone.stop()
      void this.push.end()
    } else if (isWanted()) {
      this.report('connecting')
      this.push.connect(address)
    }
  }

  private hearLine(line: Parameters<ConstructorParameters<typeof Push>[0]>[0]) {
    if (line === 'lost') return this.report('connecting')
    if (line === 'open') {
      this.settle?.resolve(true)
      return this.report(this.isPaused ? 'paused' : 'live')
    }
    this.fail(line.fault)
  }

  private setPaused(isPaused: boolean) {
    if (!this.push?.isWanted || this.isPaused === isPaused) return
    this.isPaused = isPaused
    this.hush()
    this.report(isPaused ? 'paused' : 'live')
  }

  private hush() {
    if (this.microphone) this.microphone.enabled = !this.settings.muted && !this.isPaused
  }

  /** Phones open one camera at a time. */
  private async turn() {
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
    this.film(camera).catch((reason: unknown) => {
      if (this.isReleased) return
      console.error('The picture of the live has ended', reason)
      // The next start begins with a new camera and encoder.
      camera.stop()
      this.camera = undefined
      void this.push?.end()
      this.push = undefined
      this.fail('画面无法发送，请重新开播')
    })
    if (!this.push?.isWanted) this.report('ready')
  }

  /** Frames are taken from the camera itself: unlike a video element it goes on while the page is hidden. */
  private async film(camera: MediaStreamTrack) {
    const frames = new MediaStreamTrackProcessor({ track: camera as MediaStreamVideoTrack }).readable.getReader()
    while (this.camera === camera && !this.isReleased) {
      const repeating = setInterval(() => void this.push?.show(this.stage.canvas), STILL_MS)
      const { value: frame } = await frames.read().finally(() => clearInterval(repeating))
      if (!frame) break
      this.stage.draw(frame, this.settings)
      frame.close()
      if (!document.hidden) this.glass.drawImage(this.stage.canvas, 0, 0)
      if (this.isPaused) this.stage.drawWaiting()
      await this.push?.show(this.stage.canvas)
    }
    void frames.cancel()
    if (this.camera === camera && !this.isReleased) this.fail('摄像头已断开，请检查后重试')
  }
}
