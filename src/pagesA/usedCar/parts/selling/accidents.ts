const NONE = '无'

/** The selected accidents after a tap. "无" excludes all others. */
export function toggleAccident(ticked: readonly string[], kind: string): string[] {
  if (kind === NONE || ticked.includes(NONE)) return [kind]
  return ticked.includes(kind) ? ticked.filter((other) => other !== kind) : [...ticked, kind]
}
