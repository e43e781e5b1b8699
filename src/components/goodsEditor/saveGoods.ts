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

/** The goods of a console, as its server keeps them. */
interface Shelf<Saved extends Goods> {
  add: (goods: Saved) => Promise<ApiResponse>
  update: (goods: Saved) => Promise<ApiResponse>
  get: (prodId: Id) => Promise<ApiResponse<Saved>>
  /** The store's latest goods, in whatever state. */
  listLatest: () => Promise<Pick<Goods, 'prodId' | 'pic'>[]>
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
export function saveGoods<Saved extends Goods>(goods: Saved, { add, update, get, listLatest }: Shelf<Saved>): Promise<boolean> {
  if (goods.prodId) return isTaken(update(goods))
  return publishOnce({
    mark: goods.pic ?? '',
    form: goods,
    async find(picture) {
      const prodId = (await listLatest()).find(({ pic }) => pic === picture)?.prodId
      return prodId ? { id: prodId } : undefined
    },
    send: async (prodId) => (prodId ? update(asChange(goods, await needData(get(prodId)))) : add(goods)),
  })
}
