import { downloadFile } from '@/kit/http'

const firstStyles = document.querySelectorAll<HTMLLinkElement>('[rel=stylesheet]')
/**
 * Scripts and styles that have arrived or are on their way, by path. The web page itself loads this file and the first styles.
 */
const scripts = new Map<string, Promise<void> | undefined>(
  [import.meta.url, ...[...firstStyles].map(({ href }) => href)].map((url) => [new URL(url).pathname, undefined]),
)
/** Paths that failed to load. The browser may have cached a start page in their place, so the next attempt bypasses its cache. */
const failedPaths = new Set<string>()

async function fetchScript(path: string) {
  try {
    const { status, file } = await downloadFile({ url: path, bypassesCache: failedPaths.has(path) })
    if (status === 200 && !file.type.startsWith('text/html')) return
    // For a missing file, some hosts answer with a refusal or with their start page. 408 and 429 only mean "try again later".
    const isMissing = status < 500 && status !== 408 && status !== 429
    throw Object.assign(new Error(`${path}: ${status}`), { status: isMissing ? 404 : status })
  } catch (error) {
    scripts.delete(path)
    failedPaths.add(path)
    throw error
  }
}

/** Resolves once all of these files are in the browser's cache. */
export async function fetchScripts(paths: readonly string[]) {
  for (const path of paths) if (!scripts.has(path)) scripts.set(path, fetchScript(path))
  await Promise.all(paths.map((path) => scripts.get(path)))
}
