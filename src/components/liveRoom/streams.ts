/** How each kind of live address gets into a video element. Its player loads when the first such address comes. */

/** `lost` may come again. What this device can't play will not. */
export type StreamEnd = 'lost' | 'unplayable'
/** Ends a stream and frees what it holds. */
type Stop = () => void
/** Resolves with nothing when the device can't play such streams; `onEnd` has heard of it. */
type Play = (video: HTMLVideoElement, url: string, onEnd: (end: StreamEnd) => void) => Promise<Stop | undefined>

/** The `code` of the exception with which a browser refuses a codec. */
const NOT_SUPPORTED = 9

const playFlv: Play = async (video, url, onEnd) => {
  const { default: mpegts } = await import('mpegts.js')
  if (!mpegts.isSupported()) return void onEnd('unplayable')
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
  let isOpen = true
  function stop() {
    if (isOpen) player.destroy()
    isOpen = false
  }
  player.on(mpegts.Events.ERROR, (_: string, detail: string, info?: { code?: number }) => {
    const { MEDIA_CODEC_UNSUPPORTED, MEDIA_FORMAT_UNSUPPORTED, MEDIA_MSE_ERROR } = mpegts.ErrorDetails
    const isRefused = detail === MEDIA_CODEC_UNSUPPORTED || (detail === MEDIA_MSE_ERROR && info?.code === NOT_SUPPORTED)
    // The player breaks when it is ended while it tells something.
    setTimeout(() => {
      // Nor does it rest by itself where something else than a stream has come, such as a web page.
      if (detail === MEDIA_FORMAT_UNSUPPORTED) stop()
      onEnd(isRefused ? 'unplayable' : 'lost')
    })
  })
  player.on(mpegts.Events.LOADING_COMPLETE, () => onEnd('lost'))
  player.attachMediaElement(video)
  player.load()
  return stop
}

/** The browser's own way. A film begins again at its end, a stream is lost there. */
const playItself = (video: HTMLVideoElement, url: string, onEnd: (end: StreamEnd) => void, isFilm: boolean): Stop => {
  const heard = new AbortController()
  video.addEventListener('error', () => onEnd('lost'), { signal: heard.signal })
  video.loop = isFilm
  video.src = url
  return () => {
    heard.abort()
    video.loop = false
    video.removeAttribute('src')
    // Otherwise the film stays in memory until the browser thinks of it.
    video.load()
  }
}

const HLS_TYPE = 'application/vnd.apple.mpegurl'
/** Streams whose end has been played. Until they go on, only their last seconds would come again. */
const overStreams = new Set<string>()

const playHls: Play = async (video, url, onEnd) => {
  const { default: Hls } = await import('hls.js/light')
  if (!Hls.isSupported()) {
    if (video.canPlayType(HLS_TYPE)) return playItself(video, url, onEnd, false)
    return void onEnd('unplayable')
  }
  const player = new Hls({ liveSyncDurationCount: 2, maxLiveSyncPlaybackRate: 1.2, backBufferLength: 10 })
  player.on(Hls.Events.ERROR, (_, { fatal, details, reason = '' }) => {
    // The player would go on with the next piece, and the next.
    if (reason.startsWith('Unsupported')) return onEnd('unplayable')
    const { BUFFER_ADD_CODEC_ERROR, MANIFEST_INCOMPATIBLE_CODECS_ERROR } = Hls.ErrorDetails
    const isRefused = details === BUFFER_ADD_CODEC_ERROR || details === MANIFEST_INCOMPATIBLE_CODECS_ERROR
    if (fatal) onEnd(isRefused ? 'unplayable' : 'lost')
  })
  let isFilm = true
  player.on(Hls.Events.LEVEL_LOADED, (_, { details: { live, startSN } }) => {
    // What is left of a live does not begin with its first piece.
    isFilm &&= !live && !startSN
    if (live) return overStreams.delete(url)
    if (!overStreams.has(url)) return
    player.stopLoad()
    onEnd('lost')
  })
  const heard = new AbortController()
  video.addEventListener('ended', () => !isFilm && overStreams.add(url), { signal: heard.signal })
  player.loadSource(url)
  player.attachMedia(video)
  return () => {
    heard.abort()
    player.destroy()
  }
}

function toAddress(src: string, isFlv: boolean): string {
  const address = new URL(src, location.href)
  // The app's own host. A socket, for of other connections a browser opens only six to a host.
  if (isFlv && src.startsWith('/')) address.protocol = address.protocol.replace(/^http/, 'ws')
  // A safe page takes nothing from an unsafe address.
  if (location.protocol === 'https:') address.protocol = address.protocol.replace(/^(http|ws):/, '$1s:')
  return address.href
}

export const playStream: Play = async (video, src, onEnd) => {
  const isFlv = /\.flv(\?|$)/i.test(src)
  const address = toAddress(src, isFlv)
  // Only apps play the likes of "rtmp:".
  if (!/^(http|ws|blob)/.test(address)) return void onEnd('unplayable')
  if (isFlv) return playFlv(video, address, onEnd)
  return /\.m3u8(\?|$)/i.test(src) ? playHls(video, address, onEnd) : playItself(video, address, onEnd, true)
}
