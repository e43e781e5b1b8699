import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { addresses } from '../../addresses'
import type { Platform } from '../../platform'

const page = path.join(import.meta.dirname, '../../../public/share/index.html')

/**
 * The page behind a share link. In production the web server finds it in its folder, but the dev server would answer with the
 * app.
 */
export function serveSharePage({ site }: Platform) {
  const answer = async () => new Response(await readFile(page), { headers: { 'Content-Type': 'text/html; charset=utf-8' } })
  site.get(addresses.share, 'anyone', answer)
  site.get(`${addresses.share}/`, 'anyone', answer)
}
