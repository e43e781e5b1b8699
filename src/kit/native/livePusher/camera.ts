/** The browser's camera and microphone, with messages for when they can't be opened. */
import { openCameraStream } from '../../device/camera'

const errorMessages: Record<string, string> = {
  NotAllowedError: '没有相机或麦克风的权限，请在浏览器设置中允许后重试',
  NotFoundError: '没有找到摄像头，请连接后重试',
  NotReadableError: '摄像头正被其他应用占用，请关闭后重试',
}

const describeCameraError = (failure: unknown) => errorMessages[(failure as Error | undefined)?.name ?? ''] ?? '摄像头无法打开，请重试'

function checkBrowser() {
  if (!navigator.mediaDevices) throw new Error('当前网址不安全，浏览器不允许使用摄像头，请通过 HTTPS 打开')
  if (!('MediaStreamTrackProcessor' in window && 'VideoEncoder' in window))
    throw new Error('当前浏览器不支持直播，请使用 Orvane 应用，或安卓、电脑上的新版 Chrome')
}

export async function openCamera(isFront: boolean): Promise<MediaStreamTrack> {
  checkBrowser()
  const video = { facingMode: isFront ? 'user' : 'environment', width: { ideal: 1280 }, height: { ideal: 720 }, frameRate: { ideal: 24 } }
  try {
    return (await openCameraStream({ video })).getVideoTracks()[0]!
  } catch (failure) {
    throw new Error(describeCameraError(failure), { cause: failure })
  }
}

/** Without a microphone, the live stream gets a silent track: players wait for the sound that a stream has announced. */
export async function openMicrophone(): Promise<MediaStreamAudioTrack> {
  const stream = await navigator.mediaDevices
    .getUserMedia({ audio: { echoCancellation: true, noiseSuppression: true } })
    .catch(() => new AudioContext().createMediaStreamDestination().stream)
  return stream.getAudioTracks()[0] as MediaStreamAudioTrack
}
