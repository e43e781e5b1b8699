/**
 * The basket of one shop, which the server keeps. A tap shows at once and is sent afterwards. Requests for the same basket run
 * one after another, even from several pages. Of several quick taps on a row, only the last count is sent.
 */
import { computed, markRaw, reactive, ref } from 'vue'
import type { BasketAddition, BasketChange, BasketGroup, BasketItem, BasketRowIds } from '@/api/basket'
import type { Sku } from '@/api/goods'
import { addCityBasketItem, buyCityOrder, delCityBasketItems, listCityBasket, updateCityBasketItem } from '@/api/lifeServices'
import type { LocalBuyQuote, LocalBuyRequest } from '@/api/localOrders'
import { addTakeoutBasketItem, buyTakeoutOrder, delTakeoutBasketItems, listTakeoutBasket, updateTakeoutBasketItem } from '@/api/takeout'
import type { Amount } from '@/api/values'
import { latestOnly } from '@/core/latest'
import { useRetriedLoad, type Loading } from '@/core/loaded'
import { subtractDecimal } from '@/core/money'
import { dataOf, isSameId, succeeds, type ApiResponse, type Id } from '@/core/request'
import { useRetry } from '@/kit/page'

/** The endpoints for the baskets of takeout or of life services. */
export interface BasketServer {
  name: string
  list: (filter: { shopId: Id }) => Promise<ApiResponse<BasketGroup<BasketItem, unknown>[]>>
  add: (item: BasketAddition) => Promise<ApiResponse>
  update: (change: BasketChange) => Promise<ApiResponse>
  remove: (rows: BasketRowIds) => Promise<ApiResponse>
  quote: (order: LocalBuyRequest) => Promise<ApiResponse<LocalBuyQuote>>
}

export const takeoutBaskets: BasketServer = {
  name: 'takeout',
  list: listTakeoutBasket,
  add: addTakeoutBasketItem,
  update: updateTakeoutBasketItem,
  remove: delTakeoutBasketItems,
  quote: buyTakeoutOrder,
}

export const lifeBaskets: BasketServer = {
  name: 'lifeServices',
  list: listCityBasket,
  add: addCityBasketItem,
  update: updateCityBasketItem,
  remove: delCityBasketItems,
  quote: buyCityOrder,
}

/** Goods as listed in a menu or shown on their own page. */
interface BasketGoods {
  id: Id
  skuList?: Sku[]
}

/** A row as shown. `serverCount` is the count that the server has. New rows have no `basketId` yet. */
interface Line extends Omit<BasketItem, 'basketId'> {
  basketId?: Id
  serverCount: number
}

/** The last request for each basket. The next one waits for it. */
const queues = new Map<string, Promise<unknown>>()

function enqueueFor<Result>(basket: string, task: () => Promise<Result>): Promise<Result> {
  const running = (queues.get(basket) ?? Promise.resolve()).then(task)
  const end: Promise<unknown> = running.catch(() => {}).then(() => queues.get(basket) === end && queues.delete(basket))
  queues.set(basket, end)
  return running
}

/** The amount still missing to the shop's minimum order. */
export function missingToMinimum(moq: Amount | undefined, { moqTotal }: { moqTotal?: Amount }): number {
  const isKnown = moqTotal !== undefined && moqTotal !== null && moqTotal !== '' && moqTotal !== 0
  return Number(isKnown ? moqTotal : moq) || 0
}

export const toBuyList = (rows: readonly Pick<BasketItem, 'skuId' | 'basketCount'>[]) =>
  rows.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))

export type ShopBasket = ReturnType<typeof useShopBasket>

