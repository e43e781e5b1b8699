import { downloadFile } from '@/kit/http'

const firstStyles = document.querySelectorAll<HTMLLinkElement>('[rel=stylesheet]')
/** What has come or is on its way, by path. The web page itself brings this file and the first styles. */
const scripts = new Map<string, Promise<void> | undefined>(
  [import.meta.url, ...[...firstStyles].map(({ href }) => href)].map((url) => [new URL(url).pathname, undefined]),
)
/** What did not come. The browser may have cached a start page in its place, for as long as it keeps scripts. */
const lost = new Set<string>()

async function fetchScript(path: string) {
  try {
    const { status, file } = await downloadFile({ url: path, isAnew: lost.has(path) })
    if (status === 200 && !file.type.startsWith('text/html')) return
    // Where a file is gone, some hosts refuse, or send their start page. 408 and 429 only ask for patience.
    const isGone = status < 500 && status !== 408 && status !== 429
    throw Object.assign(new Error(`${path}: ${status}`), { status: isGone ? 404 : status })
  } catch (error) {
    scripts.delete(path)
    lost.add(path)
    throw error
  }
}

/** Has the browser's cache hold them all. */
export async function fetchScripts(paths: readonly string[]) {
  for (const path of paths) if (!scripts.has(path)) scripts.set(path, fetchScript(path))
  await Promise.all(paths.map((path) => scripts.get(path)))
}
