import { shell } from './shell'
import type { LivePusher, LivePusherListener, LivePusherSettings } from './types'

type Options = [place: HTMLElement, settings: Partial<LivePusherSettings>, onState: LivePusherListener]

const withNetworkError = <Code>(code: Promise<Code>) =>
  code.catch(() => Promise.reject(Object.assign(new Error('网络连接失败，请重试'), { name: 'NetworkError' })))

/** Loads the code for the shell's or the browser's camera on demand. */
async function open(...options: Options): Promise<LivePusher> {
  if (shell().openLivePusher) return (await withNetworkError(import('./shellPusher'))).openShellPusher(...options)
  return new (await withNetworkError(import('./livePusher'))).BrowserPusher(...options)
}

/** Returns a pusher at once. Calls made before its code has loaded are carried out afterwards, in the same order. */
export function openLivePusher(
  container: HTMLElement,
  settings: Partial<LivePusherSettings> = {},
  onState: LivePusherListener = () => {},
): LivePusher {
  let opening = open(container, settings, onState)
  // `startPreview` and `start` load the code again after a failure, and reject if that fails as well.
  opening.catch(() => {})
  const ensureLoaded = () => (opening = opening.catch(() => open(container, settings, onState)))
  const whenLoaded = (action: (pusher: LivePusher) => void) => void opening.then(action, () => {})
  return {
    update(changes) {
      settings = { ...settings, ...changes }
      whenLoaded((pusher) => pusher.update(changes))
    },
    startPreview: async () => (await ensureLoaded()).startPreview(),
    start: async (pushUrl) => (await ensureLoaded()).start(pushUrl),
    pause: () => whenLoaded((pusher) => pusher.pause()),
    resume: () => whenLoaded((pusher) => pusher.resume()),
    stop: () => whenLoaded((pusher) => pusher.stop()),
    release: () => whenLoaded((pusher) => pusher.release()),
  }
}
