/** Downloads and verifies Android packages, which the system then installs. */
import type { Ref } from 'vue'
import { downloadFile } from '@/kit/http'

/** Packages are large, and mobile connections may be slow. */
const DOWNLOAD_MS = 30 * 60_000

/** Sets `progress` to the percentage downloaded. Rejects if there is no such file. */
export async function downloadPackage(url: string, progress: Ref<number | null>): Promise<Blob> {
  const { status, file } = await downloadFile({
    url,
    timeout: DOWNLOAD_MS,
    onProgress: (part) => {
      progress.value = Math.round(part * 100)
    },
  })
  if (status !== 200) throw new Error(`The package could not be downloaded: HTTP ${status}`)
  return file
}

/** Whether the file has this SHA-256 digest. Always false on a page served without HTTPS, where `crypto.subtle` is missing. */
export async function hasSha256(file: Blob, digest: string): Promise<boolean> {
  const bytes = await crypto.subtle?.digest('SHA-256', await file.arrayBuffer())
  const text = bytes && Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, '0')).join('')
  return !!text && text === digest.trim().toLowerCase()
}
