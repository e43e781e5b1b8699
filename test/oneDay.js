/**
 * In tests it is always the same Wednesday: shops have other hours at weekends, a new month has no income yet, and not every date
 * exists each year. Only the time of day is real.
 */
const DAY = 86_400_000
const { now } = Date
const days = Math.floor(Date.UTC(2026, 11, 23) / DAY) - Math.floor(now() / DAY)
const today = () => now() + days * DAY

Date.now = today
// Not a subclass, because dates created by `structuredClone` have to be instances as well.
globalThis.Date = new Proxy(Date, {
  construct: (RealDate, parts, target) => Reflect.construct(RealDate, parts.length ? parts : [today()], target),
})
