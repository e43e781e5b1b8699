import type { Paging } from '@/api/values'
import { publishOnce } from '@/core/publishOnce'
import { succeeds, needData, type ApiResponse, type Id } from '@/core/request'

interface Unit {
  skuId?: Id | null
  properties?: string | null
  actualStocks?: unknown
}

interface Goods {
  prodId?: Id
  /** Address of the first picture. */
  pic?: string
  skuList: Unit[]
}

/**
 * The API for the goods of a console. Each form needs an object of its own, because requests without a reply are remembered by
 * it.
 */
interface GoodsApi<Saved extends Goods, State> {
  add: (goods: Saved) => Promise<ApiResponse>
  update: (goods: Saved) => Promise<ApiResponse>
  get: (prodId: Id) => Promise<ApiResponse<Saved>>
  /** The states that new goods can have; the server lists each separately. */
  states: readonly State[]
  list: (state: State, paging: Paging) => Promise<Pick<Goods, 'prodId' | 'pic'>[]>
}

/**
 * Turns new `goods` into an update of the goods that were created by an earlier attempt, with the SKU ids they were given there.
 */
function toUpdate<Saved extends Goods>(goods: Saved, { prodId, skuList, ...arrived }: Saved): Saved {
  const units = goods.skuList.map((unit) => {
    const known = skuList.find(({ properties }) => properties === unit.properties)
    const changeNum = Number(unit.actualStocks) - Number(known?.actualStocks ?? 0)
    return { ...unit, skuId: known?.skuId ?? '', ...('changeNum' in unit && { changeNum }) }
  })
  return { ...goods, prodId, ...('stocksWhenRead' in arrived && { stocksWhenRead: arrived.stocksWhenRead }), skuList: units }
}

/** Saves goods. New goods are created only once, even if a reply gets lost. Resolves with true if the server has them. */
export function saveGoods<Saved extends Goods, State>(goods: Saved, api: GoodsApi<Saved, State>): Promise<boolean> {
  const { add, update, get, states, list } = api
  if (goods.prodId) return succeeds(update(goods))
  async function find() {
    const latest = await Promise.all(states.map((state) => list(state, { pageNum: 1, pageSize: 20 })))
    const prodId = latest.flat().find(({ pic }) => pic === goods.pic)?.prodId
    return prodId ? { id: prodId } : undefined
  }
  return publishOnce({
    formKey: api,
    form: goods,
    // New goods are recognised by their picture, because each upload has its own address. Without a picture, they can't be.
    find: goods.pic ? find : undefined,
    send: () => add(goods),
    update: async (prodId) => update(toUpdate(goods, await needData(get(prodId)))),
  })
}
