import type { Platform } from '../../platform'
import { refuse, ok } from '../../replies'
import { takeoutShops } from './records'

/** The door of the merchants' console. */
export function takeoutSellers({ storeApi, db, tokens }: Platform) {
  // Asked before the console has a token.
  storeApi.get('/wmstore/takeout/business/list', 'anyone', ({ number }) => {
    const rows = db(takeoutShops).list({ ownerId: number('userId') })
    return { code: 200, msg: '查询成功', rows, total: rows.length }
  })

  storeApi.post('/wmstore/takeout/login', 'anyone', ({ text }) => {
    const login = tokens.find(text('token'))
    if (login?.role !== 'user') throw refuse('请先登录')
    const shop = db(takeoutShops).list({ ownerId: login.userId, isAuditing: 2 }).at(-1)
    if (!shop) throw refuse('您还没有通过审核的外卖店铺')
    return ok({ access_token: tokens.issue('takeoutSeller', login.userId, shop.id), QmBusiness: shop })
  })
}
