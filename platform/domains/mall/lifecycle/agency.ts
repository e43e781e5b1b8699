import type { BuyItem } from '@/api/basket'
import type { DealerRegion } from '@/api/dealer'
import type { MallOrder } from '@/api/orders'
import { table, type DataContext } from '../../../records'
import { formatTime } from '../../../times'
import { products, toAgencyGoods, type Product } from '../records/goods'
import { orders } from '../records/orders'

/** A price band of the agency. `amount` (yuan) is its price limit, and also its minimum order value. */
export interface PriceBand extends DealerRegion {
  amount: number
}

export const priceBands: PriceBand[] = [
  { id: 1, name: '百元区', amount: 100 },
  { id: 2, name: '千元区', amount: 1000 },
  { id: 3, name: '万元区', amount: 10000 },
]

/** The lowest band whose amount covers the price, or else the last one. */
export const bandOf = (price: number) => priceBands.find(({ amount }) => price <= amount) ?? priceBands.at(-1)!

/** The band of ordered goods. `price` only counts when the product no longer exists. */
export function bandOfGoods({ db }: Pick<DataContext, 'db'>, prodId: unknown, price: unknown): PriceBand {
  const product: Product | undefined = db(products).get(Number(prodId))
  return bandOf(product ? toAgencyGoods(product).price : Number(price))
}

/** Goods that an agent has taken to the checkout. Submitting them creates the orders. */
export interface AgencyDraft {
  id: number
  userId: number
  orderNumber: string
  buyList: BuyItem[]
  createdAt: number
}

export const agencyDrafts = table<AgencyDraft>('agencyDrafts')

/** The drafts that were not submitted yet, as rows of the order list. */
export function listDrafts({ db }: Pick<DataContext, 'db'>, userId: number): MallOrder[] {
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
