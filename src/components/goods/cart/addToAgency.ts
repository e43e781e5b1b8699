import type { BasketAddition } from '@/api/basket'
import { addDealerBasketItem, checkDealerBasketItems, listDealerBasket } from '@/api/dealer'
import { dataOf, isOk, isSameId, succeeds, type Id } from '@/core/request'

async function selectInBasket(skuId: Id) {
  const zones = await dataOf(listDealerBasket(), { quiet: true })
  const row = zones?.flatMap(({ baskets }) => baskets ?? []).find((item) => isSameId(item.skuId, skuId))
  if (row && !Number(row.checked)) await succeeds(checkDealerBasketItems({ ids: [row.basketId] }))
}

/** Adds a SKU to the agents' basket and selects it there, since the user wants to order it. */
export async function addToAgency(addition: BasketAddition) {
  const reply = await addDealerBasketItem(addition)
  if (isOk(reply)) await selectInBasket(addition.skuId)
  return reply
}
