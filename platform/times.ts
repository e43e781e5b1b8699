/** The form in which times are sent: "2026-05-01 08:30:00", local time. */
export const formatTime = (time: number) => new Date(time).toLocaleString('sv-SE')

/** Empty for what has not happened yet. */
export const formatPast = (time?: number) => (time ? formatTime(time) : '')

/** When the day of a time began. */
export const dayBreak = (time: number) => new Date(time).setHours(0, 0, 0, 0)

/** A time that somebody has picked: "2026-05-01 08:30" in local time, or its milliseconds. Undefined when it is none. */
export function readTime(text: string): number | undefined {
  const time = /^\d+$/.test(text) ? Number(text) : new Date(text.replaceAll('/', '-').replace(' ', 'T')).getTime()
  return Number.isFinite(time) && time > 0 ? time : undefined
}
