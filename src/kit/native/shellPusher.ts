/** The camera of the phone app. Its picture lies behind the page, which is transparent there. */
import { shell } from './shell'
import type { LivePusher, LivePusherListener, LivePusherSettings, PictureBox } from './types'
import './shellPusher.css'

const POLL_MS = 250

/** Resolves once no animation moves the element any more, such as a page sliding in. */
const waitForAnimations = (element: Element) =>
  Promise.allSettled(
    (document.getAnimations?.() ?? [])
      .filter(({ effect }) => (effect as KeyframeEffect | null)?.target?.contains(element))
      .filter(({ effect }) => Number.isFinite(effect!.getComputedTiming().endTime))
      .map(({ finished }) => finished),
  )

function measure(element: Element): PictureBox {
  const { left, top, width, height } = element.getBoundingClientRect()
  return { left, top, width, height }
}

/**
 * Cuts a hole for the camera into elements that would cover it, such as the picture of another live stream. Without a box, the
 * hole is closed again.
 */
function cutOut(box?: PictureBox) {
  for (const covering of document.querySelectorAll<HTMLElement>('.kit-below-camera')) {
    const { left, top, width, height } = measure(covering)
    const whole = `M0 0H${width}V${height}H0Z`
    const hole = box && `M${box.left - left} ${box.top - top}h${box.width}v${box.height}h${-box.width}Z`
    covering.style.clipPath = hole ? `path(evenodd, "${whole}${hole}")` : ''
  }
}

/** The local platform gives push addresses as paths, for a WebSocket on the same host. */
function toAddress(pushUrl: string): string {
  const address = new URL(pushUrl, location.href)
  if (pushUrl.startsWith('/')) address.protocol = address.protocol.replace(/^http/, 'ws')
  return address.href
}

export async function openShellPusher(
  container: HTMLElement,
  settings: Partial<LivePusherSettings>,
  onState: LivePusherListener,
): Promise<LivePusher> {
  await waitForAnimations(container)
  let shown = measure(container)
  const pusher = shell().openLivePusher!(shown, settings, onState)
  container.dataset.shellCamera = ''
  cutOut(shown)
  // The place moves when seats are rearranged or the phone is rotated.
  const pollTimer = setInterval(() => {
    const box = measure(container)
    if (JSON.stringify(box) === JSON.stringify(shown)) return
    shown = box
    pusher.moveTo?.(box)
    cutOut(box)
  }, POLL_MS)
  return {
    update: (changes) => pusher.update(changes),
    startPreview: () => pusher.startPreview(),
    start: (pushUrl) => pusher.start(toAddress(pushUrl)),
    pause: () => pusher.pause(),
    resume: () => pusher.resume(),
    stop: () => pusher.stop(),
    release() {
      clearInterval(pollTimer)
      cutOut()
      delete container.dataset.shellCamera
      pusher.release()
    },
  }
}
