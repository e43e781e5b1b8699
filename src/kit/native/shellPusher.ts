/** The camera of a phone app. Its picture lies behind the page, which is clear there. */
import { shell } from './shell'
import type { LivePusher, LivePusherListener, LivePusherSettings, PictureBox } from './types'
import './shellPusher.css'

const LOOK_MS = 250

/** Resolves once nothing moves the element any more, as a page does that slides in. */
const standsStill = (element: Element) =>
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

/** Cuts the camera's place out of what lies below it, such as another live's picture. Without a box it is whole again. */
function cutOut(box?: PictureBox) {
  for (const covering of document.querySelectorAll<HTMLElement>('.kit-below-camera')) {
    const { left, top, width, height } = measure(covering)
    const whole = `M0 0H${width}V${height}H0Z`
    const hole = box && `M${box.left - left} ${box.top - top}h${box.width}v${box.height}h${-box.width}Z`
    covering.style.clipPath = hole ? `path(evenodd, "${whole}${hole}")` : ''
  }
}

/** The local platform names its own addresses by their path; they take a socket. */
function toAddress(pushUrl: string): string {
  const address = new URL(pushUrl, location.href)
  if (pushUrl.startsWith('/')) address.protocol = address.protocol.replace(/^http/, 'ws')
  return address.href
}

export async function openShellPusher(
  place: HTMLElement,
  settings: Partial<LivePusherSettings>,
  onState: LivePusherListener,
): Promise<LivePusher> {
  await standsStill(place)
  let shown = measure(place)
  const pusher = shell().openLivePusher!(shown, settings, onState)
  place.dataset.shellCamera = ''
  cutOut(shown)
  // Seats move up and down, and a phone is turned.
  const looks = setInterval(() => {
    const box = measure(place)
    if (JSON.stringify(box) === JSON.stringify(shown)) return
    shown = box
    pusher.moveTo?.(box)
    cutOut(box)
  }, LOOK_MS)
  return {
    update: (changes) => pusher.update(changes),
    startPreview: () => pusher.startPreview(),
    start: (pushUrl) => pusher.start(toAddress(pushUrl)),
    pause: () => pusher.pause(),
    resume: () => pusher.resume(),
    stop: () => pusher.stop(),
    release() {
      clearInterval(looks)
      cutOut()
      delete place.dataset.shellCamera
      pusher.release()
    },
  }
}
