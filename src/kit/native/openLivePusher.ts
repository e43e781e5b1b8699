import { shell } from './shell'
import type { LivePusher, LivePusherListener, LivePusherSettings } from './types'

export function openLivePusher(
  place: HTMLElement,
  settings: Partial<LivePusherSettings> = {},
  onState: LivePusherListener = () => {},
): LivePusher {
  const { left, top, width, height } = place.getBoundingClientRect()
  return shell().openLivePusher?.({ left, top, width, height }, settings, onState) ?? browserPusher(place, settings, onState)
}

/** The browser's camera, whose code loads now. What is asked of it meanwhile follows in its order. */
function browserPusher(...options: [HTMLElement, Partial<LivePusherSettings>, LivePusherListener]): LivePusher {
  const loading = import('./livePusher').then(
    ({ BrowserPusher }) => new BrowserPusher(...options),
    () => Promise.reject(new Error('网络连接失败，请重试')),
  )
  const tell = (order: (pusher: LivePusher) => void) => void loading.then(order, () => {})
  return {
    update: (settings) => tell((pusher) => pusher.update(settings)),
    startPreview: async () => (await loading).startPreview(),
    start: async (pushUrl) => (await loading).start(pushUrl),
    pause: () => tell((pusher) => pusher.pause()),
    resume: () => tell((pusher) => pusher.resume()),
    stop: () => tell((pusher) => pusher.stop()),
    release: () => tell((pusher) => pusher.release()),
  }
}
