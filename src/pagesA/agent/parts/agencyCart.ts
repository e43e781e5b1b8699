/** The agents' basket. It is grouped by price band, where the mall's basket is grouped by shop. */
import * as dealer from '@/api/dealer'
import type { BasketGroup } from '@/api/basket'
import { useCart, type CartKind } from '@/components/goods/cart/useCart'
import { divideDecimal } from '@/core/money'
import { iconHundredZone, iconTenThousandZone, iconThousandZone } from '@/core/pictures'

/** Price bands by id. */
const zones: Partial<Record<number, { name: string; badge: string }>> = {
  1: { name: '百元区', badge: iconHundredZone },
  2: { name: '千元区', badge: iconThousandZone },
  3: { name: '万元区', badge: iconTenThousandZone },
}
export const zoneOf = (id: number | string) => zones[Number(id)] ?? { name: '', badge: '' }

/** Maximum total of one line, in yuan. */
const MAX_LINE_TOTAL = 10_000_000

/** The largest quantity that can be ordered, limited by the stock and by the total of the line. */
export function maxNumOf({ price, actualStocks = 0 }: { price: number | string; actualStocks?: number }): number {
  return Number(price) > 0 ? Math.min(actualStocks, Math.floor(divideDecimal(MAX_LINE_TOTAL, price))) : actualStocks
}

const toGroup = ({ id, baskets }: dealer.PriceZone): BasketGroup => ({
  shop: { id, businessName: zoneOf(id).name, storeBannerId: zoneOf(id).badge },
  baskets: (baskets ?? []).map((item) => ({ ...item, maxNum: item.sku ? maxNumOf(item.sku) : 0 })),
})

const agencyCart: CartKind = {
  list: async () => {
    const reply = await dealer.listDealerBasket()
    return { ...reply, data: (reply.data ?? []).map(toGroup) }
  },
  check: dealer.checkDealerBasketItems,
  uncheck: dealer.uncheckDealerBasketItems,
  update: dealer.updateDealerBasketItem,
  remove: dealer.delDealerBasketItems,
  getGoods: dealer.getDealerProductDetail,
  goodsQuery: { isAgent: true, type: 'agent' },
  debounceMs: 300,
}

export const useAgencyCart = () => useCart(undefined, agencyCart)
