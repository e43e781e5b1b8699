import { shell } from './shell'
import type { LivePusher, LivePusherListener, LivePusherSettings } from './types'

type Options = [place: HTMLElement, settings: Partial<LivePusherSettings>, onState: LivePusherListener]

const loaded = <Code>(code: Promise<Code>) =>
  code.catch(() => Promise.reject(Object.assign(new Error('网络连接失败，请重试'), { name: 'NetworkError' })))

/** Each kind of camera has code of its own, which loads now. */
async function open(...options: Options): Promise<LivePusher> {
  if (shell().openLivePusher) return (await loaded(import('./shellPusher'))).openShellPusher(...options)
  return new (await loaded(import('./livePusher'))).BrowserPusher(...options)
}

/** What is asked of the camera while it opens follows in its order. */
export function openLivePusher(
  place: HTMLElement,
  settings: Partial<LivePusherSettings> = {},
  onState: LivePusherListener = () => {},
): LivePusher {
  let opening = open(place, settings, onState)
  // Whoever wants a picture hears why there is none, and what has not loaded is asked for again.
  opening.catch(() => {})
  const need = () => (opening = opening.catch(() => open(place, settings, onState)))
  const tell = (order: (pusher: LivePusher) => void) => void opening.then(order, () => {})
  return {
    update(changes) {
      settings = { ...settings, ...changes }
      tell((pusher) => pusher.update(changes))
    },
    startPreview: async () => (await need()).startPreview(),
    start: async (pushUrl) => (await need()).start(pushUrl),
    pause: () => tell((pusher) => pusher.pause()),
    resume: () => tell((pusher) => pusher.resume()),
    stop: () => tell((pusher) => pusher.stop()),
    release: () => tell((pusher) => pusher.release()),
  }
}
