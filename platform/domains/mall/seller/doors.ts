import type { Platform } from '../../../platform'
import { ok } from '../../../replies'
import { shops } from '../records/goods'
import { warehouseStores } from '../records/stores'

/** How a user enters the consoles of the mall: each has a token of its own. */
export function storeDoors({ api, db, tokens }: Platform) {
  // An empty token: the user has no shop.
  api.post('/business/token', 'user', ({ user }) => {
    const shop = db(shops).find({ ownerId: user.id, isAuditing: 2 })
    return ok(shop ? tokens.issue('store', user.id, shop.id) : '')
  })

  // JSON text: one record a store, each under the store's id.
  api.post('/warehouse/token', 'user', ({ user }) => {
    const stores = db(warehouseStores).list({ ownerId: user.id })
    const access = stores.map(({ id, warehouseName }) => ({
      [id]: { token: tokens.issue('warehouseStore', user.id, id), warehouseName },
    }))
    return ok(access.length ? JSON.stringify(access) : '')
  })
}
