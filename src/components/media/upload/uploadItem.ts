import { releaseFiles } from '@/kit/device'

/** A file that has arrived at the server. */
export interface UploadEntry {
  /** Its address there. */
  url: string
  status?: 'success'
}

/** A tile of the upload component. */
export interface UploadItem {
  id: number
  /** The server's address, empty until the file has arrived. */
  url: string
  /** What the tile shows: the file on the phone, else the address. */
  preview: string
  /** Absent for what the form held already. */
  file?: File
  status: 'uploading' | 'success' | 'failed'
  /** From 0 to 1. */
  sentPart: number
  transfer?: AbortController
}

/** The files of an upload, and whether they are being sent. */
export interface UploadRun {
  items: UploadItem[]
  isRunning: boolean
}

/** The same for a page that may close before they have arrived, while its form stays open. */
export interface LastingRun extends UploadRun {
  /** Hears what has arrived, in place of the page. */
  take: (entries: UploadEntry[]) => void
}

/** Gives up what is still on its way. */
export function dropItems(dropped: readonly UploadItem[]) {
  for (const { transfer } of dropped) transfer?.abort()
  releaseFiles(dropped.filter(({ file }) => file).map(({ preview }) => ({ url: preview })))
}
