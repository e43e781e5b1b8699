/**
 * Tells outdated replies from the latest one when requests overlap.
 *
 *     const startRequest = latestOnly()
 *     const isLatest = startRequest() // From here on, earlier requests are outdated.
 *     const found = await ask()
 *     if (isLatest()) rows.value = found
 */
export function latestOnly(): () => () => boolean {
  let latest = 0
  return () => {
    const requestId = ++latest
    return () => requestId === latest
  }
}
