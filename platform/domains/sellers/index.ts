import type { Platform } from '../../platform'
import { ok, refuse } from '../../replies'
import { toUserInfo } from '../accounts/profile'
import { shops } from '../catalogue/records'
import { dealers, lifeShops, regionPartners, takeoutShops, warehouseStores } from './records'

/** How a user enters the seller consoles: each has a token of its own. */
export function sellers({ api, storeApi, lifeAdmin, db, tokens }: Platform) {
  const approved = { isAuditing: 2 } as const

  // An empty token: the user has no shop.
  api.post('/business/token', 'user', ({ user }) => {
    const shop = db(shops).find({ ownerId: user.id, ...approved })
    return ok(shop ? tokens.issue('store', user.id, shop.id) : '')
  })

  api.get('/business/businessInfo', 'user', ({ user }) => {
    const shop = db(shops).list({ ownerId: user.id }).at(-1)
    return { ...ok(shop ?? null), status: shop ? 1 : 0 }
  })

  // JSON text: one record a store, each under the store's id.
  api.post('/warehouse/token', 'user', ({ user }) => {
    const stores = db(warehouseStores).list({ ownerId: user.id })
    const access = stores.map(({ id, warehouseName }) => ({
      [id]: { token: tokens.issue('warehouseStore', user.id, id), warehouseName },
    }))
    return ok(access.length ? JSON.stringify(access) : '')
  })

  // Asked before the console has a token.
  storeApi.get('/wmstore/takeout/business/list', 'anyone', ({ number }) => {
    const rows = db(takeoutShops).list({ ownerId: number('userId') })
    return { code: 200, msg: '查询成功', rows, total: rows.length }
  })

  storeApi.post('/wmstore/takeout/login', 'anyone', ({ text }) => {
    const login = tokens.find(text('token'))
    if (login?.role !== 'user') throw refuse('请先登录')
    const shop = db(takeoutShops).list({ ownerId: login.userId, ...approved }).at(-1)
    if (!shop) throw refuse('您还没有通过审核的外卖店铺')
    return ok({ access_token: tokens.issue('takeoutSeller', login.userId, shop.id), QmBusiness: shop })
  })

  lifeAdmin.get('/city-store/business/list', 'user', ({ user }) => {
    const rows = db(lifeShops).list({ ownerId: user.id })
    return { code: 200, msg: '查询成功', rows, total: rows.length }
  })

  lifeAdmin.post('/city-store/login', 'user', ({ user }) => {
    const shop = db(lifeShops).list({ ownerId: user.id, ...approved }).at(-1)
    if (!shop) throw refuse('您还没有通过审核的生活服务店铺')
    return ok({ access_token: tokens.issue('lifeSeller', user.id, shop.id), QmBusiness: shop })
  })

  api.post('/house/user/login', 'user', ({ user }) =>
    ok({ access_token: tokens.issue('house', user.id), QmUser: toUserInfo(user) }),
  )

  api.post('/qmRegion/user/info', 'user', ({ user }) => ok(db(regionPartners).get(user.id) ?? null))

  api.get('/dealer/getDealer', 'user', ({ user }) => ok(db(dealers).get(user.id) ?? { status: 999 }))
}
