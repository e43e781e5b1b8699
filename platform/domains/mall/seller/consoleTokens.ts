import type { Platform } from '../../../platform'
import { ok } from '../../../replies'
import { shops } from '../records/goods'
import { warehouseStores } from '../records/stores'

/** Issues the tokens for the consoles of mall stores and warehouse stores. */
export function serveConsoleTokens({ api, db, tokens }: Platform) {
  // An empty token means that the user has no shop.
  api.post('/business/token', 'user', ({ user }) => {
    const shop = db(shops).find({ ownerId: user.id, isAuditing: 2 })
    return ok(shop ? tokens.issue('store', user.id, shop.id) : '')
  })

  // JSON text of a list: one record per store, with the store's id as its key.
  api.post('/warehouse/token', 'user', ({ user }) => {
    const stores = db(warehouseStores).list({ ownerId: user.id })
    const access = stores.map(({ id, warehouseName }) => ({
      [id]: { token: tokens.issue('warehouseStore', user.id, id), warehouseName },
    }))
    return ok(access.length ? JSON.stringify(access) : '')
  })
}
