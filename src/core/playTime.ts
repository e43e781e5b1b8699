/** Played time as 00:09, 01:59 or 62:05. */
export function formatPlayTime(seconds: number | string): string {
  const whole = Math.round(Number(seconds)) || 0
  return `${String(Math.floor(whole / 60)).padStart(2, '0')}:${String(whole % 60).padStart(2, '0')}`
}
