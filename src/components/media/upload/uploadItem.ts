import { releaseFiles } from '@/kit/device'

/** A file that has been uploaded. */
export interface UploadEntry {
  /** Its address on the server. */
  url: string
  status?: 'success'
}

/** A tile of the upload component. */
export interface UploadItem {
  id: number
  /** Address on the server; empty until the file has been uploaded. */
  url: string
  /** What the tile shows: the file on the phone, or else the address. */
  preview: string
  /** Absent for files that the form already had. */
  file?: File
  status: 'uploading' | 'success' | 'failed'
  /** Upload progress, from 0 to 1. */
  progress: number
  transfer?: AbortController
}

/** The files of an `Upload`, and whether one is being sent. */
export interface UploadRun {
  items: UploadItem[]
  isRunning: boolean
}

/** An `UploadRun` for a page that may close before the files have arrived, while its form stays open. */
export interface PersistentRun extends UploadRun {
  /** Receives the uploaded files in place of the page. */
  receiveFiles: (entries: UploadEntry[]) => void
}

/** Cancels uploads that are still running, and releases the files. */
export function dropItems(dropped: readonly UploadItem[]) {
  for (const { transfer } of dropped) transfer?.abort()
  releaseFiles(dropped.filter(({ file }) => file).map(({ preview }) => ({ url: preview })))
}
