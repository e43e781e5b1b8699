/** How each kind of live address gets into a video element. Its player loads when the first such address comes. */

/** Ends a stream and frees what it holds. */
type Stop = () => void
type Play = (video: HTMLVideoElement, url: string, onLost: () => void) => Promise<Stop>

const playFlv: Play = async (video, url, onLost) => {
  const { default: mpegts } = await import('mpegts.js')
  mpegts.LoggingControl.enableAll = false
  const player = mpegts.createPlayer(
    { type: 'flv', isLive: true, url },
    {
      enableStashBuffer: false,
      liveSync: true,
      liveSyncMaxLatency: 1,
      liveSyncTargetLatency: 0.5,
      liveBufferLatencyChasing: true,
      liveBufferLatencyMaxLatency: 3,
      autoCleanupSourceBuffer: true,
    },
  )
  player.on(mpegts.Events.ERROR, onLost)
  player.on(mpegts.Events.LOADING_COMPLETE, onLost)
  player.attachMediaElement(video)
  player.load()
  return () => player.destroy()
}

const playFile: Play = async (video, url, onLost) => {
  const heard = new AbortController()
  video.addEventListener('error', onLost, { signal: heard.signal })
  video.loop = true
  video.src = url
  return () => {
    heard.abort()
    video.loop = false
    video.removeAttribute('src')
    // Otherwise the film stays in memory until the browser thinks of it.
    video.load()
  }
}

const playHls: Play = async (video, url, onLost) => {
  const { default: Hls } = await import('hls.js/light')
  if (!Hls.isSupported()) return playFile(video, url, onLost)
  const player = new Hls({ liveSyncDurationCount: 2, maxLiveSyncPlaybackRate: 1.2 })
  player.on(Hls.Events.ERROR, (_, { fatal }) => fatal && onLost())
  player.loadSource(url)
  player.attachMedia(video)
  return () => player.destroy()
}

/** A path is a stream of the app's own host. It takes a socket: of other connections a browser opens only six to a host. */
function toAddress(src: string): string {
  const address = new URL(src, location.href)
  if (src.startsWith('/')) address.protocol = address.protocol.replace(/^http/, 'ws')
  return address.href
}

export const playStream: Play = (video, src, onLost) => {
  if (/\.flv(\?|$)/i.test(src)) return playFlv(video, toAddress(src), onLost)
  return (/\.m3u8(\?|$)/i.test(src) ? playHls : playFile)(video, src, onLost)
}
