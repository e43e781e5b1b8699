import { Parser, Player } from 'svga'

const LOAD_TIMEOUT_MS = 10_000

async function load(url: string) {
  const parser = new Parser()
  let timer: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise<never>(
    (_, reject) => (timer = setTimeout(() => reject(new Error('Gift loading timed out')), LOAD_TIMEOUT_MS)),
  )
  try {
    // The parser's worker can't resolve relative addresses.
    return await Promise.race([parser.load(new URL(url, location.href).href), timeout])
  } finally {
    clearTimeout(timer)
    parser.destroy()
  }
}
type Movie = Awaited<ReturnType<typeof load>>

function releaseImages({ images }: Movie) {
  for (const image of Object.values(images)) if (image instanceof ImageBitmap) image.close()
}

/** Plays gift animations on one canvas, one at a time. */
export class AnimationPlayer {
  private readonly player: Player

  constructor(canvas: HTMLCanvasElement) {
    this.player = new Player({ container: canvas, loop: 1 })
  }

  /** Resolves when the animation has ended or was stopped. Rejects if the file can't be shown. */
  async play(url: string, stopping: AbortSignal): Promise<void> {
    const movie = await load(url)
    try {
      if (!stopping.aborted) await this.player.mount(movie)
      if (!stopping.aborted) await this.run(stopping)
    } finally {
      releaseImages(movie)
    }
  }

  close() {
    this.player.destroy()
  }

  private run(stopping: AbortSignal) {
    const listening = new AbortController()
    return new Promise<void>((resolve) => {
      this.player.onEnd = resolve
      // `stop()` does not trigger `onEnd`.
      stopping.addEventListener('abort', () => resolve(this.player.stop()), { signal: listening.signal })
      this.player.start()
    }).finally(() => {
      listening.abort()
      if (!stopping.aborted) this.player.clear()
    })
  }
}
