/**
 * The basket of one shop. The server keeps it; a tap shows at once, and what the server makes of it follows. Requests to
 * a basket go one after the other, those of several pages too: of quick taps on a row, only the last count is sent.
 */
import { computed, markRaw, reactive, ref } from 'vue'
import type { BasketAddition, BasketChange, BasketGroup, BasketItem, BasketRows } from '@/api/basket'
import type { Sku } from '@/api/goods'
import { addCityBasketItem, buyCityOrder, delCityBasketItems, listCityBasket, updateCityBasketItem } from '@/api/lifeServices'
import type { LocalBuyQuote, LocalBuyRequest } from '@/api/localOrders'
import { addTakeoutBasketItem, buyTakeoutOrder, delTakeoutBasketItems, listTakeoutBasket, updateTakeoutBasketItem } from '@/api/takeout'
import type { Amount } from '@/api/values'
import { latestOnly } from '@/core/latest'
import { useRetriedLoad, type Loading } from '@/core/loaded'
import { subtractDecimal } from '@/core/money'
import { dataOf, isSameId, isTaken, type ApiResponse, type Id } from '@/core/request'
import { useRetry } from '@/kit/page'

/** Where a kind of shops keeps its baskets. */
export interface BasketServer {
  name: string
  list: (filter: { shopId: Id }) => Promise<ApiResponse<BasketGroup<BasketItem, unknown>[]>>
  add: (item: BasketAddition) => Promise<ApiResponse>
  update: (change: BasketChange) => Promise<ApiResponse>
  remove: (rows: BasketRows) => Promise<ApiResponse>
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

/** Goods as a menu or a page of their own shows them. */
interface BasketGoods {
  id: Id
  skuList?: Sku[]
}

/** A row as it is shown, and the count that the server knows. New rows have no `basketId` yet. */
interface Line extends Omit<BasketItem, 'basketId'> {
  basketId?: Id
  known: number
}

/** What is asked of one basket, in turn. */
const turns = new Map<string, Promise<unknown>>()

function inTurn<Result>(basket: string, task: () => Promise<Result>): Promise<Result> {
  const turn = (turns.get(basket) ?? Promise.resolve()).then(task)
  const end: Promise<unknown> = turn.catch(() => {}).then(() => turns.get(basket) === end && turns.delete(basket))
  turns.set(basket, end)
  return turn
}

/** What is missing to the shop's smallest order. */
export function missingTo(moq: Amount | undefined, { moqTotal }: { moqTotal?: Amount }): number {
  const isTold = moqTotal !== undefined && moqTotal !== null && moqTotal !== '' && moqTotal !== 0
  return Number(isTold ? moqTotal : moq) || 0
}

export const toBuyList = (rows: readonly Pick<BasketItem, 'skuId' | 'basketCount'>[]) =>
  rows.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))

export type ShopBasket = ReturnType<typeof useShopBasket>

