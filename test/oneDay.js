/**
 * For tests it is always the same Wednesday: at weekends shops have other hours, a new month has no income yet, and not
 * every day exists in every year. The time of day goes on.
 */
const DAY = 86_400_000
const { now } = Date
const days = Math.floor(Date.UTC(2026, 11, 23) / DAY) - Math.floor(now() / DAY)
const today = () => now() + days * DAY

Date.now = today
// No class of its own: a date that structuredClone makes has to stay one.
globalThis.Date = new Proxy(Date, {
  construct: (RealDate, parts, target) => Reflect.construct(RealDate, parts.length ? parts : [today()], target),
})
