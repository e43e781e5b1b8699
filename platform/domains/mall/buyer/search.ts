import { addresses } from '../../../addresses'
import type { Platform } from '../../../platform'
import { isSameId, table } from '../../../records'
import { ok } from '../../../replies'
import { demoUser } from '../../people/records'
import { ON_SALE, products } from '../records/goods'
import { suggestedKeywords } from '../../housing/records/demoListings'
import { takeoutSearchNames } from '../../takeout/records/goods'

/** The endpoints of a feature's search history. */
interface SearchHistory {
  list: `${'GET' | 'POST'} ${string}`
  remove: string
  /** The request whose search words are saved, and the field that holds them. */
  filledBy?: { list: RegExp; field: string }
}

const histories = {
  product: {
    list: 'POST /product/search/history',
    remove: '/product/search/history/del',
    filledBy: { list: /^POST \/product\/list\//, field: 'keywords' },
  },
  basket: {
    list: 'POST /product/basket/search/history',
    remove: '/product/basket/search/history/del',
    filledBy: { list: /^POST \/product\/basket\/list$/, field: 'keywords' },
  },
  order: {
    list: 'GET /order/search/list',
    remove: '/order/search/del',
    filledBy: { list: /^POST \/order\/list$/, field: 'goodsName' },
  },
  dealerOrder: {
    list: 'GET /dealer/order/search/list',
    remove: '/dealer/order/search/del',
    filledBy: { list: /^GET \/dealer\/order\/listV2$/, field: 'prodName' },
  },
  business: {
    list: 'POST /business/search/list',
    remove: '/business/search/del',
    filledBy: { list: /^POST \/business\/favorite\/list$/, field: 'businessName' },
  },
  footprint: {
    list: 'POST /traces/search/history',
    remove: '/traces/search/history/del',
    filledBy: { list: /^GET \/traces\/browsing\/list$/, field: 'prodName' },
  },
  information: {
    list: 'GET /article/information/search/list',
    remove: '/article/information/search/del/all',
    filledBy: { list: /^POST \/article\/information\/list\//, field: 'cover' },
  },
  takeout: {
    list: 'POST /takeout/search/history',
    remove: '/takeout/search/history/del',
    filledBy: { list: /^POST \/takeout\/product\/listV2\//, field: 'keywords' },
  },
  // The app reports housing searches itself.
  house: { list: 'POST /house/search/history', remove: '/house/search/history/del' },
} satisfies Record<string, SearchHistory>

type Feature = keyof typeof histories
const features = Object.entries(histories) as [Feature, SearchHistory][]

interface SearchedWords {
  id: number
  userId: number
  feature: Feature
  keywords: string
}

/** Each user's searches, latest last. */
const searches = table<SearchedWords>('searches', () =>
  [demoUser.buyer, demoUser.seller].flatMap((userId) =>
    ['智能手表', '连衣裙', '乌龙茶', '猫粮', '降噪耳机'].map((keywords) => ({ userId, feature: 'product' as const, keywords })),
  ),
)

const KEPT_SEARCHES = 30
const GUESSES = 8
const HINTS = 12

/** Likely searches for a product: "星野 X20 5G智能手机 轻薄长续航" gives "5G智能手机", "星野 5G智能手机" and the whole name. */
function toPhrases(name: string): string[] {
  const [brand, ...words] = name.split(' ')
  const kind = words.find((word) => /\p{Script=Han}{3}/u.test(word))
  return kind ? [kind, `${brand} ${kind}`, name] : [name]
}

/** Histories, suggestions and hints of the search pages. */
export function search(platform: Platform) {
  const { api, db } = platform

  function saveSearch(userId: number, feature: Feature, keywords: string) {
    if (!keywords) return
    db(searches).removeAll({ userId, feature, keywords })
    db(searches).add({ userId, feature, keywords })
    for (const { id } of db(searches).list({ userId, feature }).slice(0, -KEPT_SEARCHES)) db(searches).remove(id)
  }

  for (const [feature, { list, remove }] of features) {
    const [method, path = ''] = list.split(' ')
    api[method === 'GET' ? 'get' : 'post'](path, 'user', ({ user }) =>
      ok(
        db(searches)
          .list({ userId: user.id, feature })
          .map(({ id, keywords }) => ({ id, keywords }))
          .reverse(),
      ),
    )
    api.post(remove, 'user', ({ user, text }) => {
      const matches = text('all') === 'true' ? () => true : ({ id }: SearchedWords) => isSameId(id, text('id'))
      db(searches).removeAll((row) => row.userId === user.id && row.feature === feature && matches(row))
      return ok(null, '删除成功')
    })
  }

  api.post('/house/search/history/add', 'user', ({ user, text }) => {
    saveSearch(user.id, 'house', text('keywords'))
    return ok(null)
  })

  /** Saves the search words of a request, so that the list endpoints need not deal with histories. */
  async function recordSearch(request: Request) {
    const { pathname, searchParams } = new URL(request.url)
    const address = `${request.method} ${pathname.slice(addresses.api.length)}`
    const [feature, history] = features.find(([, { filledBy }]) => filledBy?.list.test(address)) ?? []
    const token = platform.tokens.find(request.headers.get('authorization')?.replace(/^Bearer /, '') ?? '')
    if (!feature || !history?.filledBy || token?.role !== 'user') return
    const body =
      request.method === 'GET'
        ? null
        : await request
            .clone()
            .json()
            .catch(() => null)
    const keywords = body?.[history.filledBy.field] ?? searchParams.get(history.filledBy.field)
    if (typeof keywords === 'string') saveSearch(token.userId, feature, keywords.trim())
  }
  const originalFetch = platform.fetch
  platform.fetch = async (request, ...device) => {
    await recordSearch(request)
    return originalFetch(request, ...device)
  }

  const toRows = (keywords: string[]) => ok(keywords.map((words, index) => ({ id: index + 1, keywords: words })))

  /**
   * Serves search suggestions, different ones each time, and hints while typing. Both come from the names of existing records, so
   * they always find something.
   */
  function serveSuggestions(guessAddress: string, hintAddress: string | undefined, listNames: () => string[]) {
    let next = 0
    api.post(guessAddress, 'anyone', () => {
      const kinds = [...new Set(listNames().map((name) => toPhrases(name)[0]!))]
      const start = next % (kinds.length || 1)
      next = start + GUESSES
      return toRows([...kinds, ...kinds].slice(start, start + Math.min(GUESSES, kinds.length)))
    })
    if (!hintAddress) return
    api.post(hintAddress, 'anyone', ({ text }) => {
      const typed = text('keywords').toLowerCase()
      const fitting = listNames().flatMap((name) => toPhrases(name).find((phrase) => phrase.toLowerCase().includes(typed)) ?? [])
      return toRows(typed ? [...new Set(fitting)].slice(0, HINTS) : [])
    })
  }

  serveSuggestions('/product/search/guess', '/product/hints', () =>
    db(products)
      .list({ status: ON_SALE })
      .sort((a, b) => b.soldNum - a.soldNum)
      .map(({ prodName }) => prodName),
  )
  serveSuggestions('/takeout/search/guess', '/takeout/search/hints', () => takeoutSearchNames(platform))
  // Housing has no hints while typing.
  serveSuggestions('/house/search/guess', undefined, () => suggestedKeywords)
}
