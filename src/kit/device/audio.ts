export interface Recording {
  file: File
  url: string
  /** Seconds, with fractions. */
  duration: number
}

interface Session {
  recorder: MediaRecorder
  chunks: Blob[]
  startedAt: number
  stoppedAt: number
  analyser: AnalyserNode
  context: AudioContext
}

/** iPhones only play the first type. */
const kinds = ['audio/mp4', 'audio/webm', 'audio/ogg']

/** Browsers describe the error in English, for developers. */
const errorMessages: Partial<Record<string, string>> = {
  NotFoundError: '没有找到麦克风',
  NotAllowedError: '请先允许使用麦克风',
}

async function openMicrophone(): Promise<Session> {
  if (!navigator.mediaDevices || typeof MediaRecorder === 'undefined') throw new Error('当前环境不支持录音')
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true }).catch((cause: Error) => {
    throw new Error(errorMessages[cause.name] ?? '麦克风暂时无法使用', { cause })
  })
  const recorder = new MediaRecorder(stream, { mimeType: kinds.find((kind) => MediaRecorder.isTypeSupported(kind)) })
  const chunks: Blob[] = []
  recorder.ondataavailable = ({ data }) => chunks.push(data)
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  context.createMediaStreamSource(stream).connect(analyser)
  recorder.start()
  return { recorder, chunks, startedAt: performance.now(), stoppedAt: 0, analyser, context }
}

function closeMicrophone(session: Session): Promise<void> {
  const { recorder, context } = session
  session.stoppedAt = performance.now()
  return new Promise((resolve) => {
    const finish = () => {
      recorder.stream.getTracks().forEach((track) => track.stop())
      void context.close()
      resolve()
    }
    if (recorder.state === 'inactive') return finish()
    recorder.onstop = finish
    recorder.stop()
  })
}

/** The current recording, or one that is still waiting for the microphone. */
let current: Promise<Session> | null = null
let analyser: AnalyserNode | null = null

async function finish(): Promise<Session | null> {
  const recording = current
  current = analyser = null
  const session = (await recording?.catch(() => null)) ?? null
  if (session) await closeMicrophone(session)
  return session
}

/** Records from the microphone. `stop` and `cancel` may be called while the user is still being asked for permission. */
export const recorder = {
  /** Rejects when the microphone is missing or refused. */
  async start(): Promise<void> {
    const mine = (current = finish().then(openMicrophone))
    try {
      const session = await mine
      if (current === mine) analyser = session.analyser
    } catch (error) {
      if (current === mine) current = null
      throw error
    }
  },
  /** Ends the recording and returns it, or null when nothing was recorded. */
  async stop(): Promise<Recording | null> {
    const session = await finish()
    if (!session?.chunks.some(({ size }) => size)) return null
    const type = session.recorder.mimeType.split(';')[0] || kinds[0]!
    const file = new File(session.chunks, `voice-${Date.now()}.${type.replace('audio/', '').replace('mp4', 'm4a')}`, {
      type,
    })
    return { file, url: URL.createObjectURL(file), duration: (session.stoppedAt - session.startedAt) / 1000 }
  },
  cancel: async () => void (await finish()),
  /** The current volume, from 0 to 1. */
  level(): number {
    if (!analyser) return 0
    const wave = new Uint8Array(analyser.fftSize)
    analyser.getByteTimeDomainData(wave)
    return Math.max(...wave.map((value) => Math.abs(value - 128))) / 128
  },
}

export interface Playback {
  stop: () => void
  /** Resolves when playback is over: played to the end, stopped, or failed. */
  finished: Promise<'ended' | 'stopped' | 'failed'>
}

let playing: Playback | null = null

/** Plays a sound, and stops one that is still playing. */
export function playAudio(url: string): Playback {
  playing?.stop()
  const audio = new Audio(url)
  let stop = () => {}
  const finished = new Promise<'ended' | 'stopped' | 'failed'>((resolve) => {
    stop = () => {
      audio.pause()
      resolve('stopped')
    }
    audio.onended = () => resolve('ended')
    // Paused by the phone, as when headphones are unplugged.
    audio.onpause = () => audio.ended || resolve('stopped')
    audio.onerror = () => resolve('failed')
    audio.play()?.catch(() => resolve('failed'))
  })
  return (playing = { stop, finished })
}
