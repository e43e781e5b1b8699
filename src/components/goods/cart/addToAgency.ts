import type { BasketAddition } from '@/api/basket'
import { addDealerBasketItem, checkDealerBasketItems, listDealerBasket } from '@/api/dealer'
import { dataOf, isOk, isSameId, isTaken, type Id } from '@/core/request'

async function tick(skuId: Id) {
  const zones = await dataOf(listDealerBasket(), { quiet: true })
  const row = zones?.flatMap(({ baskets }) => baskets ?? []).find((item) => isSameId(item.skuId, skuId))
  if (row && !Number(row.checked)) await isTaken(checkDealerBasketItems({ ids: [row.basketId] }))
}

/** Puts a unit into the agents' basket. It is chosen there: who has just added it wants to order it. */
export async function addToAgency(addition: BasketAddition) {
  const reply = await addDealerBasketItem(addition)
  if (isOk(reply)) await tick(addition.skuId)
  return reply
}
