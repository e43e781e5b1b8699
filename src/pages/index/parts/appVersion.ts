/**
 * Whether the installed version is at least the required one. "1.10" is newer than "1.9", and "1.2" equals "1.2.0". A part that
 * is not a number counts as 0.
 */
export function compareVersions(installed: string, required: string): boolean {
  const toParts = (version: string) => version.split('.').map((part) => Number(part) || 0)
  const [installedParts, requiredParts] = [toParts(installed), toParts(required)]
  for (let at = 0; at < Math.max(installedParts.length, requiredParts.length); at += 1) {
    const difference = (installedParts[at] ?? 0) - (requiredParts[at] ?? 0)
    if (difference) return difference > 0
  }
  return true
}
