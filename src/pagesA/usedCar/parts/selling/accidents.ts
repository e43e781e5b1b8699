const NONE = '无'

/** A tap on a kind of accident. A car without any has no other. */
export function tickAccident(ticked: readonly string[], kind: string): string[] {
  if (kind === NONE || ticked.includes(NONE)) return [kind]
  return ticked.includes(kind) ? ticked.filter((other) => other !== kind) : [...ticked, kind]
}