export function useShopBasket(server: BasketServer, shopId: Id) {
  const turn = <Result>(task: () => Promise<Result>) => inTurn(`${server.name} ${shopId}`, task)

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

  /** The price of the whole basket, without coupon and address. The newest answer counts. */
  async function quoteShopBasket() {
    const isLatest = beginQuote()
    pricing.value = 'loading'
    const answer = await dataOf(server.quote({ buyList: toBuyList(rows.value), receiverInfo: { confirm_id: '' }, submit: 0 }))
    if (!isLatest()) return
    if (answer) quote.value = answer
    pricing.value = answer ? 'shown' : 'failed'
  }
  useRetry(() => pricing.value === 'failed' && quoteShopBasket())

  function forgetQuote() {
    beginQuote()
    pricing.value = 'shown'
    quote.value = { freight: 0 }
  }

  function priceRows() {
    if (rows.value.length) void quoteShopBasket()
    else forgetQuote()
  }

  /** Counts that have been tapped since stay as they are. */
  function takeRows(answer: BasketItem[]) {
    const known = lines.value.filter((line) => line.basketId === undefined || answer.some((row) => isSameId(row.basketId, line.basketId)))
    const fresh = answer.map((row) => {
      const line =
        known.find(({ basketId }) => isSameId(basketId, row.basketId)) ??
        known.find(({ basketId, skuId }) => basketId === undefined && isSameId(skuId, row.skuId))
      if (!line) return { ...row, known: row.basketCount }
      const basketCount = line.basketCount === line.known ? row.basketCount : line.basketCount
      return Object.assign(line, row, { known: row.basketCount, basketCount })
    })
    lines.value = [...fresh, ...known.filter((line) => line.basketId === undefined && line.basketCount !== line.known)]
  }

  async function load() {
    const groups = await dataOf(server.list({ shopId }))
    if (groups === undefined) return false
    const answer = groups?.[0]?.baskets ?? []
    takeRows(answer.map((row) => ({ ...row, basketCount: Number(row.basketCount ?? 0) })))
    priceRows()
    return true
  }

  const loaded = useRetriedLoad(() => turn(load))
  const reloadShopBasket = loaded.load

  /** Sends a row's count. False when the server has not taken it. */
  async function send(line: Line): Promise<boolean> {
    const { basketId, skuId, prodId, basketCount } = line
    if (basketId === undefined) {
      // The server has the row, but could not tell its id.
      if (line.known) return false
      const isAdded = await isTaken(server.add({ shopId, prodId, skuId, basketCount: 1 }))
      if (isAdded) line.known = 1
      return isAdded
    }
    const sending = basketCount ? server.update({ basketId, skuId, basketCount }) : server.remove({ ids: [basketId] })
    // An order whose reply got lost may have emptied the basket.
    const isSent = await isTaken(sending, () => void reloadShopBasket())
    if (isSent) line.known = basketCount
    // Who adds the goods again gets a new row.
    if (isSent && !basketCount) line.basketId = undefined
    return isSent
  }

  function change(line: Line, by: number) {
    line.basketCount = Math.max(0, line.basketCount + by)
    return turn(async () => {
      // An earlier turn may have sent this count already.
      while (line.basketCount !== line.known) {
        if (line.basketId === undefined && line.known) await load()
        if (!(await send(line))) {
          line.basketCount = line.known
          if (!line.known) lines.value = lines.value.filter((other) => other !== line)
          return priceRows()
        }
        if (!(await load())) priceRows()
      }
    })
  }

  const lineOf = (row: Pick<BasketItem, 'basketId' | 'skuId'>) =>
    lines.value.find(({ basketId, skuId }) => (row.basketId === undefined ? isSameId(skuId, row.skuId) : isSameId(basketId, row.basketId)))

  /** One more or one less of a row, which leaves the basket with its last one. */
  async function changeRow(row: BasketItem, by: 1 | -1) {
    const line = lineOf(row)
    if (line) await change(line, by)
  }

  /** The same of goods with one specification. */
  async function changeGoods({ id, skuList }: BasketGoods, by: 1 | -1) {
    const line = lines.value.findLast(({ prodId, basketCount }) => isSameId(prodId, id) && (by > 0 || basketCount > 0))
    if (line) return change(line, by)
    const sku = skuList?.[0]
    if (!sku || by < 0) return
    const added = reactive<Line>({ prodId: sku.prodId ?? id, skuId: sku.id, sku, basketCount: 0, known: 0 })
    lines.value.push(added)
    await change(added, 1)
  }

  /** One more of a chosen specification. True when the server has taken it; the basket then loads by itself. */
  function addSku({ id: skuId, prodId }: Sku): Promise<boolean> {
    return turn(async () => {
      const isAdded = await isTaken(server.add({ shopId, prodId: prodId!, skuId, basketCount: 1 }))
      if (isAdded) void reloadShopBasket()
      return isAdded
    })
  }

  /** Takes everything out. */
  async function clear() {
    await turn(async () => {
      const ids = lines.value.flatMap(({ basketId }) => basketId ?? [])
      if (ids.length && (await isTaken(server.remove({ ids })))) await load()
    })
  }

  return reactive({
    /** For `TryAgain`: the rows, and their price. */
    loaded: markRaw(loaded),
    priced: markRaw({ state: pricing, load: quoteShopBasket }),
    rows,
    countOf,
    quote,
    /** The price is not that of the present rows. */
    isQuoting: computed(() => pricing.value !== 'shown'),
    /** What the goods cost with their packing; the delivery comes on top. */
    amount: computed(() => (quote.value.actualPay ? subtractDecimal(quote.value.actualPay, quote.value.freight) : 0)),
    reloadShopBasket,
    changeRow,
    changeGoods,
    addSku,
    clear,
    /** Resolves once the server knows every tap. */
    settled: () => turn(() => Promise.resolve()),
  })
}
