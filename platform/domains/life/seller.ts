/*
 * Lets a signed-in user list the shops they own and exchange the user login for a console token
 * tied to one shop.
 */
import type { Platform } from '../../platform'
import { refuse, ok } from '../../replies'
import { lifeShops } from './records'

/** The door of the merchants' console. */
export function lifeSellers({ lifeAdmin, db, tokens }: Platform) {
  lifeAdmin.get('/city-store/business/list', 'user', ({ user }) => {
    const rows = db(lifeShops).list({ ownerId: user.id })
    return { code: 200, msg: '查询成功', rows, total: rows.length }
  })

  lifeAdmin.post('/city-store/login', 'user', ({ user }) => {
    // Pending and refused shops do not count. With several approved shops, the last in the list is
    // used.
    const shop = db(lifeShops).list({ ownerId: user.id, isAuditing: 2 }).at(-1)
    if (!shop) throw refuse('您还没有通过审核的生活服务店铺')
    return ok({ access_token: tokens.issue('lifeSeller', user.id, shop.id), QmBusiness: shop })
  })
}
