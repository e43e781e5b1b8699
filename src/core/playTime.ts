import { twoDigits } from './format'

/** Playback time in minutes and seconds, such as "01:59" or "62:05". */
export function formatPlayTime(seconds: number | string): string {
  const whole = Math.round(Number(seconds)) || 0
  return `${twoDigits(Math.floor(whole / 60))}:${twoDigits(whole % 60)}`
}

/** Hours, minutes and seconds: "01:00:00". */
export const formatDuration = (seconds: number): string =>
  [seconds / 3600, (seconds / 60) % 60, seconds % 60].map((part) => twoDigits(Math.floor(part))).join(':')
