import type { Paging } from '@/api/values'
import { publishOnce } from '@/core/publishOnce'
import { isTaken, needData, type ApiResponse, type Id } from '@/core/request'

interface Unit {
  skuId?: Id | null
  properties?: string | null
  actualStocks?: unknown
}

interface Goods {
  prodId?: Id
  /** The address of the first picture. */
  pic?: string
  skuList: Unit[]
}

/** The goods of a console, as its server keeps them. Each form makes its own: with it ends what was sent without an answer. */
interface Shelf<Saved extends Goods, State> {
  add: (goods: Saved) => Promise<ApiResponse>
  update: (goods: Saved) => Promise<ApiResponse>
  get: (prodId: Id) => Promise<ApiResponse<Saved>>
  /** In which new goods can be: the server lists each on its own. */
  states: readonly State[]
  list: (state: State, paging: Paging) => Promise<Pick<Goods, 'prodId' | 'pic'>[]>
}

/** `goods` as a change of those that have arrived: each unit is the one that it has become there. */
function asChange<Saved extends Goods>(goods: Saved, { prodId, skuList, ...arrived }: Saved): Saved {
  const units = goods.skuList.map((unit) => {
    const known = skuList.find(({ properties }) => properties === unit.properties)
    const changeNum = Number(unit.actualStocks) - Number(known?.actualStocks ?? 0)
    return { ...unit, skuId: known?.skuId ?? '', ...('changeNum' in unit && { changeNum }) }
  })
  return { ...goods, prodId, ...('stocksWhenRead' in arrived && { stocksWhenRead: arrived.stocksWhenRead }), skuList: units }
}

/** Saves goods; new ones once, also when a reply gets lost. Resolves with whether they have arrived. */
export function saveGoods<Saved extends Goods, State>(goods: Saved, shelf: Shelf<Saved, State>): Promise<boolean> {
  const { add, update, get, states, list } = shelf
  if (goods.prodId) return isTaken(update(goods))
  async function find() {
    const latest = await Promise.all(states.map((state) => list(state, { pageNum: 1, pageSize: 20 })))
    const prodId = latest.flat().find(({ pic }) => pic === goods.pic)?.prodId
    return prodId ? { id: prodId } : undefined
  }
  return publishOnce({
    writing: shelf,
    form: goods,
    // Each upload has an address of its own; goods without a picture look like others.
    find: goods.pic ? find : undefined,
    send: () => add(goods),
    change: async (prodId) => update(asChange(goods, await needData(get(prodId)))),
  })
}
