/** Formats a time as the API sends it: "2026-05-01 08:30:00", local time. */
export const formatTime = (time: number) => new Date(time).toLocaleString('sv-SE')

/** Like `formatTime`, but empty for what has not happened yet. */
export const formatOptionalTime = (time?: number) => (time ? formatTime(time) : '')

/** Start of the day that contains a time. */
export const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0)

/** Parses a time sent by the app: "2026-05-01 08:30" in local time, or milliseconds. Undefined if invalid. */
export function readTime(text: string): number | undefined {
  const time = /^\d+$/.test(text) ? Number(text) : new Date(text.replaceAll('/', '-').replace(' ', 'T')).getTime()
  return Number.isFinite(time) && time > 0 ? time : undefined
}
