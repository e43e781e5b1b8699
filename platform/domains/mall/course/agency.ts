import type { BuyItem } from '@/api/basket'
import type { DealerRegion } from '@/api/dealer'
import type { MallOrder } from '@/api/orders'
import { table, type Ground } from '../../../records'
import { formatTime } from '../../../times'
import { products, toAgencyGoods, type Product } from '../records/goods'
import { orders } from '../records/orders'

/** A price band of the agency. Who orders from it has to order for its amount at least. */
export interface PriceBand extends DealerRegion {
  amount: number
}

export const priceBands: PriceBand[] = [
  { id: 1, name: '百元区', amount: 100 },
  { id: 2, name: '千元区', amount: 1000 },
  { id: 3, name: '万元区', amount: 10000 },
]

/** Goods lie in the band up to whose amount they cost; the dearest lie in the last one. */
export const bandOf = (price: number) => priceBands.find(({ amount }) => price <= amount) ?? priceBands.at(-1)!

/** The band of ordered goods, which may have left the shelf since. */
export function bandOfGoods({ db }: Pick<Ground, 'db'>, prodId: unknown, price: unknown): PriceBand {
  const product: Product | undefined = db(products).get(Number(prodId))
  return bandOf(product ? toAgencyGoods(product).price : Number(price))
}

/** What an agent has settled and not yet submitted. */
export interface AgencyDraft {
  id: number
  userId: number
  orderNumber: string
  buyList: BuyItem[]
  createdAt: number
}

export const agencyDrafts = table<AgencyDraft>('agencyDrafts')

/** Those that wait to be submitted, as the list of orders shows them. */
export function listDrafts({ db }: Pick<Ground, 'db'>, userId: number): MallOrder[] {
  return db(agencyDrafts)
    .list({ userId })
    .filter(({ orderNumber }) => !db(orders).find({ kind: 'dealer', checkoutNumber: orderNumber }))
    .reverse()
    .map(({ id, orderNumber, createdAt }) => ({
      id: `draft${id}`,
      orderNumber,
      orderStatus: null,
      payStatus: 1,
      createTime: formatTime(createdAt),
      storeId: '',
      storeName: '',
      orderChildList: null,
    }))
}
