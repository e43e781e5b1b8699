/** Keys and input rules of the number pads. */
export const DELETE = 'delete'
export const BLANK = ''

/** Returns the typed number after a key press, with at most two decimals and never above `max`. */
export function pressKey(text: string, key: string, max: number): string {
  if (key === BLANK) return text
  if (key === DELETE) {
    const rest = text.slice(0, -1)
    return rest === '0' ? '' : rest
  }
  if (key === '.') return text.includes('.') ? text : `${text || 0}.`
  if (text === '0') return key
  if (/\.\d\d$/.test(text)) return text
  const longer = text + key
  return Math.trunc(Number(longer)) > max ? `${max}` : longer
}
