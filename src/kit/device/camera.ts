import { systemInfo } from './system'

const CLOSING_MS = 5000

/**
 * Opens the camera. Phones can only open one at a time, and an Android takes a while to close the previous one: the camera on the
 * other side, or the one that was opened to ask for permission. So this retries for some seconds there.
 */
export async function openCameraStream(constraints: MediaStreamConstraints): Promise<MediaStream> {
  const end = performance.now() + CLOSING_MS
  for (;;) {
    try {
      return await navigator.mediaDevices.getUserMedia(constraints)
    } catch (reason) {
      const isClosing = (reason as Error).name === 'NotReadableError' && systemInfo().platform === 'android'
      if (!isClosing || performance.now() > end) throw reason
      await new Promise((resolve) => setTimeout(resolve, 500))
    }
  }
}

/** Shows the camera in a video element. Call the returned function to switch it off. Rejects without a camera. */
export async function showCamera(video: HTMLVideoElement, { front = false, sound = false } = {}): Promise<() => void> {
  if (!navigator.mediaDevices) throw new Error('当前环境没有相机')
  const stream = await openCameraStream({
    video: { facingMode: front ? 'user' : 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
    audio: sound,
  })
  video.srcObject = stream
  video.muted = true
  video.playsInline = true
  video.play().catch(() => {})
  return () => {
    stream.getTracks().forEach((track) => track.stop())
    video.srcObject = null
  }
}
