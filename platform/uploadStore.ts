import { randomUUID } from 'node:crypto'
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

/** Types that a browser may display, by file extension. All others are served as downloads. */
const displayableTypes: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  bmp: 'image/bmp',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  aac: 'audio/aac',
  wav: 'audio/wav',
  ogg: 'audio/ogg',
  amr: 'audio/amr',
}

export interface StoredFile {
  bytes: Uint8Array<ArrayBuffer>
  type: string
  isDisplayable: boolean
}

/** Matches the names that this store generates. No other path is read, so requests can't leave the folder. */
const storedNamePattern = /^[\w-]+\.\w+$/

/** Uploaded files, in a folder or in memory. */
export class UploadStore {
  private readonly memory = new Map<string, Uint8Array<ArrayBuffer>>()

  constructor(private readonly folder?: string) {}

  /** Stores the file under a new, unguessable name and returns that name. */
  async save(file: File): Promise<string> {
    const bytes = new Uint8Array(await file.arrayBuffer())
    const extension = file.name.match(/\.(\w{1,8})$/)?.[1]?.toLowerCase()
    const byType = Object.keys(displayableTypes).find((key) => displayableTypes[key] === file.type.split(';')[0])
    const name = `${randomUUID()}.${extension ?? byType ?? 'bin'}`
    if (this.folder) {
      await mkdir(this.folder, { recursive: true })
      await writeFile(join(this.folder, name), bytes)
    } else this.memory.set(name, bytes)
    return name
  }

  async read(name: string): Promise<StoredFile | undefined> {
    if (!storedNamePattern.test(name)) return undefined
    const bytes = this.folder
      ? await readFile(join(this.folder, name)).then(
          (file) => new Uint8Array(file),
          () => undefined,
        )
      : this.memory.get(name)
    const type = displayableTypes[name.split('.').pop() ?? '']
    return bytes && { bytes, type: type ?? 'application/octet-stream', isDisplayable: !!type }
  }
}
