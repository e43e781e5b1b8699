import type { Position } from '@/kit/device/location'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { demoTown, kilometres } from './nearby'
import { skuIdOf, type Family, type LocalShop } from './records'

/** Where the demo shops of a family stand. */
interface Town extends Position {
  id: number
  family: Family['name']
}

const towns = table<Town>('localTowns', () => (['takeout', 'life'] as const).map((family) => ({ family, ...demoTown })))

/** Who is farther away than this from the middle of every town, in kilometres, finds a new one. */
const TOWN_REACH = 4
/** New towns lie around the crossings of a grid, in degrees. */
const GRID = 0.03

const snap = (value: number) => Math.round(Number(value) / GRID) * GRID
const round = (value: number) => Number(value.toFixed(6))

/** Opens a shop that sells what the model sells, and is liked as much. */
function openLike({ db }: Platform, family: Family, { id: modelId, address: _, ...model }: LocalShop, position: Position) {
  const { id: shopId } = db(family.shops).add({ ...model, ...position, isElsewhere: true })
  const categories = new Map(
    db(family.categories)
      .list({ shopId: modelId, status: 4 })
      .map(({ id, ...category }) => [id, db(family.categories).add({ ...category, shopId }).id]),
  )
  const goods = new Map(
    db(family.goods)
      .list({ shopId: modelId, status: 1 })
      .map(({ id, shopCategoryIds, ...sold }) => {
        const one = db(family.goods).add({ ...sold, shopId, shopCategoryIds: categories.get(Number(shopCategoryIds)) ?? 0 })
        one.skuList = sold.skuList.map((sku, index) => ({ ...sku, id: skuIdOf(one.id, index) }))
        return [id, one.id]
      }),
  )
  for (const { id: __, ...offer } of db(family.offers).list({ shopId: modelId })) db(family.offers).add({ ...offer, shopId })
  for (const { id: __, ...review } of db(family.reviews).list({ shopId: modelId })) {
    const added = db(family.reviews).add({ ...review, shopId, orderId: 0, likedBy: [...review.likedBy] })
    added.goods = review.goods.map((part, index) => ({
      ...part,
      id: added.id * 100 + index,
      goodsId: goods.get(part.goodsId) ?? 0,
      likedBy: [...part.likedBy],
    }))
  }
  family.furnish(db, modelId, shopId)
}

/** Wherever somebody looks for shops, there are some: each place with its own. */
export function openTown(platform: Platform, family: Family, place: Position) {
  const { db } = platform
  const isNear = (town: Town) => town.family === family.name && kilometres(town, place) < TOWN_REACH
  if (db(towns).find(isNear)) return
  const middle = { longitude: snap(place.longitude), latitude: snap(place.latitude) }
  db(towns).add({ family: family.name, ...middle })
  for (const model of db(family.shops).list(({ ownerId, isElsewhere }) => !ownerId && !isElsewhere))
    openLike(platform, family, model, {
      longitude: round(middle.longitude + model.longitude - demoTown.longitude),
      latitude: round(middle.latitude + model.latitude - demoTown.latitude),
    })
}
