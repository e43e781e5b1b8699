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
