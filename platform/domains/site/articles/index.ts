import type { Platform } from '../../../platform'
import { table } from '../../../records'
import { ok } from '../../../replies'
import { articleTexts } from './texts'

interface Article {
  /** The key with which the app requests it. */
  id: string
  title: string
  /** HTML. */
  content: string
}

/** A text's first line is its title; "# " begins a heading, every other line is a paragraph. */
function toArticle(id: string, text: string): Article {
  const [title = '', ...lines] = text
    .trim()
    .split('\n')
    .map((line) => line.trim())
  const content = lines
    .filter(Boolean)
    .map((line) => (line.startsWith('# ') ? `<h3>${line.slice(2)}</h3>` : `<p>${line}</p>`))
    .join('')
  return { id, title, content: `<h2>${title}</h2>${content}` }
}

const articles = table<Article>('articles', () => Object.entries(articleTexts).map(([key, text]) => toArticle(key, text)))

/** Agreements, notices and the platform's rules. */
export function serveAgreements({ api, db }: Platform) {
  api.get('/article/protocol/protocolArticle/:key', 'anyone', ({ text }) => ok(db(articles).need(text('key'), '文章不存在')))
}
