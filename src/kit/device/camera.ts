/** Shows the camera in a video element; call the result to switch it off. Rejects without a camera. */
export async function showCamera(video: HTMLVideoElement, { front = false, sound = false } = {}): Promise<() => void> {
  if (!navigator.mediaDevices) throw new Error('当前环境没有相机')
  const stream = await navigator.mediaDevices.getUserMedia({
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
