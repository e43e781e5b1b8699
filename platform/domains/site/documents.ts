import type { PlatformDocument } from '@/api/documents'
import { addresses } from '../../addresses'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { rows } from '../../replies'

interface StoredDocument {
  id: number
  shelf: 'disclosure' | 'onboarding'
  name: string
  text: string
}

const disclosure = [
  '平台经营者信息公示',
  '商家入驻标准',
  '平台服务费用说明',
  '消费者权益保护制度',
  '七日无理由退货细则',
  '商品质量保证制度',
  '知识产权保护规则',
  '个人信息保护政策',
  '未成年人保护制度',
  '争议调解流程',
  '食品安全管理制度',
  '网络交易监测报告',
  '广告发布审核规范',
  '配送服务标准',
  '直播营销管理规范',
  '信用评价规则',
  '积分与优惠券规则',
  '规则修改公示记录',
]
const onboarding = [
  '入驻流程图解',
  '企业商家资料清单',
  '个体工商户资料清单',
  '营业执照拍摄要求',
  '店铺命名规范',
  '保证金缴纳说明',
  '开店后七日任务表',
]

const toText = (name: string) =>
  [name, '', '本文件由Orvane平台发布，以平台最新公示的版本为准。', '如有疑问，请在应用内联系官方客服。', ''].join('\r\n')

const documents = table<StoredDocument>('documents', () => [
  ...disclosure.map((name) => ({ shelf: 'disclosure' as const, name, text: toText(name) })),
  ...onboarding.map((name) => ({ shelf: 'onboarding' as const, name, text: toText(name) })),
])

/** The byte order mark tells every viewer that the text is UTF-8. */
const toFile = ({ text }: StoredDocument) => new TextEncoder().encode(`\uFEFF${text}`)

const toRow = (document: StoredDocument): PlatformDocument => ({
  name: document.name,
  type: 'TXT',
  size: `${(toFile(document).length / 1024).toFixed(1)}KB`,
  downloadUrl: `${addresses.documents}/${document.id}.txt`,
})

/** Lists the documents that the platform publishes, and serves their files. */
export function servePublishedDocuments({ api, site, db }: Platform) {
  api.post('/activity/file/list/:pageNum/:pageSize', 'user', (call) => rows(db(documents).list({ shelf: 'disclosure' }), call, toRow))
  api.post('/activity/settle/file/list/:pageNum/:pageSize', 'user', (call) =>
    rows(db(documents).list({ shelf: 'onboarding' }), call, toRow),
  )

  site.get(`${addresses.documents}/:file`, 'anyone', ({ text }) => {
    const document = db(documents).get(text('file').replace('.txt', ''))
    if (!document) return new Response('文件不存在', { status: 404 })
    return new Response(toFile(document), { headers: { 'Content-Type': 'text/plain; charset=utf-8' } })
  })
}
