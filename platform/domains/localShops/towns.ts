import type { Position } from '@/kit/device/location'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { demoTown, kilometres } from './nearby'
import { skuIdOf, type Family, type LocalShop } from './records'

/** The centre of a town with demo shops of a family. */
interface Town extends Position {
  id: number
  family: Family['name']
}

const towns = table<Town>('localTowns', () => (['takeout', 'life'] as const).map((family) => ({ family, ...demoTown })))

/** In km. A search farther than this from every centre opens a new town. */
const TOWN_RADIUS = 4
/** In degrees. The centres of new towns lie on the crossings of this grid. */
const GRID = 0.03

const snap = (value: number) => Math.round(Number(value) / GRID) * GRID
const round = (value: number) => Number(value.toFixed(6))

/** Copies a demo shop to another place, with its goods, coupons and reviews. */
function copyShop({ db }: Platform, family: Family, { id: modelId, address: _, ...model }: LocalShop, position: Position) {
  const { id: shopId } = db(family.shops).add({ ...model, ...position, isCopy: true })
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
  family.copyFamilyRecords(db, modelId, shopId)
}

/** Copies the demo shops to the place of a search, unless a town with shops is near. */
export function ensureTown(platform: Platform, family: Family, place: Position) {
  const { db } = platform
  const isNear = (town: Town) => town.family === family.name && kilometres(town, place) < TOWN_RADIUS
  if (db(towns).find(isNear)) return
  const middle = { longitude: snap(place.longitude), latitude: snap(place.latitude) }
  db(towns).add({ family: family.name, ...middle })
  for (const model of db(family.shops).list(({ ownerId, isCopy }) => !ownerId && !isCopy))
    copyShop(platform, family, model, {
      longitude: round(middle.longitude + model.longitude - demoTown.longitude),
      latitude: round(middle.latitude + model.latitude - demoTown.latitude),
    })
}
