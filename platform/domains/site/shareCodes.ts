import { randomBytes } from 'node:crypto'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { Refusal } from '../../replies'

interface ShareCode {
  id: string
  /** What is shared, as the app sent it. */
  shared: object
}

const shareCodes = table<ShareCode>('shareCodes')

/** Share codes: short texts that stand for a shared page and are passed on by clipboard. */
export function serveShareCodes({ api, db }: Platform) {
  api.post('/user/clipboard/encrpt', 'anyone', ({ body }) => {
    const { id } = db(shareCodes).add({ id: randomBytes(9).toString('base64url'), shared: Object(body) })
    return { code: 200, msg: `【口令】复制这段文字，打开Orvane即可查看 ￥${id}￥`, data: null }
  })

  // The body is the clipboard's text itself.
  api.post('/user/clipboard/decrypt', 'anyone', ({ body }) => {
    const found = db(shareCodes).get(String(body).match(/￥([\w-]+)￥/)?.[1])
    // Texts of other apps can look similar, so this is not an error to show to the user.
    if (!found) throw new Refusal(404, '口令无效或已过期')
    return { code: 200, msg: JSON.stringify(found.shared), data: null }
  })
}
