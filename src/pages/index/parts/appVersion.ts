/** "1.10" is newer than "1.9", "1.2" is as new as "1.2.0"; a part that is no number counts as 0. */
export function compareVersions(installed: string, required: string): boolean {
  const toParts = (version: string) => version.split('.').map((part) => Number(part) || 0)
  const [own, wanted] = [toParts(installed), toParts(required)]
  for (let at = 0; at < Math.max(own.length, wanted.length); at += 1) {
    const difference = (own[at] ?? 0) - (wanted[at] ?? 0)
    if (difference) return difference > 0
  }
  return true
}
