import { randomBytes } from 'node:crypto'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { Refusal } from '../../replies'

interface ShareCode {
  id: string
  /** What the app shares, as it sent it. */
  shared: object
}

const shareCodes = table<ShareCode>('shareCodes')

/** Short texts that stand for a shared page and travel by clipboard. */
export function clipboardCodes({ api, db }: Platform) {
  api.post('/user/clipboard/encrpt', 'anyone', ({ body }) => {
    const { id } = db(shareCodes).add({ id: randomBytes(9).toString('base64url'), shared: Object(body) })
    return { code: 200, msg: `【口令】复制这段文字，打开Orvane即可查看 ￥${id}￥`, data: null }
  })

  // The body is the clipboard's text itself.
  api.post('/user/clipboard/decrypt', 'anyone', ({ body }) => {
    const found = db(shareCodes).get(String(body).match(/￥([\w-]+)￥/)?.[1])
    // Texts of other apps look alike: they are no failure that the user should see.
    if (!found) throw new Refusal(404, '口令无效或已过期')
    return { code: 200, msg: JSON.stringify(found.shared), data: null }
  })
}
