import { addresses } from '../../addresses'
import type { Platform } from '../../platform'
import { ok, refuse } from '../../replies'

const MEGABYTE = 1024 * 1024
const LIMIT = 200 * MEGABYTE

/** Reads the byte range that a player requests, such as "bytes=0-" or "bytes=100-199". */
function readRange(header: string | null, size: number): { start: number; end: number } | undefined {
  const [, from, to] = header?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (!from && !to) return undefined
  const start = from ? Number(from) : Math.max(0, size - Number(to))
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  return start <= end ? { start, end } : undefined
}

/** Reads the uploaded file and the other fields of its form. */
export async function readUpload(request: Request): Promise<{ file: File; form: FormData }> {
  const tooLarge = refuse(`文件不能超过${LIMIT / MEGABYTE}MB`)
  if (Number(request.headers.get('content-length')) > LIMIT + MEGABYTE) throw tooLarge
  const form = await request.formData().catch(() => undefined)
  const file = form?.get('file')
  if (!form || !file || typeof file === 'string') throw refuse('请选择要上传的文件')
  if (file.size > LIMIT) throw tooLarge
  return { file, form }
}

export const saveUpload = async ({ uploads }: Platform, file: File) => ({
  url: `${addresses.uploads}/${await uploads.save(file)}`,
  name: file.name,
})

/** Takes uploaded files, and serves them. */
export function serveUploads(platform: Platform) {
  const { api, site, uploads } = platform
  const receive = async ({ request }: { request: Request }) => ok(await saveUpload(platform, (await readUpload(request)).file), '上传成功')

  // Open to everyone, because some forms upload pictures before sign-in or without a token.
  api.post('/file/upload', 'anyone', receive)
  api.post('/live/video/file/upload', 'anyone', receive)

  site.get(`${addresses.uploads}/:name`, 'anyone', async ({ request, text }) => {
    const file = await uploads.read(text('name'))
    if (!file) return new Response('文件不存在', { status: 404 })
    const { bytes, type, isDisplayable } = file
    const range = readRange(request.headers.get('range'), bytes.length)
    return new Response(range ? bytes.slice(range.start, range.end + 1) : bytes, {
      status: range ? 206 : 200,
      headers: {
        'Content-Type': type,
        'Content-Disposition': isDisplayable ? 'inline' : 'attachment',
        'X-Content-Type-Options': 'nosniff',
        'Accept-Ranges': 'bytes',
        'Cache-Control': 'private, max-age=31536000, immutable',
        ...(range && { 'Content-Range': `bytes ${range.start}-${range.end}/${bytes.length}` }),
      },
    })
  })
}
