/** Android packages that the app downloads for the system to install. */
import type { Ref } from 'vue'
import { downloadFile } from '@/kit/http'

/** A package is large and a phone's line may be slow. */
const DOWNLOAD_MS = 30 * 60_000

/** `progress` tells how many percent have arrived. Rejects when there is no such file. */
export async function downloadPackage(url: string, progress: Ref<number | null>): Promise<Blob> {
  const { status, file } = await downloadFile({
    url,
    timeout: DOWNLOAD_MS,
    onProgress: (part) => {
      progress.value = Math.round(part * 100)
    },
  })
  if (status !== 200) throw new Error(`The package answered with ${status}`)
  return file
}

/** Whether a file is the one that the digest was made of. A page that came without encryption cannot tell, and says no. */
export async function hasSha256(file: Blob, digest: string): Promise<boolean> {
  const bytes = await crypto.subtle?.digest('SHA-256', await file.arrayBuffer())
  const text = bytes && Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, '0')).join('')
  return !!text && text === digest.trim().toLowerCase()
}
