/**
 * For answers that may overtake each other: only the one asked for last counts.
 *
 *     const begin = latestOnly()
 *     const isLatest = begin() // From here on, what began before is outdated.
 *     const found = await ask()
 *     if (isLatest()) rows.value = found
 */
export function latestOnly(): () => () => boolean {
  let latest = 0
  return () => {
    const own = ++latest
    return () => own === latest
  }
}
