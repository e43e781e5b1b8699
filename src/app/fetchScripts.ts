import { sendRequest } from '@/kit/http'

/** What has come or is on its way, by path. This file itself has. */
const scripts = new Map<string, Promise<void> | undefined>([[new URL(import.meta.url).pathname, undefined]])

async function fetchScript(path: string) {
  try {
    const { status } = await sendRequest({ url: path, responseType: 'arraybuffer' })
    if (status !== 200) throw Object.assign(new Error(`${path}: ${status}`), { status })
  } catch (error) {
    scripts.delete(path)
    throw error
  }
}

/** Has the browser's cache hold them all. */
export async function fetchScripts(paths: readonly string[]) {
  for (const path of paths) if (!scripts.has(path)) scripts.set(path, fetchScript(path))
  await Promise.all(paths.map((path) => scripts.get(path)))
}
