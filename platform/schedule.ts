interface Job {
  dueAt: number
  action: () => void
  timer?: NodeJS.Timeout
}

/** The longest delay that `setTimeout` supports. */
const MAX_TIMER_DELAY = 2 ** 31 - 1

/** The platform's clock and its delayed work. If a start time is given, the clock only moves when `advance` is called. */
export class Schedule {
  private readonly jobs = new Set<Job>()
  private ahead = 0

  constructor(private readonly startsAt?: number) {}

  now(): number {
    return (this.startsAt ?? Date.now()) + this.ahead
  }

  /** Runs the action once, after a delay. Returns a function that cancels it. */
  after(ms: number, action: () => void): () => void {
    const job: Job = { dueAt: this.now() + ms, action }
    this.jobs.add(job)
    if (this.startsAt === undefined) this.setTimer(job)
    return () => this.drop(job)
  }

  /** Moves the clock forward and runs the work that falls due, in order. */
  advance(ms: number) {
    const end = this.now() + ms
    for (let job = this.next(end); job; job = this.next(end)) {
      this.ahead += Math.max(0, job.dueAt - this.now())
      this.drop(job)
      job.action()
    }
    this.ahead += Math.max(0, end - this.now())
  }

  /** Cancels all delayed work. */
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
      Math.min(Math.max(0, job.dueAt - this.now()), MAX_TIMER_DELAY),
    )
    job.timer.unref?.()
  }
}
