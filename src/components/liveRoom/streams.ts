/** Plays the address of a live stream in a video element. The player for each format is loaded on first use. */

/** `lost` is worth a retry, `unplayable` is not: the device can't play the stream. */
export type StreamEnd = 'lost' | 'unplayable'
/** Stops the stream and frees its resources. */
type Stop = () => void
/** Resolves with undefined if the device can't play such streams. `onEnd` has then been called. */
type Play = (video: HTMLVideoElement, url: string, onEnd: (reason: StreamEnd) => void) => Promise<Stop | undefined>

/** `code` of the exception that browsers throw for a codec they don't support. */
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
    const isUnsupported = detail === MEDIA_CODEC_UNSUPPORTED || (detail === MEDIA_MSE_ERROR && info?.code === NOT_SUPPORTED)
    // The player must not be destroyed inside its own event handler.
    setTimeout(() => {
      // When the reply is not a stream, such as a web page, the player doesn't stop by itself.
      if (detail === MEDIA_FORMAT_UNSUPPORTED) stop()
      onEnd(isUnsupported ? 'unplayable' : 'lost')
    })
  })
  player.on(mpegts.Events.LOADING_COMPLETE, () => onEnd('lost'))
  player.attachMediaElement(video)
  player.load()
  return stop
}

/** Uses the browser's built-in player. A video file starts again at its end, whereas a stream that ends counts as lost. */
const playNatively = (video: HTMLVideoElement, url: string, onEnd: (end: StreamEnd) => void, isRecording: boolean): Stop => {
  const listening = new AbortController()
  video.addEventListener('error', () => onEnd('lost'), { signal: listening.signal })
  video.loop = isRecording
  video.src = url
  return () => {
    listening.abort()
    video.loop = false
    video.removeAttribute('src')
    // Otherwise the browser may keep the video in memory for a long time.
    video.load()
  }
}

const HLS_TYPE = 'application/vnd.apple.mpegurl'
/** Streams that have been played to their end. Until they continue, opening them again would only repeat the last seconds. */
const endedStreams = new Set<string>()

const playHls: Play = async (video, url, onEnd) => {
  const { default: Hls } = await import('hls.js/light')
  if (!Hls.isSupported()) {
    if (video.canPlayType(HLS_TYPE)) return playNatively(video, url, onEnd, false)
    return void onEnd('unplayable')
  }
  const player = new Hls({ liveSyncDurationCount: 2, maxLiveSyncPlaybackRate: 1.2, backBufferLength: 10 })
  player.on(Hls.Events.ERROR, (_, { fatal, details, reason = '' }) => {
    // The player would otherwise try one segment after another.
    if (reason.startsWith('Unsupported')) return onEnd('unplayable')
    const { BUFFER_ADD_CODEC_ERROR, MANIFEST_INCOMPATIBLE_CODECS_ERROR } = Hls.ErrorDetails
    const isUnsupported = details === BUFFER_ADD_CODEC_ERROR || details === MANIFEST_INCOMPATIBLE_CODECS_ERROR
    if (fatal) onEnd(isUnsupported ? 'unplayable' : 'lost')
  })
  let isRecording = true
  player.on(Hls.Events.LEVEL_LOADED, (_, { details: { live, startSN } }) => {
    // A recording starts at segment 0. Of an ended live stream, only later segments are left.
    isRecording &&= !live && !startSN
    if (live) return endedStreams.delete(url)
    if (!endedStreams.has(url)) return
    player.stopLoad()
    onEnd('lost')
  })
  const listening = new AbortController()
  video.addEventListener('ended', () => !isRecording && endedStreams.add(url), { signal: listening.signal })
  player.loadSource(url)
  player.attachMedia(video)
  return () => {
    listening.abort()
    player.destroy()
  }
}

function toAddress(src: string, isFlv: boolean): string {
  const address = new URL(src, location.href)
  // A path on the app's own host. It is opened as a WebSocket, because browsers allow only six HTTP connections to a host.
  if (isFlv && src.startsWith('/')) address.protocol = address.protocol.replace(/^http/, 'ws')
  // Pages loaded over https can't load anything over http.
  if (location.protocol === 'https:') address.protocol = address.protocol.replace(/^(http|ws):/, '$1s:')
  return address.href
}

export const playStream: Play = async (video, src, onEnd) => {
  const isFlv = /\.flv(\?|$)/i.test(src)
  const address = toAddress(src, isFlv)
  // Other protocols, such as "rtmp:", only play in native apps.
  if (!/^(http|ws|blob)/.test(address)) return void onEnd('unplayable')
  if (isFlv) return playFlv(video, address, onEnd)
  return /\.m3u8(\?|$)/i.test(src) ? playHls(video, address, onEnd) : playNatively(video, address, onEnd, true)
}
