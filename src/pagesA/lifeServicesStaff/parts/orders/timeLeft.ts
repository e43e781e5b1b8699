const twoDigits = (value: number) => String(value).padStart(2, '0')

/** How long a service has until its end, or goes on after it; undefined without a readable end. */
export function timeLeft(day: string, end: string, at: number): { label: string; text: string } | undefined {
  const left = new Date(`${day}T${end}`).getTime() - at
  if (Number.isNaN(left)) return undefined
  const seconds = Math.floor(Math.abs(left) / 1000)
  const text = [seconds / 3600, (seconds / 60) % 60, seconds % 60].map((value) => twoDigits(Math.floor(value))).join(':')
  return { label: left > 0 ? '剩余服务时间' : '超出服务时间', text }
}