export function useShopBasket(server: BasketServer, shopId: Id) {
  const enqueue = <Result>(task: () => Promise<Result>) => enqueueFor(`${server.name} ${shopId}`, task)

  const lines = ref<Line[]>([])
  const rows = computed(() => lines.value.filter(({ basketCount }) => basketCount > 0) as BasketItem[])
  const counts = computed(() => {
    const sums = new Map<string, number>()
    for (const { prodId, basketCount } of rows.value) sums.set(String(prodId), (sums.get(String(prodId)) ?? 0) + basketCount)
    return sums
  })
  /** How many of these goods are in the basket. */
  const countOf = (goodsId: Id) => counts.value.get(String(goodsId)) ?? 0

  const quote = ref<Partial<LocalBuyQuote>>({ freight: 0 })
  const pricing = ref<Loading['state']['value']>('shown')
  const beginQuote = latestOnly()

  /** Loads the price of the whole basket, without coupon and address. Only the latest reply counts. */
  async function quoteShopBasket() {
    const isLatest = beginQuote()
    pricing.value = 'loading'
    const answer = await dataOf(server.quote({ buyList: toBuyList(rows.value), receiverInfo: { confirm_id: '' }, submit: 0 }))
    if (!isLatest()) return
    if (answer) quote.value = answer
    pricing.value = answer ? 'shown' : 'failed'
  }
  useRetry(() => pricing.value === 'failed' && quoteShopBasket())

  function clearQuote() {
    beginQuote()
    pricing.value = 'shown'
    quote.value = { freight: 0 }
  }

  function updateQuote() {
    if (rows.value.length) void quoteShopBasket()
    else clearQuote()
  }

  /** Takes over the server's rows, and applies to their counts what the user has changed but the page has not sent yet. */
  function mergeRows(answer: BasketItem[]) {
    const previous = lines.value.filter(
      (line) => line.basketId === undefined || answer.some((row) => isSameId(row.basketId, line.basketId)),
    )
    const fresh = answer.map((row) => {
      const line =
        previous.find(({ basketId }) => isSameId(basketId, row.basketId)) ??
        previous.find(({ basketId, skuId }) => basketId === undefined && isSameId(skuId, row.skuId))
      if (!line) return { ...row, serverCount: row.basketCount }
      const basketCount = Math.max(0, row.basketCount + line.basketCount - line.serverCount)
      // A row has no SKU any more once its goods have been taken down.
      return Object.assign(line, { sku: undefined }, row, { serverCount: row.basketCount, basketCount })
    })
    lines.value = [...fresh, ...previous.filter((line) => line.basketId === undefined && line.basketCount !== line.serverCount)]
  }

  async function load() {
    const groups = await dataOf(server.list({ shopId }))
    if (groups === undefined) return false
    const answer = groups?.[0]?.baskets ?? []
    mergeRows(answer.map((row) => ({ ...row, basketCount: Number(row.basketCount ?? 0) })))
    updateQuote()
    return true
  }

  const loaded = useRetriedLoad(() => enqueue(load))
  const reloadShopBasket = loaded.load

  /** Sends the count of a row. Resolves with false if the server has not accepted it. */
  async function send(line: Line): Promise<boolean> {
    const { basketId, skuId, prodId, basketCount } = line
    if (basketId === undefined) {
      // The server has the row, but its id is still unknown.
      if (line.serverCount) return false
      const isAdded = await succeeds(server.add({ shopId, prodId, skuId, basketCount: 1 }))
      if (isAdded) line.serverCount = 1
      return isAdded
    }
    const sending = basketCount ? server.update({ basketId, skuId, basketCount }) : server.remove({ ids: [basketId] })
    // An order whose reply got lost may have emptied the basket.
    const isSent = await succeeds(sending, () => void reloadShopBasket())
    if (isSent) line.serverCount = basketCount
    // Adding the goods again creates a new row.
    if (isSent && !basketCount) line.basketId = undefined
    return isSent
  }

  function changeCount(line: Line, by: number) {
    // Goods without a SKU are no longer sold. The server refuses to change their count, but they can be removed.
    line.basketCount = by < 0 && !line.sku ? 0 : Math.max(0, line.basketCount + by)
    return enqueue(async () => {
      // An earlier request may already have sent this count.
      while (line.basketCount !== line.serverCount) {
        if (line.basketId === undefined && line.serverCount) await load()
        if (!(await send(line))) {
          line.basketCount = line.serverCount
          if (!line.serverCount) lines.value = lines.value.filter((other) => other !== line)
          return updateQuote()
        }
        if (!(await load())) updateQuote()
      }
    })
  }

  const findLine = (row: Pick<BasketItem, 'basketId' | 'skuId'>) =>
    lines.value.find(({ basketId, skuId }) => (row.basketId === undefined ? isSameId(skuId, row.skuId) : isSameId(basketId, row.basketId)))

  /** Adds or removes one item of a row. The row disappears with its last item. */
  async function changeRow(row: BasketItem, by: 1 | -1) {
    const line = findLine(row)
    if (line) await changeCount(line, by)
  }

  /** Like `changeRow`, for goods with only one specification. */
  async function changeGoods({ id, skuList }: BasketGoods, by: 1 | -1) {
    const line = lines.value.findLast(({ prodId, basketCount }) => isSameId(prodId, id) && (by > 0 || basketCount > 0))
    if (line) return changeCount(line, by)
    const sku = skuList?.[0]
    if (!sku || by < 0) return
    const added = reactive<Line>({ prodId: sku.prodId ?? id, skuId: sku.id, sku, basketCount: 0, serverCount: 0 })
    lines.value.push(added)
    await changeCount(added, 1)
  }

  /**
   * Adds one item of the chosen specification. Resolves with true once the server has accepted it; the basket then reloads by
   * itself.
   */
  function addSku({ id: skuId, prodId }: Sku): Promise<boolean> {
    return enqueue(async () => {
      const isAdded = await succeeds(server.add({ shopId, prodId: prodId!, skuId, basketCount: 1 }))
      if (isAdded) void reloadShopBasket()
      return isAdded
    })
  }

  async function clear() {
    await enqueue(async () => {
      const ids = lines.value.flatMap(({ basketId }) => basketId ?? [])
      if (ids.length && (await succeeds(server.remove({ ids })))) await load()
    })
  }

  return reactive({
    /** The loading states of the rows and of their price, for `TryAgain`. */
    loaded: markRaw(loaded),
    priced: markRaw({ state: pricing, load: quoteShopBasket }),
    rows,
    countOf,
    quote,
    /** Whether the price does not match the current rows. */
    isQuoting: computed(() => pricing.value !== 'shown'),
    /** The price of the goods and their packaging, without delivery. */
    amount: computed(() => (quote.value.actualPay ? subtractDecimal(quote.value.actualPay, quote.value.freight) : 0)),
    reloadShopBasket,
    changeRow,
    changeGoods,
    addSku,
    clear,
    /** Resolves once all taps have been sent to the server. */
    settled: () => enqueue(() => Promise.resolve()),
  })
}
