import { Parser, Player } from 'svga'

const LONGEST_LOAD_MS = 10_000

async function load(url: string) {
  const parser = new Parser()
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<never>((_, reject) => (timer = setTimeout(() => reject(new Error('The gift came too late')), LONGEST_LOAD_MS)))
  try {
    // Its worker has no page that a path could belong to.
    return await Promise.race([parser.load(new URL(url, location.href).href), late])
  } finally {
    clearTimeout(timer)
    parser.destroy()
  }
}
type Movie = Awaited<ReturnType<typeof load>>

function free({ images }: Movie) {
  for (const image of Object.values(images)) if (image instanceof ImageBitmap) image.close()
}

/** Plays gifts' animations on one canvas, one at a time. */
export class AnimationPlayer {
  private readonly player: Player

  constructor(canvas: HTMLCanvasElement) {
    this.player = new Player({ container: canvas, loop: 1 })
  }

  /** Resolves when the animation is over or stopped, and rejects for a file that can't be shown. */
  async play(url: string, stopping: AbortSignal): Promise<void> {
    const movie = await load(url)
    try {
      if (!stopping.aborted) await this.player.mount(movie)
      if (!stopping.aborted) await this.run(stopping)
    } finally {
      free(movie)
    }
  }

  close() {
    this.player.destroy()
  }

  private run(stopping: AbortSignal) {
    const heard = new AbortController()
    return new Promise<void>((resolve) => {
      this.player.onEnd = resolve
      // Whoever stops it hears nothing of `onEnd`.
      stopping.addEventListener('abort', () => resolve(this.player.stop()), { signal: heard.signal })
      this.player.start()
    }).finally(() => {
      heard.abort()
      if (!stopping.aborted) this.player.clear()
    })
  }
}
