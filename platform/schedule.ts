interface Job {
  dueAt: number
  action: () => void
  timer?: NodeJS.Timeout
}

/** Timers hold no longer delays. */
const LONGEST_TIMER = 2 ** 31 - 1

/** The platform's clock and its delayed work. With a start time given, the clock only moves by `advance`. */
export class Schedule {
  private readonly jobs = new Set<Job>()
  private ahead = 0

  constructor(private readonly startsAt?: number) {}

  now(): number {
    return (this.startsAt ?? Date.now()) + this.ahead
  }

  /** Runs the action once, later. The returned function cancels it. */
  after(ms: number, action: () => void): () => void {
    const job: Job = { dueAt: this.now() + ms, action }
    this.jobs.add(job)
    if (this.startsAt === undefined) this.setTimer(job)
    return () => this.drop(job)
  }

  /** Moves the clock on, and runs what falls due on the way in its order. */
  advance(ms: number) {
    const end = this.now() + ms
    for (let job = this.next(end); job; job = this.next(end)) {
      this.ahead += Math.max(0, job.dueAt - this.now())
      this.drop(job)
      job.action()
    }
    this.ahead += Math.max(0, end - this.now())
  }

  /** Drops all delayed work. */
  stop() {
    for (const job of this.jobs) this.drop(job)
  }

  private next(end: number): Job | undefined {
    return [...this.jobs].filter(({ dueAt }) => dueAt <= end).sort((a, b) => a.dueAt - b.dueAt)[0]
  }

  private drop(job: Job) {
    clearTimeout(job.timer)
    this.jobs.delete(job)
  }

  private setTimer(job: Job) {
    job.timer = setTimeout(
      () => {
        if (job.dueAt > this.now()) return this.setTimer(job)
        this.drop(job)
        try {
          job.action()
        } catch (error) {
          console.error('[platform] 定时任务失败', error)
        }
      },
      Math.min(Math.max(0, job.dueAt - this.now()), LONGEST_TIMER),
    )
    job.timer.unref?.()
  }
}
